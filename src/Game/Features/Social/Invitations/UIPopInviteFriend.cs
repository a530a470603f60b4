using Quorvel.UserData;

namespace Quorvel.UI;

/// <summary>The friends who entered the player's code.</summary>
public sealed class UIPopInviteFriend : UIOrvaneAnimView
{
    [Field] private SceneObject Content = null!;
    [Field] private List<UIInviteFriendsFriendCell> FriendCellList = [];
    [Field] private SceneObject Bottom = null!;
    [Field] private SceneObject? Empty;

    public override void Open() => OpenWith(Manager, overlap: true);

    public override void Show()
    {
        base.Show();
        var friends = PlayerDataManager.Instance.Invitees;
        for (var i = 0; i < friends.Count; i++)
            CellList.At(FriendCellList, i).Init(i + 1, friends[i]);
        CellList.HideFrom(FriendCellList, friends.Count);
        Empty?.SetActive(friends.Count == 0);
        Bottom.SetAsLastSibling();
        Layout.RebuildNow(Content);
    }

    public void OnInviteButton()
    {
        Close();
        UISubviewInviteFriends.Open(nameof(UIPopInviteShare));
    }
}

public sealed class UIInviteFriendsFriendCell : Component
{
    [Field] private UITextLocalization IndexText = null!;
    [Field] private UIUserCustomAvatar UserAvatar = null!;
    [Field] private Label NameText = null!;

    /// <param name="index">From 1.</param>
    public void Init(int index, Invitee friend)
    {
        IndexText.text = $"{index}";
        NameText.Text = PlayerText.Show(friend.UserName);
        UserAvatar.InitAvatar(friend.Avatar, friend.AvatarFrame);
    }

    public void Hide() => Object.SetActive(false);
}
