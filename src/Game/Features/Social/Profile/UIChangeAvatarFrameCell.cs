using Quorvel.UserData;

namespace Quorvel.UI;

/// <summary>The player has chosen a frame.</summary>
public sealed class AvatarFrameCellClickEvent(int id) : TamberGameEvent
{
    public readonly int id = id;
}

/// <summary>Stands on every frame: around a picture it is only a frame, in the list of frames one to choose. Locked until somebody says otherwise.</summary>
public sealed class UIChangeAvatarFrameCell : Component
{
    [Field] public int AvatarFrameID;
    [Field] public Button Btn = null!;

    /// <summary>Subscribers have it, or those who subscribed for a year.</summary>
    [Field] public bool isVipFrame, isYearVipFrame;

    /// <summary>Tells how to get the frame.</summary>
    [Field] public string LockTipKey = "";

    [Field] private SceneObject? Check, Lock, BgMask;

    public bool IsLock { get; private set; } = true;

    private static PlayerDataManager Player => PlayerDataManager.Instance;

    /// <summary>Makes this frame one of the list.</summary>
    public void Init(int avatarFrameID, Action? onCellClickAction, Action<int>? onLockCellClickCallBack)
    {
        AvatarFrameID = avatarFrameID;
        Btn.Enabled = Btn.IsAnswer = true;
        Btn.Clicked.AddListener(() =>
        {
            if (!IsLock)
                TamberEventManager.Raise(new AvatarFrameCellClickEvent(AvatarFrameID));
        });
        Btn.Clicked.AddListener(() =>
        {
            if (IsLock)
            {
                UIPopChangeAvatarFrameTip.Show(AvatarFrameID, LockTipKey, isFrame: true);
                onLockCellClickCallBack?.Invoke(AvatarFrameID);
            }
            else
                onCellClickAction?.Invoke();
        });
        SetBgMask();
    }

    public void SetUnlockState()
    {
        IsLock = false;
        Lock?.SetActive(false);
    }

    /// <summary>For one that the player doesn't own: a subscription may open it, or may have.</summary>
    public void CheckVipFrame()
    {
        if ((isVipFrame && Player.HasSubscriptionRights) || (isYearVipFrame && Player.HasYearSubscriptionRights))
            SetUnlockState();
        else if ((isVipFrame || isYearVipFrame) && ProfilePictures.Parse(Player.AvatarFrame) == AvatarFrameID)
            GiveUpFrame();
    }

    public void SwitchAvatarCell(bool isOn) => Check?.SetActive(isOn);

    public void SetBgMask() => BgMask?.SetActive(true);

    public void RegistCallBack(Action action)
    {
        Btn.Enabled = true;
        Btn.Clicked.AddListener(action);
    }

    /// <summary>A subscriber's frame goes for good once it is sure that the subscription has ended; after a start that takes a moment.</summary>
    internal static void GiveUpFrame()
    {
        if (Player.IsSubscriptionVerified || Player.LastSubscriptionTime == 0)
            Player.AvatarFrame = ProfilePictures.ToId(0);
    }

    protected override void OnEnable() => this.Listen<AvatarFrameCellClickEvent>(OnFrameChosen);

    private void OnFrameChosen(AvatarFrameCellClickEvent chosen)
    {
        if (!IsLock)
            SwitchAvatarCell(chosen.id == AvatarFrameID);
    }
}
