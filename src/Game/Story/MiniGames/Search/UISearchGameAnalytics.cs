using System.Numerics;
using Quorvel;
using Quorvel.MiniGame;
using Quorvel.UI;

/// <summary>Offers what was found as cards. The reader picks one, and what it tells is read in the story; then the others are offered again.</summary>
public sealed class UISearchGameAnalytics : StoryAnimBase
{
    private const float FadeSeconds = 0.4f;

    /// <summary>Seconds until the first card, and from each to the next.</summary>
    [Field] private float _StartShowTime = 0.3f, _TempShowTime = 0.1f;

    /// <summary>In the order of the options.</summary>
    [Field] private List<UISearchGameAnalyticsItem> _ButtonList = [];

    /// <summary>How one card lies, how two lie, and so on. The places are the children.</summary>
    [Field] private List<SceneObject> _PosList = [];

    [Field] private UITextLocalization _DesText = null!;
    [Field] private UITextLocalization _ButtonText = null!;
    [Field] private Button _BeginButton = null!;
    [Field] private CanvasGroup _Group = null!;

    private SceneObject[][] places = [];
    private LineGroupLoopDialog dialog = new();
    private EntitySearchGame.Data data = new();

    /// <summary>-1 while none is picked.</summary>
    private int readyIndex = -1;

    public void Init(LineGroupLoopDialog LineGroup, EntitySearchGame.Data Data)
    {
        (dialog, data) = (LineGroup, Data);
        InitView();
        SetActive();
        RefreshView();
        Open();
    }

    public void InitView()
    {
        for (var i = 0; i < _ButtonList.Count; i++)
        {
            var index = i;
            _ButtonList[i]._Button.Clicked.RemoveAllListeners();
            _ButtonList[i]._Button.Clicked.AddListener(() => OnClick(index));
        }
    }

    /// <summary>Lays out the cards that haven't been looked at.</summary>
    public void RefreshView()
    {
        _DesText.Object.SetActive(true);
        _DesText.text = data.DesText;
        _BeginButton.Object.SetActive(false);
        readyIndex = -1;
        var free = ActivePosList();
        var shown = 0;
        for (var i = 0; i < _ButtonList.Count; i++)
        {
            var button = _ButtonList[i];
            button.HighLight(false);
            button.Object.SetActive(false);
            if (i >= dialog.Routes.Count || !dialog.Options[i].CanVisit || shown >= free.Length)
                continue;
            button.Init(GetItemSprite(i));
            button.UpdateView(true);
            button.Object.SetParent(free[shown], keepWorldPlace: false);
            button.Object.LocalPosition = Vector3.Zero;
            button.Object.LocalScale = Vector2.One;
            DODelay(_StartShowTime + _TempShowTime * shown++, () => button.Object.SetActive(true));
        }
    }

    /// <summary>Shows the view again.</summary>
    public void SetActive()
    {
        Object.SetActive(true);
        _Group.Alpha = 1;
    }

    public void OnClick(int index)
    {
        if (index == readyIndex)
            return;
        HighLightButton(index);
        _BeginButton.Object.SetActive(true);
        _BeginButton.Interactable = true;
        _ButtonText.ShowWords(StoryUtility.TextOf(dialog.Options[index].GetDisplayText()));
        readyIndex = index;
    }

    public void HighLightButton(int index)
    {
        for (var i = 0; i < _ButtonList.Count; i++)
            _ButtonList[i].HighLight(i == index);
        // Its glow lies over its neighbours.
        _ButtonList[index].Object.Parent?.SetAsLastSibling();
    }

    /// <summary>Reads what the picked thing tells.</summary>
    public void BeginAnalytics()
    {
        if (readyIndex < 0 || !_BeginButton.Interactable)
            return;
        _BeginButton.Interactable = false;
        // Another card would make the button ready again.
        _ButtonList.ForEach(static card => card.UpdateView(false));
        _BeginButton.Get<Animator>()?.Play("choose");
        var index = readyIndex;
        var fade = _Group.FadeTo(0, FadeSeconds).OnComplete(() =>
        {
            Object.SetActive(false);
            dialog.HandleLoop(dialog.Options[index]);
            dialog.Routes[index].Execute();
        });
        RecordTween(fade);
    }

    public override void Close()
    {
        base.Close();
        dialog.ClearRunType();
        PostClose();
    }

    public int OptionActiveCount() => dialog.Options.Count(static option => option.CanVisit);

    /// <summary>The last picture serves for all options that have none.</summary>
    public Sprite? GetItemSprite(int index)
    {
        if (data.AnalysisTextures.Count == 0)
            return null;
        var picture = data.AnalysisTextures[Math.Min(index, data.AnalysisTextures.Count - 1)];
        return ResourcesAsset.Load<Sprite>(ResourcesRoute.MiniGameSprite(StoryDirector.Instance.StoryCode, picture));
    }

    public bool IsFinishAnalysisMajor() => SearchGame.IsFinishAnalysisMajor(data, dialog);

    protected override void OnCreate() => places = [.. _PosList.Select(static layout => layout.Children.ToArray())];

    protected override void OnEnable() => TamberEventManager.Raise(new HideHUDMenuEvent());

    protected override void OnDisable() => TamberEventManager.Raise(new ShowHUDMenuEvent());

    /// <summary>The places for as many cards as there are left.</summary>
    public SceneObject[] ActivePosList()
    {
        var layout = Math.Clamp(OptionActiveCount(), 1, _PosList.Count) - 1;
        for (var i = 0; i < _PosList.Count; i++)
            _PosList[i].SetActive(i == layout);
        return places[layout];
    }
}
