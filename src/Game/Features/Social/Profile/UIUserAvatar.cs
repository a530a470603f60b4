/*
 * Draws the picture and frame that the player data names, and draws them again when a subscription
 * event comes. InitAvatar reads the data afresh each time, so whoever changes a choice stores it
 * first and calls this afterwards. What the TryDressUp methods show lasts only until the next such
 * redraw.
 */
using Quorvel.UserData;

namespace Quorvel.UI;

/// <summary>The player's own picture in its frame.</summary>
public sealed class UIUserAvatar : Component
{
    [Field] public bool IsShowLoginLogo;
    [Field] public Button? Btn;
    [Field] public Image AvatarImage = null!;
    [Field] public SceneObject FrameNode = null!;
    [Field] private UILoginType? LoginType;
    [Field] private int VipAvatarFrameId = 1, YearVipAvatarFrameId = 2;

    private Action? CallBack;

    private static PlayerDataManager Player => PlayerDataManager.Instance;

    public void InitAvatar()
    {
        if (Btn.Alive())
            Btn.Enabled = CallBack is not null;
        RefreshUserAvatar();
        RefreshUserAvatarFrame();
        if (IsShowLoginLogo)
            RefreshLoginLogo();
    }

    public void RefreshUserAvatar() => TryDressUpAvatar(ProfilePictures.Parse(Player.Avatar) ?? 0);

    public void RefreshUserAvatarFrame()
    {
        var frame = ProfilePictures.Parse(Player.AvatarFrame);
        // Text that is no number is put right in the player data as well, and frame 0 is drawn
        // below.
        if (frame is null)
            Player.AvatarFrame = ProfilePictures.ToId(0);
        else if ((frame == VipAvatarFrameId && !Player.HasSubscriptionRights) || (frame == YearVipAvatarFrameId && !Player.HasYearSubscriptionRights))
        {
            // The frame shown falls back to 0 at once, but GiveUpFrame changes the stored one only
            // when the subscription state is verified or there never was a subscription time.
            // Until then a stored 1 stays 1, and a later redraw can bring it back.
            UIChangeAvatarFrameCell.GiveUpFrame();
            frame = 0;
        }
        if (ProfilePictures.PutFrame(FrameNode, frame ?? 0) is not { } cell)
            return;
        cell.SetUnlockState();
        // PutFrame has made a new frame with its button off, so the tap is connected again on each
        // redraw. It goes through OnUserAvatar, which reads CallBack at the tap, so
        // UnregisterButton also works on a frame already shown.
        if (CallBack is not null)
            cell.RegistCallBack(OnUserAvatar);
    }

    public void RefreshLoginLogo() => LoginType?.RefreshLoginLogo();

    public void SetLoginLogo(LoginLogoType type) => LoginType?.SetLoginLogo(type);

    /// <summary>Only to look at.</summary>
    public void TryDressUpAvatar(int avatarId) => ProfilePictures.Show(AvatarImage, avatarId);

    /// <summary>Only to look at.</summary>
    public void TryDressUpAvatarFrame(int frameId) => ProfilePictures.PutFrame(FrameNode, frameId)?.SetUnlockState();

    /// <summary>
    /// Runs on a tap on the frame, and on the picture where the template has a button. Before <see cref="InitAvatar"/>: without it nothing
    /// takes taps.
    /// </summary>
    public void RegisterButton(Action callBack) => CallBack = callBack;

    public void UnregisterButton() => CallBack = null;

    public void OnUserAvatar() => CallBack?.Invoke();

    protected override void OnEnable() => this.Listen<PurchaseSubscriptionEvent>(OnSubscription);

    private void OnSubscription(PurchaseSubscriptionEvent _) => InitAvatar();
}
