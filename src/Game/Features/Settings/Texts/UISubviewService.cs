using System.Collections;
using System.Numerics;
using Quorvel.Scene;

namespace Quorvel.UI;

/// <summary>
/// A page with a long text. It is kept when it closes, beside the screen, and ends with its scene: who opened it may open it again without a wait.
/// </summary>
public class UISubviewService : UIListSubview
{
    private static readonly Vector3 _StayPos = new(5400, 0, 0);

    /// <summary>The paragraphs.</summary>
    [Field] private List<string> _TextIdList = [];

    [Field] private SceneObject _Content = null!;
    [Field] private UITextLocalization _Des = null!;

    private bool _bFirstIn, isOpen;
    private Vector3 _tempPos;

    /// <summary>The page below has no top bar.</summary>
    public bool IsOverPage { get; set; }

    /// <summary>Once, before it first opens.</summary>
    public void Init()
    {
        FitScreen();
        _Des.Object.SetActive(false);
        _bFirstIn = true;
        _tempPos = ScrollRoot!.LocalPosition;
        ScrollRoot.LocalPosition = _StayPos;
    }

    public override void Open()
    {
        // The second of two quick taps finds the page on its way.
        if (isOpen)
            return;
        isOpen = true;
        base.Open();
    }

    protected override void OnEnable() => this.Listen<OnSwitchSceneEvent>(OnSwitchScene);

    public override void Show()
    {
        TamberEventManager.Raise(new HideTopBarEvent());
        base.Show();
        ScrollToTop();
        me.LocalPosition = Vector3.Zero;
        if (animator.Alive())
            animator.Play("reIn");
    }

    public override void PostShow()
    {
        base.PostShow();
        EnableAllButtons();
        if (_bFirstIn)
            StartRoutine(ShowText());
    }

    public override void Close()
    {
        isOpen = false;
        base.Close();
        if (!IsOverPage)
            TamberEventManager.Raise(new ShowTopBarEvent());
        ScrollToTop();
    }

    public override void PostClose()
    {
        if (!me.Alive())
            return;
        me.LocalPosition = _StayPos;
        DropShield();
    }

    private void OnSwitchScene(OnSwitchSceneEvent _) => me.Destroy();

    private void ScrollToTop() => _Content.Box.AnchoredPosition = _Content.Box.AnchoredPosition with { Y = 0 };

    /// <summary>After the page has come in: laying out so much text would make it stumble.</summary>
    private IEnumerator ShowText()
    {
        yield return null;
        var text = string.Concat(_TextIdList.Where(static id => id.Length > 0).Select(id => _Des.GetTranslateText(id) + "\n"));
        _Des.Object.SetActive(true);
        _Des.SetTextDirect(text);
        Layout.RebuildNow(_Content);
        _bFirstIn = false;
        yield return Wait.Seconds(0.1f);
        ScrollRoot!.LocalPosition = _tempPos;
        SetBottomUnsafeArea();
    }
}

public sealed class UISubviewPolicy : UISubviewService;
