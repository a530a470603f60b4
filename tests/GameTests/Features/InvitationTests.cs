using Fablet.Engine;
using MessagePack;
using Quorvel;
using Quorvel.Analytics;
using Quorvel.UI;
using Quorvel.UserData;
using Server.Models;
using Server.Models.Data;
using Server.Models.Request;
using Server.Models.Response;

namespace Fablet.GameTests;

public sealed class InvitationTests : IDisposable
{
    private readonly LobbyScreen screen = new();

    private static PlayerDataManager Player => PlayerDataManager.Instance;

    public void Dispose() => screen.Dispose();

    [Theory]
    [InlineData("?123456780", true)] // the first letter is free
    [InlineData("?123456789", false)]
    [InlineData("A12345678", false)]
    [InlineData("A1234567a0", false)]
    [InlineData("", false)]
    public void ACodeProvesItself(string code, bool isLegal) => Assert.Equal(isLegal, InviteFriendsManager.Instance.IsCodeLegal(code));

    [Fact]
    public void TheLineFillsInEqualParts() => Assert.Equal(5 / 6f, UISubviewInviteFriends.FillOf([1, 3, 5], 4), 3);

    [Theory]
    [InlineData("vnd.halcyra://{0}/invitation?code={1}")]
    [InlineData("https://{0}/?c={1}&u=22")]
    public void ALinkBringsItsCodeWhichPaysOnce(string link)
    {
        GameWorld.LogIn(new SimplePlayerModel { UserId = 21 });
        var friend = new SimplePlayerModel { UserId = 22 };
        var code = ((RpInvitationDetailModel)TestServer.Ask(friend, new RqInvitationDetailModel())!).Detail!.Code;
        InviteFriendsManager.RegisterInvitationDeeplinkActivatedEvent();
        OrvaneDeeplinkReceiver.OnDeeplinkActivated(string.Format(link, OrvaneDeeplinkReceiver.InvitationHost, code));
        var before = Player.Diamond;
        Open<UIPopInviteCode>();
        screen.Save("invite_code");
        Submit();
        Assert.Equal(before + 20, Player.Diamond);
        screen.Tap<UIPopCommonReward>("Collect");
        screen.Run(1);

        Open<UIPopInviteCode>();
        Submit();
        screen.Save("invite_used");
        Assert.Equal(before + 20, Player.Diamond);
        Assert.NotNull(Scenes.FindFirst<UIPopCommonWarningMin>());
    }

    [Theory]
    [InlineData(" a12 345-678 0 ", "a123456780")]
    [InlineData("Hi! My code is a123456780, see you :)", "a123456780")]
    [InlineData("https://invite.example/?c=A123456780&u=22", "A123456780")]
    public void ACodeIsFoundInWhatIsPasted(string pasted, string code)
    {
        Open<UIPopInviteCode>();
        var field = Scenes.FindFirst<UIPopInviteCode>()!.Object.GetInChildren<TextInput>()!;
        field.Text = pasted;
        Assert.Equal(code, field.Text);
    }

    /// <summary>The server decides. After a lost answer the balances don't tell: part of the gift may be in them already.</summary>
    [Theory]
    [InlineData(false, 5)]
    [InlineData(true, 10)]
    public void AGiftIsWhatCame(bool isDoubtful, int expected)
    {
        GameWorld.LogIn(new SimplePlayerModel { UserId = 25, AssetModule = new AssetModule { Diamond = 100 } });
        if (isDoubtful)
            Player.DoubtBalances();
        var came = 0;
        Player.RequestClaimFriendsGift(10, 0, 0, static (done, _) => done(new InvitationModule(), new AssetModule { Diamond = 105 }), (diamonds, _, _) => came = diamonds, null);
        Assert.Equal(expected, came);
    }

