using Quorvel;
using Quorvel.UI;

/// <summary>A search that types itself. The reader taps "Search", which ends the line.</summary>
public class UIComputerSearch : UIDeviceView
{
    public virtual void Init(LineSearchView line) { }

    public override void Open() => Object.SetActive(true);
}

public sealed class UIComputerSearchModern : UIComputerSearch
{
    [Field] private UITextLocalization text = null!;
    [Field] private Typewriter typeWriter = null!;
    [Field] private Button SearchBtn = null!;

    /// <summary>The hint to tap.</summary>
    [Field] private SceneObject TapTip = null!;

    /// <summary>Seconds until the hint comes.</summary>
    [Field] private float TapTipCd = 0.5f;

    [Field] private float OUT_TIME = 0.17f;

    public override void Init(LineSearchView line)
    {
        // Typing needs the view on screen.
        Open();
        TapTip.SetActive(false);
        SearchBtn.Interactable = false;
        text.ShowWords(StoryUtility.TextOf(line.Content));
        PlayTypeWriter(TypingFinishCallBack);
    }

    /// <summary>The reader searches.</summary>
    public override void Close()
    {
        if (!SearchBtn.Interactable)
            return;
        SearchBtn.Interactable = false;
        WaitForTap(null);
        TapTip.SetActive(false);
        TamberEventManager.Raise(new ClickScreenEvent());
        anim?.Play("out");
        DODelay(OUT_TIME, () =>
        {
            PostClose();
            Interpreter.EndExecute();
        });
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        SearchBtn.Clicked.AddListener(Close);
    }

    private void PlayTypeWriter(Action onComplete) =>
        typeWriter.Play(text.TargetText!.Text, TextEffectsSettings.Current.ComputerSearchTypeWriterSpeed, () => FinishTyping(onComplete));

    private void FinishTyping(Action onComplete)
    {
        SearchBtn.Interactable = true;
        onComplete();
    }

    private void TypingFinishCallBack()
    {
        DODelay(TapTipCd, () => TapTip.SetActive(true));
        WaitForTap(Close);
    }
}
