using Fablet.Engine;
using Quorvel.Config;
using Quorvel.Login;
using Quorvel.Purchasing;
using Quorvel.UI;
using Server.Models.Data;

namespace Fablet.GameTests;

/// <summary>Some people tap twice, and the second tap falls on a question that nobody has read, or on what is done already.</summary>
public sealed class DoubleTapTests : IDisposable
{
    private readonly LobbyScreen screen = new();

    /// <summary>What to tap, and the button that then does it.</summary>
    private Dictionary<string, (Func<SceneObject> Open, string Yes)> Decisions => new()
    {
        ["buy"] = (() =>
        {
            OrvaneIAPUtility.Instance.Touch();
            screen.World.WaitUntil(static () => OrvaneIAPUtility.Instance.isSuccessInited);
            UIPopStore.OpenAt(Item.Diamond);
            return Scenes.FindFirst<UIPopStore>()!.Object.FindDeep("First")!.FindDeep("Buy")!;
        }, "Pay"),
        ["sign in"] = (static () =>
        {
            var ways = WindowManager.Instance!.LoadPanel<UILoginScene>(nameof(UILoginScene))!;
            ways.Open();
            ways.ToggleAgreement();
            return ways.Object.FindDeep("Google")!;
        }, "SignIn"),
        ["begin the story anew"] = (static () =>
        {
            var choice = WindowManager.Instance!.LoadPanel<UIPopRestart>(nameof(UIPopRestart))!;
            choice.SetStoryInfo("S001", 1);
            choice.Open();
            return choice.Object.FindDeep("Story")!;
        }, "DoubleOk"),
        ["delete a comment"] = (() =>
        {
            UISubviewComment.Show("S001", 1);
            screen.Run(1);
            var page = Scenes.FindFirst<UISubviewComment>()!.Object;
            page.FindDeep("Field")!.Get<TextInput>()!.Text = "Twice!";
            screen.Tap(page.FindDeep("Send")!);
            screen.Run(1);
            return page.GetAllInChildren<UICommentItem>().First(static cell => cell.Object.ActiveInHierarchy).Object.FindDeep("Delete")!;
        }, "DoubleOk"),
        ["sign out"] = (static () =>
        {
            GameWorld.LogIn(new SimplePlayerModel { UserId = 62, SocialModule = new SocialModule { Google = new GoogleData() } });
            var page = ResourcesAssetHelper.LoadGameObject("UI/Basic/Views/UIPageMeView", UIChiefDirector.Instance!.overlay.SafeRoot)!.Get<UIPageMeView>()!;
            page.InitView();
            page.ShowMe();
            return page.Object.FindDeep("Login")!;
        }, "DoubleOk"),
    };

    public DoubleTapTests()
    {
        DeviceStore.Sign = TestServer.SignPurchase;
        GameWorld.LogIn(new SimplePlayerModel { UserId = 61, SocialModule = new SocialModule { Device = new DeviceData() } });
    }

    public void Dispose()
    {
        DeviceStore.Sign = null;
        screen.Dispose();
    }

    [Theory]
    [InlineData("buy")]
    [InlineData("sign in")]
    [InlineData("begin the story anew")]
    [InlineData("delete a comment")]
    [InlineData("sign out")]
    public void OnlyAQuestionThatCouldBeReadIsAnswered(string what)
    {
        var (open, yes) = Decisions[what];
        var button = open();
        screen.Run(1);
        foreach (var seconds in (float[])[0.15f, 0.45f])
        {
            var asked = TapTwice(seconds);
            screen.Run(1);
            Assert.True(asked.Alive());
            Assert.True(WindowManager.Instance!.TryGoBack());
            screen.Run(1);
            Assert.Null(Question());
        }
        var answered = TapTwice(0.65f);
        screen.Run(0.3f);
        Assert.False(answered.Alive());

        SceneObject TapTwice(float seconds)
        {
            screen.Tap(button);
            screen.Run(seconds);
            Scenes.FindFirst<UIPopDeviceAccount>()?.Object.GetInChildren<TextInput>()!.Text = "Ada";
            var asked = Question()!;
            screen.TapAtOnce(asked);
            return asked;
        }

        SceneObject? Question() => WindowManager.Instance!.GetParent()!.GetAllInChildren<Button>().Find(found => found.Name == yes && found.ActiveAndEnabled)?.Object;
    }

    [Fact]
    public void WhatIsAskedForTwiceComesOnce()
    {
        TapTwice(nameof(UIPopCommonFeedback), "Problem4");
        Assert.Single(Scenes.FindAll<UIQuestionGroup>());

        TapTwice(nameof(UIPopBindEmail), "Send");
        // The server sends no second code so soon, and would say so next.
        for (var i = 0; i < 30; i++)
        {
            if (Scenes.FindFirst<UIPopCommonTip>() is { } tip)
                Assert.Equal(DataEntityManager.Instance.TranslateText("BIND_EMAIL_SEND_SUCCESS"), tip.Object.GetInChildren<Label>()!.Text);
            screen.Run(0.1f);
        }

        void TapTwice(string view, string name)
        {
            WindowManager.Instance!.DestroyAllWindow();
            WindowManager.Instance.OpenPanel(view);
            screen.Run(1);
            var window = WindowManager.Instance.GetParent()!.Find(view)!;
            window.FindDeep("Address")?.Get<TextInput>()!.Text = "reader@example.com";
            var button = window.FindDeep(name)!;
            screen.Tap(button);
            screen.Run(0.2f);
            screen.TapAtOnce(button);
            screen.Run(0.3f);
        }
    }
}
