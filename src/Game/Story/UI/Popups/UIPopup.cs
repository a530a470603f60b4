/// <summary>A notice that stays while the story goes on.</summary>
public abstract class UIPopup : StoryAnimBase
{
    private const string OUT_ANIM_NAME = "out";

    /// <summary>Below a notice. The next one may bear an emblem.</summary>
    private const float Gap = 64;

    [Field] protected Animator _anim = null!;

    /// <summary>The ground for good news and for bad.</summary>
    [Field] protected SceneObject normalLook = null!, negativeLook = null!;

    private bool isClose;

    public override void Open()
    {
        isClose = false;
        // News of both kinds may be out at once.
        MakeRoom(Object);
        ShowAnew();
    }

    /// <summary>What belongs at the top, too, comes below the notices that are out.</summary>
    public static void MakeRoom(SceneObject view)
    {
        var down = 0f;
        foreach (var notice in view.Parent!.GetAllInChildren<UIPopup>().Where(notice => notice.Object != view && !notice.isClose))
        {
            Layout.RebuildNow(notice.Object.Box);
            down = Math.Max(down, notice.normalLook.Parent!.Box.Height - notice.Object.Box.OffsetMax.Y + Gap);
        }
        view.Box.Stretch(top: down, bottom: -down);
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
