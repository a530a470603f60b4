using Fablet.Engine;
using Quorvel.UI;
using Quorvel.UserData;

namespace Fablet.GameTests;

public sealed class ProfileViewTests : IDisposable
{
    private readonly LobbyScreen screen = new();

    private static PlayerDataManager Player => PlayerDataManager.Instance;

    public void Dispose() => screen.Dispose();

    [Fact]
    public void APictureAndAFrameAreKeptAndLockedOnesAreNot()
    {
        Player.ObtainAvatarFrame(4);
        var view = WindowManager.Instance!.LoadPanel<UIPopChangeUserAvatar>(nameof(UIPopChangeUserAvatar))!;
        view.Init(null);
        view.Open();
        screen.Run(0.6f);
        Choose(Scenes.FindAll<UIChangeAvatarCell>().Find(static cell => cell.AvatarID == 3)!);
        screen.Save("profile_pictures");
        Choose(Scenes.FindAll<UIChangeAvatarCell>().Find(static cell => cell.AvatarID == 9)!);
        screen.Save("profile_locked");
        screen.Tap<UIPopChangeAvatarFrameTip>("Ok");
        screen.Run(0.5f);
        screen.Tap<UIPopChangeUserAvatar>("Second");
        screen.Run(0.5f);
        Choose(Scenes.FindAll<UIChangeAvatarFrameCell>().Find(static cell => cell.AvatarFrameID == 4 && cell.Object.Parent!.Name == "Frames")!);
        screen.Save("profile_frames");
        Assert.Equal(("3", "4"), (Player.Avatar, Player.AvatarFrame));
    }

    [Fact]
    public void ArrowKeysLeadToAPicture()
    {
        var view = WindowManager.Instance!.LoadPanel<UIPopChangeUserAvatar>(nameof(UIPopChangeUserAvatar))!;
        view.Init(null);
        view.Open();
        screen.Run(1);
        // The highest numbers come first.
        foreach (var key in (Key[])[Key.Right, Key.Right, Key.Enter])
            screen.World.Host.Press(key);
        Assert.Equal("6", Player.Avatar);
    }

    [Fact]
    public void ASubscribersFrameGoesWithTheSubscription()
    {
        Player.AvatarFrame = "2";
        Player.LastSubscriptionTime = 1;
        var avatar = ResourcesAsset.Load<SceneObject>("UI/Pieces/OwnAvatar")!.Instantiate(WindowManager.Instance!.GetParent()).Get<UIUserAvatar>()!;
        avatar.InitAvatar();
        // The store has not been asked yet: the portrait shows no frame, and the player's choice is kept.
        Assert.Equal("2", Player.AvatarFrame);
        Player.IsSubscriptionVerified = true;
        Quorvel.TamberEventManager.Raise(new PurchaseSubscriptionEvent());
        Assert.Equal("0", Player.AvatarFrame);
    }

    [Fact]
    public void WhosePictureCannotBeHadIsSomebody()
    {
        var somebody = ResourcesAsset.Load<SceneObject>("UI/Pieces/OtherAvatar")!.Instantiate(WindowManager.Instance!.GetParent()).Get<UIUserCustomAvatar>()!;
        screen.World.Run(somebody.GetAvatar("http://127.0.0.1:9/me.jpg"));
        Assert.Equal("default", somebody.AvatarImage.Sprite?.Name);
    }

    private void Choose(Component cell)
    {
        screen.Tap(cell.Object);
        screen.Run(0.5f);
    }
}
