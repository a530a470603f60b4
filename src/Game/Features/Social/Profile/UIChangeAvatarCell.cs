/*
 * Makes one cell of a picture picker. A tap on an unlocked cell raises an event with its number,
 * and the cells that listen compare that number with their own, so the old mark goes and the new
 * one comes without a list of cells. The listener that Init adds calls the owner back, or opens
 * the tip while the cell is locked.
 */
namespace Quorvel.UI;

/// <summary>The player has chosen a picture.</summary>
public sealed class AvatarCellClickEvent(int id) : TamberGameEvent
{
    public readonly int id = id;
}

/// <summary>A picture to choose. Locked until somebody says otherwise.</summary>
public sealed class UIChangeAvatarCell : Component
{
    [Field] public int AvatarID;
    [Field] public Button Btn = null!;
    [Field] private SceneObject? Normal, Check, Lock;

    /// <summary>Tells how to get the picture.</summary>
    [Field] private string LockTipKey = "";

    [Field] private Image avatarImage = null!;

    public bool IsLock { get; private set; } = true;

    public void Init(int avatarId, Action? onCellClickAction, Action<int>? onLockCellClickCallBack)
    {
        AvatarID = avatarId;
        ProfilePictures.Show(avatarImage, avatarId);
        // IsLock is read at the tap, so a later SetUnlockState changes what this listener does.
        // Each run of Init adds one more listener.
        Btn.Clicked.AddListener(() =>
        {
            if (IsLock)
            {
                UIPopChangeAvatarFrameTip.Show(AvatarID, LockTipKey, isFrame: false);
                onLockCellClickCallBack?.Invoke(AvatarID);
            }
            else
                onCellClickAction?.Invoke();
        });
    }

    public void SetUnlockState()
    {
        IsLock = false;
        Lock?.SetActive(false);
    }

    public void SwitchAvatarCell(bool isOn)
    {
        Normal?.SetActive(!isOn);
        Check?.SetActive(isOn);
    }

    protected override void OnCreate() => Btn.Clicked.AddListener(OnClickCell);

    protected override void OnEnable() => this.Listen<AvatarCellClickEvent>(OnPictureChosen);

    private void OnClickCell()
    {
        if (!IsLock)
            TamberEventManager.Raise(new AvatarCellClickEvent(AvatarID));
    }

    private void OnPictureChosen(AvatarCellClickEvent chosen) => SwitchAvatarCell(chosen.id == AvatarID);
}
