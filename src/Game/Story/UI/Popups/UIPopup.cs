/// <summary>A notice that stays while the story goes on.</summary>
public abstract class UIPopup : StoryAnimBase
{
    private const string OUT_ANIM_NAME = "out";

    [Field] protected Animator _anim = null!;

    /// <summary>The ground for good news and for bad.</summary>
    [Field] protected SceneObject normalLook = null!, negativeLook = null!;

    private bool isClose;

    public override void Open()
    {
        isClose = false;
        ShowAnew();
    }

    /// <summary>The next reward may come while this one leaves.</summary>
    public override void Close()
    {
        isClose = true;
        _anim.Play(OUT_ANIM_NAME);
        UIPopCache.Instance.ClosePop();
    }

    /// <summary>Harmless when it is closed already.</summary>
    public void TryClose()
    {
        if (!isClose)
            Close();
    }

    /// <summary>The reader has left: no reward waits any longer for its way out.</summary>
    protected override void OnDestroy()
    {
        if (!isClose)
            UIPopCache.Instance.Release();
    }

    protected void SetLook(LinePopup popup)
    {
        normalLook.SetActive(!popup.IsNegative);
        negativeLook.SetActive(popup.IsNegative);
    }
}

public abstract class UICommonPopup : UIPopup
{
    /// <summary>Called before the popup opens.</summary>
    public virtual void Init(LinePopup popup) { }
}

public abstract class UIAchievementPopup : UIPopup
{
    /// <summary>Called after the popup has opened.</summary>
    public virtual void Init(LinePopup popup) { }
}
