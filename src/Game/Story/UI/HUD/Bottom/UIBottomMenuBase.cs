/// <summary>A button of the story's bottom menu. Whoever needs it in view, or out of it, can pin it there.</summary>
public abstract class UIBottomMenuBase : Component
{
    private const string IS_SHOW = "IsShow";

    [Field] private Button _Button = null!;
    [Field] private Animator? _Anim;
    [Field] private StoryBottomMenuItem _MenuType;

    public StoryBottomMenuItem MenuType => _MenuType;

    public bool IsLockShowMode { get; private set; }

    public bool IsLockHideMode { get; private set; }

    /// <summary>What was asked for last.</summary>
    public bool State { get; private set; } = true;

    public virtual void Init()
    {
        _Button.Clicked.RemoveAllListeners();
        _Button.Clicked.AddListener(OnClick);
    }

    public virtual void OnClick() { }

    public virtual void Hide()
    {
        State = false;
        if (!IsLockShowMode)
            _Anim?.SetBool(IS_SHOW, false);
    }

    public virtual void Show()
    {
        State = true;
        if (!IsLockHideMode)
            _Anim?.SetBool(IS_SHOW, true);
    }

    protected void PinInView(bool isPinned)
    {
        IsLockShowMode = isPinned;
        ShowOrHide(isPinned || State);
    }

    protected void PinOutOfView(bool isPinned)
    {
        IsLockHideMode = isPinned;
        ShowOrHide(!isPinned && State);
    }

    private void ShowOrHide(bool isShown)
    {
        if (isShown)
            Show();
        else
            Hide();
    }
}
