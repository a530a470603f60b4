using System.Numerics;
using Fablet.Engine;
using Quorvel;
using Quorvel.Config;
using Quorvel.Purchasing;
using Quorvel.UI;
using SkiaSharp;

namespace Fablet.GameTests;

public sealed class PhonePictureTests
{
    [Fact]
    public void ATapClosesAPictureInFullAndTheNextOneGoesOn()
    {
        using var screen = new ReadingScreen(720, 1280, "S003");
        screen.Read("*AddChat (Mira)", "*SendPicture Mira (File low_tide) #Pic_a", "Mira: Later.", "*RemoveChat");
        screen.Run(2);
        var picture = screen.Button("ImageBtn")!.Box;
        var place = picture.ToScreen(picture.Area.Center);
        TapThere();
        Assert.Equal(SKColor.Parse("#0F0E22"), screen.World.Host.Picture().GetPixel(360, 1100));
        screen.World.Host.Press(Key.Tab);
        Assert.Equal("CloseLarge", Focus.Current?.Name);
        TapThere();
        Assert.Null(screen.Button("CloseLarge"));
        TapThere();
        Assert.Null(screen.Button("CloseLarge"));
        Assert.Contains(UIChiefDirector.Instance!.Object.GetAllInChildren<Label>(), static label => label.Text == "Later.");

        void TapThere()
        {
            screen.World.Host.Tap(place);
            screen.Run(1.5f);
        }
    }

    [Fact]
    public void ADoubleTapOpensAPicture()
    {
        using var screen = new ReadingScreen(270, 480, "S003");
        screen.Read("*AddChat (Mira)", "*SendPicture Mira (File low_tide) #Pic_a", "*RemoveChat");
        screen.Run(2);
        var picture = screen.Button("ImageBtn")!;
        screen.TapAtOnce(picture);
        screen.Run(0.4f);
        screen.TapAtOnce(picture);
        screen.Run(1);
        Assert.NotNull(screen.Button("CloseLarge"));
    }

    /// <summary>The second half of his double tap isn't meant for the picture, which has just come.</summary>
    [Fact]
    public void WhoeverTapsTwiceForTheNextMessageOpensNoPicture()
    {
        using var screen = new ReadingScreen(270, 480, "S003");
        screen.Read("*AddChat (Mira)", "Mira: Look.", "*SendPicture Mira (File low_tide) #Pic_a", "*RemoveChat");
        screen.Run(2);
        // Where the picture will be.
        var place = new Vector2(100, 280);
        screen.World.Host.Tap(place);
        screen.Run(0.4f);
        Assert.Equal("ImageBtn", PointerRouter.FindHandler<IPointerClick>(PointerRouter.HitTest(place))?.Name);
        screen.World.Host.Tap(place);
        screen.Run(1);
        Assert.Null(screen.Button("CloseLarge"));
    }

    /// <summary>Enter alone would go on with the next message.</summary>
    [Fact]
    public void WhoeverGoesBackToAPictureByKeySeesItAgain()
    {
        using var screen = new ReadingScreen(270, 480, "S003");
        screen.Read("*AddChat (Mira)", "*SendPicture Mira (File low_tide) #Pic_a", "Mira: Later.", "*RemoveChat");
        screen.Run(2);
        for (var visit = 0; visit < 2; visit++)
        {
            for (var steps = 0; steps == 0 || (steps < 9 && Focus.Current?.Name != "ImageBtn"); steps++)
                screen.World.Host.Press(Key.Tab);
            screen.World.Host.Press(Key.Enter);
            screen.Run(0.4f);
            Press(); // the second half of a double press
            Assert.NotNull(screen.Button("CloseLarge"));
            Press();
        }
        Press();
        Assert.Null(screen.Button("CloseLarge"));

        void Press()
        {
            screen.World.Host.Press(Key.Enter);
            screen.Run(1.5f);
        }
    }

