/// <summary>A text that stands over the scene until it is removed.</summary>
public abstract class UISpecialText : UITappedView
{
    private const string OUT_ANIM_NAME = "out";

    [Field] public Animator? _anim;

    protected bool isClose;

    public override void Open()
    {
        isClose = false;
        Object.SetActive(true);
    }

    public override void Close()
    {
        isClose = true;
        _anim?.Play(OUT_ANIM_NAME);
    }

    /// <summary>Harmless while it closes already.</summary>
    public virtual void TryClose() { }
}

/// <summary>Ends the line that shows it when it has been read, and the line that removes it when it is gone.</summary>
public abstract class UITitleMessageText : UISpecialText
{
    public virtual void Init(LineSearchText line) { }
}
