namespace Quorvel.UI;

/// <summary>
/// For a label that promises something of invitations. They count among the players of one server, and the game's own one has only those of this
/// computer: there another text says so.
/// </summary>
public sealed class UIInviteText : Component
{
    public static string Choose(string id) => GameServerAddress.IsShared ? id : id + "_HERE";

    protected override void OnCreate()
    {
        var label = Get<UITextLocalization>()!;
        label.text = Choose(label.GetLocalizeId());
    }
}