    [Fact]
    public void WhoeverGoesToAPriceByKeyPays()
    {
        using var screen = new ReadingScreen(270, 480, "S003");
        screen.Read("*AddChat (Mira)", "Mira: Look.", "Mira: The shells.", "*SendPicture Mira (File low_tide|Cost Diamond 9) #Pic_a", "*RemoveChat");
        for (var messages = 0; messages < 2; messages++)
        {
            screen.Run(2);
            screen.World.Host.Press(Key.Enter);
        }
        screen.Run(2);
        PressPriceByKey(screen);
        screen.Run(1);
        Assert.Equal(11, screen.Diamonds);
    }

    [Fact]
    public void DiamondsPayOnlyForThePictureThatTheyWereBoughtFor()
    {
        using var screen = new ReadingScreen(517, 920, "S003");
        DeviceStore.Sign = TestServer.SignPurchase;
        OrvaneIAPUtility.Instance.Touch();
        screen.Read("*AddChat (Mira)", "*SendPicture Mira (File low_tide|Cost Diamond 21) #Pic_a", "*SendPicture Mira (File low_tide|Cost Diamond 22) #Pic_b", "*RemoveChat");
        screen.Run(2);
        screen.World.Host.Press(Key.Enter);
        screen.Run(3);
        var prices = UIChiefDirector.Instance!.Object.GetAllInChildren<Button>().FindAll(static button => button.Name == "CostButton");
        foreach (var (price, answer) in prices.Zip((string[])["Cancel", "Pay"]))
        {
            screen.Tap(price.Object);
            screen.Run(1.5f);
            screen.Tap(Scenes.FindFirst<UIPopPackage>()!.Object.FindDeep("Buy")!);
            screen.Run(1);
            screen.Tap(Scenes.FindFirst<UIPopDeviceStore>()!.Object.FindDeep(answer)!);
            screen.Run(3);
        }
        screen.Tap(Scenes.FindFirst<UIPopCommonReward>()!.Object.FindDeep("Collect")!);
        screen.Run(4);
        DeviceStore.Sign = null;
        Assert.Equal((null, "A"), (screen.Director.SDM.GetOptionList("Pic_a")?.FirstOrDefault(), screen.Director.SDM.GetOptionList("Pic_b")?.FirstOrDefault()));
    }

    private static void PressPriceByKey(ReadingScreen screen)
    {
        for (var steps = 0; steps < 9 && !(Focus.ShowsRing && Focus.Current?.Name == "CostButton"); steps++)
            screen.World.Host.Press(Key.Tab);
        screen.World.Host.Press(Key.Enter);
    }

    /// <summary>The next tap there may be meant for the next message.</summary>
    [Fact]
    public void WhoeverClosesAPictureAboveThePriceOfAnotherOneIsAskedEachTime()
    {
        using var screen = new ReadingScreen(270, 480, "S003");
        screen.Read(
            "*AddChat (Mira)", "*SendPicture Mira (File low_tide) #Pic_a", "*SendPicture Mira (File low_tide|Cost Diamond 9) #Pic_b",
            "Mira: So?", "Mira: Hm.", "Mira: Oh.", "Mira: No?", "Mira: Fine.", "Mira: Bye.", "*RemoveChat");
        screen.Run(2);
        screen.World.Host.Press(Key.Enter);
        screen.Run(2);
        var price = screen.Button("CostButton")!;
        screen.Tap(screen.Button("ImageBtn")!);
        screen.Run(2);
        screen.TapAtOnce(price);
        screen.Run(2);
        for (var time = 0; time < 3; time++)
        {
            if (time < 2)
                screen.TapAtOnce(price);
            else
                PressPriceByKey(screen);
            screen.Run(1);
            Assert.Equal(20, screen.Diamonds);
            Assert.NotNull(screen.Button("DoubleOk"));
            // "Read on", and the next message.
            for (var presses = 0; presses < 2; presses++)
            {
                screen.World.Host.Press(Key.Enter);
                screen.Run(2);
            }
            Assert.Null(screen.Button("DoubleOk"));
        }
    }

