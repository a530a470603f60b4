using Quorvel;
using Quorvel.StoryUI;
using Quorvel.UserData;

/// <summary>The board on which the reader pins clues. Each story draws its own.</summary>
public sealed class UIIdeaBoardModern : StoryAnimBase
{
    private const string OUT = "out";

    /// <summary>Where the story's board hangs.</summary>
    [Field] private SceneObject IdeaBoardRoot = null!;

    private UIIdeaBoardBase IdeaBoard = null!;
    private Animator? BoardBaseAnim;
    private UnlockWhenType _unlockWhenType;
    private string _conditionParam = "", _playEndItemId = "";

    public bool IsShowing { get; private set; }

    /// <summary>Closing the board ends the current line.</summary>
    public bool ShouldEndExecute { get; private set; }

    private static string Code => StoryDirector.Instance.StoryCode;

    private bool IsConditionSeen => ProgressOf(_conditionParam) >= (int)IdeaBoardItemState.Show;

    /// <param name="conditionParam">The clue that must have been looked at before the board closes, with <see cref="UnlockWhenType.PlayEnd"/>.</param>
    public void Init(bool shouldEndExecute, UnlockWhenType unlockWhenType, string? conditionParam, bool openFormStory) =>
        (ShouldEndExecute, _unlockWhenType, _conditionParam, _playEndItemId) = (shouldEndExecute, unlockWhenType, conditionParam ?? "", "");

    public override void Open()
    {
        IsShowing = true;
        var subject = StoryDirector.Instance.StoryConfig?.IdeaBoardSubject ?? "";
        var path = ResourcesRoute.IdeaBoard(Code, subject);
        if (!ResourcesAsset.TryLoad<UIIdeaBoardBase>(path, out var template))
        {
            LogUtil.Error($"[IdeaBoard] {Code} not have IdeaBoard {subject} path: {path}");
            Leave();
            return;
        }
        IdeaBoard = template.Instantiate(IdeaBoardRoot);
        BoardBaseAnim = IdeaBoard.Get<Animator>();
        if (_unlockWhenType == UnlockWhenType.PlayEnd)
        {
            // A clue that can't be looked at would keep the reader here for ever.
            if (!IsConditionSeen && !IdeaBoard.CanReveal(_conditionParam))
                _unlockWhenType = UnlockWhenType.None;
            else if (IsConditionSeen)
                IdeaBoard.ShowClose();
            else
                IdeaBoard.HideClose();
        }
        TamberEventManager.Raise(new LockHideIdeaBoardMenuEvent());
        InitView();
        UnreadShield.Raise(Object, Time.Now);
        TamberEventManager.Raise(new PauseHandTapEvent());
        TamberEventManager.Raise(new HideHUDMenuEvent());
    }

    public void InitView() => IdeaBoard.Init(TryClose);

    public void RefreshView() => IdeaBoard.Refresh();

    public void TryClose()
    {
        if (_unlockWhenType == UnlockWhenType.None || (_unlockWhenType == UnlockWhenType.PlayEnd && (_playEndItemId == _conditionParam || IsConditionSeen)))
            Close();
    }

    public override void Close()
    {
        // Two quick taps are one.
        if (!IsShowing)
            return;
        IsShowing = false;
        BoardBaseAnim?.Play(OUT);
        IdeaBoard.CloseAnim?.Play(OUT);
        TamberEventManager.Raise(new ResumeHandTapEvent());
        TamberEventManager.Raise(new ShowHUDMenuEvent());
        TamberEventManager.Raise(new UnlockHideIdeaBoardMenuEvent());
        DODelay(IdeaBoard.OUT_TIME, Leave);
    }

    /// <summary>The first clue that waits to be looked at.</summary>
    public SceneObject? GetTutorialItem() => IdeaBoard.ItemList.Find(static cell => ProgressOf(cell.Id) == (int)IdeaBoardItemState.Active)?.Object;

    protected override void OnEnable()
    {
        this.Listen<ChangeIdeaBoardStatusEvent>(OnChangeStatus);
        this.Listen<IdeaBoardAnimEndEvent>(OnAnimEnd);
    }

    private static int ProgressOf(string itemId) =>
        StoryDirector.Instance.StoryConfig?.HasConfigItem(itemId) == true ? PlayerDataManager.Instance.GetStoryItem(Code, itemId)?.ItemProgress ?? 0 : 0;

    private void OnChangeStatus(ChangeIdeaBoardStatusEvent status) => IdeaBoard.ChangeTo(status.ItemId);

    private void OnAnimEnd(IdeaBoardAnimEndEvent end)
    {
        _playEndItemId = end.ItemId;
        IdeaBoard.ShowClose();
    }

    private void Leave()
    {
        IsShowing = false;
        base.Close();
        PostClose();
        // Gone before the story goes on: the next line may open it again.
        Object.Destroy();
        if (ShouldEndExecute)
            StoryDirector.Instance.ScriptInterpreter.EndExecute();
    }
}