    /// <summary>What the code's window has to say of its own stays unsaid.</summary>
    [Fact]
    public void ALostSessionIsAllThatACodeIsTold()
    {
        GameWorld.LogIn(new SimplePlayerModel { UserId = 23 });
        var code = ((RpInvitationDetailModel)TestServer.Ask(new SimplePlayerModel { UserId = 24 }, new RqInvitationDetailModel())!).Detail!.Code;
        OpenPage();
        RequestManager.Instance.GetRequestModel().CommonData!.Token = "of yesterday";
        Open<UIPopInviteCode>();
        Scenes.FindFirst<UIPopInviteCode>()!.Object.GetInChildren<TextInput>()!.Text = code!;
        Submit();
        Assert.NotNull(Scenes.FindFirst<UIPopSessionFailedWarning>());
        Assert.Null(Scenes.FindFirst<UIPopCommonWarningMin>());
    }

    [Fact]
    public void FriendsBringGifts()
    {
        GameWorld.LogIn(new SimplePlayerModel { UserId = 31 });
        OpenPage();
        for (var id = 32; id < 36; id++)
            TestServer.Ask(new SimplePlayerModel { UserId = id }, new RqInviteeBonusModel { InvitationCode = Player.InvitationCode, UserName = $"<b>Friend {id}", Avatar = $"{id % 8}", AvatarFrame = "0" });
        var profile = MessagePackSerializer.Serialize(new ProfileModule { Nickname = "Maren" }, MessagePackInitialize.Options);
        TestServer.Ask(new SimplePlayerModel { UserId = 33 }, new RqSyncPlayerModel { Player = new() { ProfileModule = profile } });
        screen.Tap<UISubviewInviteFriends>("Back");
        screen.Run(0.5f);
        OpenPage();
        screen.Save("invitations");
        Assert.Equal(["<b>Friend 32", "Maren", "<b>Friend 34", "<b>Friend 35"], Player.Invitees.Select(static friend => friend.UserName));
        var before = Player.GetItemCount(Item.Ticket);
        var gift = Scenes.FindFirst<UIInviteFriendsProgressCell>()!.Object;
        screen.Tap(gift);
        screen.Run(0.15f);
        screen.Tap(gift);
        screen.Run(1);
        Assert.Equal(before + 3, Player.GetItemCount(Item.Ticket));
        screen.Tap<UIPopCommonReward>("Collect");
        screen.Run(1);
        screen.Tap(Scenes.FindFirst<UIInviteFriendsTaskCell>()!.Object.FindDeep("Claim")!);
        screen.Run(1);
        Assert.Equal(1, Player.TaskClaimCounts[1]);
        screen.Tap<UIPopCommonReward>("Collect");
        screen.Run(1);
        screen.Tap<UISubviewInviteFriends>("Invite");
        screen.Run(0.5f);
        screen.Save("invite_share");
        screen.Tap<UIPopInviteShare>("Share");
        screen.Run(1);

        // A friend pastes all of it, and has the code.
        Open<UIPopInviteCode>();
        var field = Scenes.FindFirst<UIPopInviteCode>()!.Object.GetInChildren<TextInput>()!;
        field.Activate();
        screen.World.Host.Press(Key.V, control: true);
        Assert.Equal(Player.InvitationCode, field.Text);
        screen.Tap<UIPopInviteCode>("Close");
        screen.Run(1);
        screen.Tap<UISubviewInviteFriends>("List");
        screen.Run(0.5f);
        screen.Save("invite_friends");
    }

    private void Open<T>() where T : UIBaseAnimationView
    {
        WindowManager.Instance!.LoadPanel<T>(typeof(T).Name)!.Open();
        screen.Run(0.5f);
    }

    private void OpenPage()
    {
        WindowManager.Instance!.LoadPage<UISubviewInviteFriends>()!.Open();
        screen.Run(1);
    }

    private void Submit()
    {
        screen.Tap<UIPopInviteCode>("Ok");
        screen.Run(1);
    }
}