    /// <summary>He hasn't looked for the price, wherever the finger was before.</summary>
    [Fact]
    public void WhoeverClosesAPictureByKeyAndTapsForTheNextMessageIsAsked()
    {
        using var screen = new ReadingScreen(270, 480, "S003");
        _ = AndroidApplication.Instance;
        screen.Read("*AddChat (Mira)", "*SendPicture Mira (File low_tide) #Pic_a", "*SendPicture Mira (File low_tide|Cost Diamond 9) #Pic_b", "*RemoveChat");
        screen.Run(2);
        // Where the price will be.
        var place = new Vector2(100, 168);
        screen.World.Host.Tap(place);
        screen.Run(2);
        screen.Tap(screen.Button("ImageBtn")!);
        screen.Run(2);
        screen.World.Host.Press(Key.Escape);
        screen.Run(2);
        Assert.Null(screen.Button("CloseLarge"));
        screen.World.Host.Tap(place);
        screen.Run(1);
        Assert.Equal(20, screen.Diamonds);
        Assert.NotNull(screen.Button("DoubleOk"));
    }

    /// <summary>Nothing seemed to happen, and the offer comes with its button where the price was.</summary>
    [Fact]
    public void WhoeverTapsAPriceAgainThatIsTooHighSpendsNoMoney()
    {
        using var screen = new ReadingScreen(270, 480, "S003");
        DeviceStore.Sign = TestServer.SignPurchase;
        OrvaneIAPUtility.Instance.Touch();
        screen.Read("*AddChat (Mira)", "*SendPicture Mira (File low_tide|Cost Diamond 21) #Pic_a", "*RemoveChat");
        screen.Run(2);
        screen.TapAtOnce(screen.Button("CostButton")!);
        screen.Run(0.9f);
        screen.TapAtOnce(Scenes.FindFirst<UIPopPackage>()!.Object.FindDeep("Buy")!);
        screen.Run(1);
        DeviceStore.Sign = null;
        Assert.Null(Scenes.FindFirst<UIPopDeviceStore>());
    }

    [Fact]
    public void ATapOnAPictureThatDoesNotOpenGoesOn()
    {
        using var screen = new ReadingScreen(270, 480, "S003");
        screen.Read("*AddChat (Mira)", "*SendPicture Mira (File low_tide|Mode NotClickable) #Pic_a", "*RemoveChat", "Mira: Good.");
        screen.Run(2);
        screen.Tap(screen.Button("ImageBtn")!);
        screen.Run(2);
        Assert.Equal("Good.", screen.Text);
    }

    /// <summary>A figure in a picture has the face that the reader chose, and keeps its clothes.</summary>
    [Fact]
    public void AFigureHasTheFaceOfItsCharacter()
    {
        using var screen = new ReadingScreen(270, 480, "S003");
        var picture = ViewReader.Read("""
            <box name="portrait">
              <box name="SpineNode"> <SpineSkeleton attachments="Portrait"/> <image name="head_1_1"/> <image name="head_2_1"/> <image name="hair_1_1"/> </box>
            </box>
            """, "portrait", new ViewContext(), out var faults);
        Assert.Empty(faults);
        var (content, heart) = (ResourcesAsset.Source!, ResourcesAsset.Load<Sprite>("Icons/heart"));
        var face = StoryDisplayManager.Instance.CharManager.GetCurrentAppearanceData("Mira", initIfNotExists: false)!.CurFace;
        ResourcesAsset.Source = (type, path) => path.EndsWith("/portrait") ? picture : path.StartsWith("Portrait/") ? path == $"Portrait/default/{face}_head_1" ? heart : null : content(type, path);
        screen.Read("*AddChat (Mira)", "*SendPicture Mira (File portrait|Type CrossRace|SecondName Mira) #Pic_portrait", "*RemoveChat");
        screen.Run(2);
        var shown = UIChiefDirector.Instance!.Object.FindDeep("SpineNode")!.GetAllInChildren<Image>();
        Assert.Equal([null, heart, null], shown.Select(static part => part.Sprite));
    }
}
