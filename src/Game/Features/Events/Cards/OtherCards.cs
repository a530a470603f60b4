using Quorvel.CoreUtil;
using Quorvel.RedpointSystem;
using Quorvel.UserData;

// Cards that are always there.

/// <summary>An address was linked and its reward taken.</summary>
public sealed class BindEmailCompleteEvent : Quorvel.TamberGameEvent;

/// <summary>A friend's code was accepted.</summary>
public sealed class RefreshEventEnterInvitationCodeEvent : Quorvel.TamberGameEvent;

namespace Quorvel.UI
{
    public sealed class UIEventBindEmail : UIEventCardBase
    {
        protected override RedpointType? Badge => RedpointType.BindEmail_RedPoint;

        public void InitView() { }

        public void OnClickBindEmail() => Open("UIPopBindEmail");
    }

    public sealed class UIEventDiamondCard : UIEventCardBase
    {
        public void InitView() { }
    }

    /// <summary>Only while the player may still name who invited him.</summary>
    public sealed class UIEventEnterInvitationCode : UIEventCardBase
    {
        public void InitView() => Object.SetActive(InviteFriendsManager.Instance.CouldEnterInvitationCode());

        protected override void OnEnable() => this.Listen<RefreshEventEnterInvitationCodeEvent>(OnAccepted);

        private void OnAccepted(RefreshEventEnterInvitationCodeEvent _) => InitView();
    }

    public sealed class UIEventFBLoginFollowUs : UIEventCardBase
    {
        protected override RedpointType? Badge => RedpointType.Facebook_Follow_Us_Redpoint;

        public bool HasClaimed() => PlayerDataManager.Instance.IsSocialLoginRewardClaimed();

        public void InitView() { }

        public void OpenFacebookFollowUs()
        {
            DeviceUtil.OpenPage(GlobalSettings.Instance?.faceBookPageLink ?? "");
            UserDataManager.Instance.FacebookFollowUsClick();
            RedpointManager.Instance.TriggerRedpoint(RedpointEventType.Facebook_Follow_Us);
        }
    }

    public sealed class UIEventInviteFriends : UIEventCardBase
    {
        public void InitView() { }
    }

    public sealed class UIEventNotification : UIEventCardBase
    {
        protected override RedpointType? Badge => RedpointType.NotificationEvent_RedPoint;

        public void InitView() { }

        public void OnClickNotification() => Open("UIPopNotification");
    }

    public sealed class UIEventVIPSubscription : UIEventCardBase
    {
        [Field] public string PurchaseId = "";

        public void InitView() { }
    }
}
