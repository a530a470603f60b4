/// <summary>Makes up invited friends, and what they have paid.</summary>
public sealed class InvitedFriendPlane : Component
{
    [Field] private TextInput AddFakeInvitedFriendInputField = null!;
    [Field] private TextInput TryAdd5DollarFriendTotalInputField = null!;
    [Field] private TextInput TryAdd5DollarFriendFinishInputField = null!;
    [Field] private TextInput TryAdd30DollarFriendTotalInputField = null!;
    [Field] private TextInput TryAdd30DollarFriendFinishInputField = null!;

    private static InviteFriendsManager Friends => InviteFriendsManager.Instance;

    public void AddFakeInvitedFriend() => Friends.CreatFakeFriends(CountOf(AddFakeInvitedFriendInputField));

    public void ClearInvitedFriend() => Friends.ClearAllFriends();

    public void TryAdd5DollarFriend()
    {
        // Friends are added before any are finished. With 3 and 2 typed, the calls get 3 and then
        // 2.
        Friends.TryAdd5DollarFriend(CountOf(TryAdd5DollarFriendTotalInputField));
        // No default of 1 here: if this field is empty or unreadable, the friends are added and
        // none is finished.
        if (ItemCheat.TryRead(TryAdd5DollarFriendFinishInputField, out var finished))
            Friends.TryFinish5DollarFriendTask(finished);
    }

    public void TryAdd30DollarFriend()
    {
        Friends.TryAdd30DollarFriend(CountOf(TryAdd30DollarFriendTotalInputField));
        // The same order and the same rule for an empty field as in TryAdd5DollarFriend.
        if (ItemCheat.TryRead(TryAdd30DollarFriendFinishInputField, out var finished))
            Friends.TryFinish30DollarFriendTask(finished);
    }

    public void OnClose() => Object.SetActive(false);

    /// <summary>
    /// An empty or unreadable field counts as 1, so a click without typing still adds a friend.
    /// Zero and negative numbers are passed on as typed.
    /// </summary>
    private static int CountOf(TextInput input) => ItemCheat.TryRead(input, out var count) ? count : 1;
}
