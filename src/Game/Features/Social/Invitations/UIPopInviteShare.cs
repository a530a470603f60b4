using Quorvel.CoreUtil;
using Quorvel.UserData;

namespace Quorvel.UI;

/// <summary>Gives the player an invitation to send.</summary>
public sealed class UIPopInviteShare : UIOrvaneAnimView
{
    private const string CodeParam = "?c={0}&u={1}&pic={2}&s={3}&p={4}&t={5}";

    [Field] private string _picName = "", _shareScene = "", _releaseShareLink = "";

    public override void Open() => OpenWith(Manager, overlap: true);

    public void OnFacebookButton()
    {
        Close();
        var player = PlayerDataManager.Instance;
        var link = _releaseShareLink + string.Format(CodeParam, player.InvitationCode, player.UserId, _picName, _shareScene, nameof(EPlatform.Android), TimeUtil.Timestamp);
        Platform.Current.Clipboard = DataEntityManager.Instance.TranslateText(UIInviteText.Choose("INVITE_SHARE_MESSAGE")).Replace("${CODE}", player.InvitationCode) + "\n" + link;
        UITipCache.Instance.AddTipsDict(UIInviteText.Choose("INVITE_SHARE_COPIED"));
        FacebookShareUtility.ShareLink(link);
    }
}

/// <summary>Tells how inviting works.</summary>
public sealed class UIPopInviteTip : UIOrvaneAnimView
{
    public override void Open() => OpenWith(Manager, overlap: true);

    public void OnShareButton()
    {
        Close();
        UISubviewInviteFriends.Open(nameof(UIPopInviteShare));
    }
}
