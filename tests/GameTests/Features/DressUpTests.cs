using Fablet.Engine;
using Quorvel.Activities;
using Quorvel.Config;
using Quorvel.CoreUtil;
using Quorvel.Purchasing;
using Quorvel.UI;
using Quorvel.UserData;
using Server.Models.Data;

namespace Fablet.GameTests;

public sealed class DressUpTests : IDisposable
{
    private readonly LobbyScreen screen = new();

    private static PlayerDataManager Player => PlayerDataManager.Instance;

    private static UserImageManager Wardrobe => UserImageManager.Instance;

    public void Dispose() => screen.Dispose();

    /// <param name="isLost">The first answer never comes. Soon after, the balance shows what was paid, and no longer reaches.</param>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void OnePieceIsPaidWornAndKept(bool isLost)
    {
        LogIn(diamonds: 40);
        Open();
        screen.Save("dress_up");
        screen.Tap<UISubviewUserImage>("Outfit");
        screen.Run(0.5f);
        Try("hunter");
        screen.Save("dress_up_choose");
        if (isLost)
        {
            using (TestServer.LoseReplies())
            {
                screen.Tap<UIUserImageUnlockTips>("Buy");
                screen.World.WaitUntil(static () => Scenes.FindFirst<UIPopCommonWarningMin>() is not null);
            }
            screen.World.WaitUntil(static () => Player.Diamond == 10);
            Scenes.FindFirst<UIPopCommonWarningMin>()!.Close();
            screen.Run(0.5f);
        }
        screen.Tap<UIUserImageUnlockTips>("Buy");
        screen.Run(1);
        Assert.Equal((10, 10, "hunter"), (Player.Diamond, Player.PayDiamond + Player.FreeDiamond, Wardrobe.GetCurImage(UserImagePart.Outfit)));
        Assert.Equal("10", Scenes.FindFirst<UISubviewUserImage>()!.Object.FindDeep("Diamonds")!.GetInChildren<Label>()!.Text);
        screen.Tap<UISubviewUserImage>("Back");
        screen.Run(0.5f);
        screen.Tap<UISubviewUserImage>("Done");
        screen.Run(1);
        Assert.Null(Scenes.FindFirst<UISubviewUserImage>());
        Assert.Equal("hunter", Player.GetUserImageModel("Model_1")!.SelectedOutfit);
        // Its cameras don't paint for nobody, and it is there for the next look.
        Assert.Null(Scenes.FindFirst<UserImageScene>());
        Open();
        Assert.NotNull(Scenes.FindFirst<UserImageScene>());
    }

    [Fact]
    public void ArrowKeysAlsoLeadToTheWayOut()
    {
        LogIn(diamonds: 0);
        Open();
        foreach (var key in (Key[])[Key.Right, Key.Down, Key.Enter])
        {
            screen.World.Host.Press(key);
            screen.Run(0.5f);
        }
        Assert.Null(Scenes.FindFirst<UISubviewUserImage>());
    }

    [Fact]
    public void ACartIsPaidOnceAndWithoutDiamondsNothingChanges()
    {
        LogIn(diamonds: 49);
        Open();
        PutOn("Outfit", "hunter");
        PutOn("Accessory", "ice_flower");
        screen.Tap<UISubviewUserImage>("Done");
        screen.Run(0.5f);
        screen.Save("dress_up_cart");
        screen.Tap<UISubviewUserImage>("Take");
        screen.Run(0.5f);
        Assert.Equal((49, false), (Player.Diamond, Wardrobe.IsImageUnlock("hunter", "Model_1", UserImagePart.Outfit)));
        Scenes.FindFirst<UIPopCommonWarningMin>()!.Close();
        screen.Run(0.5f);
        Player.AddItems([new((int)Item.Diamond, 1)], true, "one more", null, null, default, -1);
        screen.Run(1);
        screen.Tap<UISubviewUserImage>("Take");
        screen.Run(1);
        Assert.Equal(0, Player.Diamond);
        var kept = Player.GetUserImageModel("Model_1")!;
        Assert.Equal(("hunter", "ice_flower"), (kept.SelectedOutfit, kept.SelectedAccessories["AccessoryHead"]));
        Assert.Null(Scenes.FindFirst<UISubviewUserImage>());
    }

    [Fact]
    public void ASecondTapBuysNothingAndChangesNothing()
    {
        LogIn(diamonds: 100);
        Open();
        TapTwice("Background");
        Assert.Empty(Wardrobe.ImageCartDic);
        screen.Tap<UISubviewUserImage>("Back");
        screen.Run(0.5f);
        Wardrobe.SetCurPreviewImage(UserImagePart.AccessoryHead, "moon_clip");
        TapTwice("Done");
        Assert.Equal(100, Player.Diamond);
        screen.Tap<UISubviewUserImage>("Take");
        screen.Run(1);
        Assert.Equal(75, Player.Diamond);

        void TapTwice(string button)
        {
            var place = Scenes.FindFirst<UISubviewUserImage>()!.Object.FindDeep(button)!;
            screen.Tap(place);
            screen.Run(0.3f);
            screen.TapAtOnce(place);
            screen.Run(1);
        }
    }

    /// <summary>An outfit that was bought, and a flower that was only tried on.</summary>
    [Fact]
    public void WhoLeavesTheCartKeepsOnWhatIsOwned()
    {
        LogIn(diamonds: 0);
        Wardrobe.AddImage(UserImagePart.Outfit, 1, "hunter");
        Open();
        PutOn("Outfit", "hunter");
        PutOn("Accessory", "ice_flower");
        screen.Tap<UISubviewUserImage>("Done");
        screen.Run(0.5f);
        screen.Tap<UISubviewUserImage>("Leave");
        screen.Run(1);
        var kept = Player.GetUserImageModel("Model_1")!;
        Assert.Equal(("hunter", ""), (kept.SelectedOutfit, kept.SelectedAccessories.GetValueOrDefault("AccessoryHead", "")));
        Assert.Empty(Wardrobe.ImageCartDic);
    }

    /// <summary>A thing that is still locked leads to its story.</summary>
    [Fact]
    public void WhoLeavesInTheMiddleKeepsOnWhatIsWorn()
    {
        LogIn(diamonds: 0);
        Open();
        PutOn("People", "amber");
        WindowManager.Instance!.DestroyAllWindow();
        Open();
        Assert.Equal("amber", Wardrobe.GetCurImage(UserImagePart.AppearanceFace));
    }

    /// <summary>Two plans take turns.</summary>
    [Theory]
    [InlineData(1, true)]
    [InlineData(2, false)]
    public void OnlyASeasonThatGivesAThingIsAWayToIt(int plan, bool isWay)
    {
        LogIn(diamonds: 0);
        var now = TimeUtil.MilliTimestamp;
        Player.InitReadingLicenseModel(new ReadingLicenseModel { Id = 1, StartTime = now - 1000, EndTime = now + 86_400_000, BonusPlan = plan });
        Open();
        screen.Tap<UISubviewUserImage>("Outfit");
        screen.Run(0.5f);
        Try("festival");
        screen.Save($"dress_up_pass_{plan}");
        Assert.Equal(isWay, Scenes.FindFirst<UIUserImageUnlockTips>()!.Object.FindDeep("ByEvent")!.ActiveInHierarchy);
    }

    /// <summary>The answer to an earlier change was lost: with this one the player has that, too.</summary>
    [Fact]
    public void APurchaseTellsOfAllBalances()
    {
        LogIn(diamonds: 40);
        var (isLost, isPaid) = (false, false);
        using (TestServer.LoseReplies())
        {
            Player.AddCoin(7, true, null, () => isLost = true);
            screen.World.WaitUntil(() => isLost);
        }
        var outfit = DataEntityManager.Instance.GetUserImageInfo(UserImagePart.Outfit, "hunter")!;
        Wardrobe.RequestPurchasePlayerImageComponents(new Dictionary<UserImagePart, EntityUserImage.Data> { [UserImagePart.Outfit] = outfit }, "Model_1", () => isPaid = true, null);
        screen.World.WaitUntil(() => isPaid);
        Assert.Equal((10, 7), (Player.Diamond, Player.Coin));
    }

    [Fact]
    public void WhatOnlyAStoryGivesStaysThereAndTheRestIsWorn()
    {
        LogIn(diamonds: 40);
        DataEntityManager.Instance.GetUserImageInfo(UserImagePart.Outfit, "hunter")!.Price.Clear();
        Open();
        PutOn("People", "amber");
        PutOn("Outfit", "hunter");
        screen.Tap<UISubviewUserImage>("Done");
        screen.Run(0.5f);
        screen.Tap<UISubviewUserImage>("Take");
        screen.Run(1);
        var kept = Player.GetUserImageModel("Model_1")!;
        Assert.Equal(("amber", "traveller", 40), (kept.SelectedFace, kept.SelectedOutfit, Player.Diamond));
    }

    [Theory]
    [InlineData("hunter", UserImagePart.Outfit, "Outfit")]
    [InlineData("ice_flower", UserImagePart.AccessoryHead, "Accessory")]
    [InlineData("train_corridor", UserImagePart.Background, "Background")]
    public void WhatIsNewHasADotUntilItIsWorn(string thing, UserImagePart part, string button)
    {
        LogIn(diamonds: 0);
        Wardrobe.AddImage(part, DataEntityManager.Instance.GetUserImageInfo(part, thing)!.Model, thing);
        Open();
        screen.Save($"dress_up_new_{button}");
        string[] badges = ["People", "Outfit", "Accessory", "Background"];
        Assert.Equal([button], badges.Where(IsLit));
        Wardrobe.SetCurImage(part, thing);
        Assert.DoesNotContain(badges, IsLit);

        static bool IsLit(string name) => Scenes.FindFirst<UISubviewUserImage>()!.Object.FindDeep(name + "Badge")!.ActiveSelf;
    }

    /// <summary>They are on sale, but who has them doesn't see a price, whichever figure stands there.</summary>
    [Fact]
    public void WhatAPackBringsIsWornAtOnceByBothFigures()
    {
        DeviceStore.Sign = TestServer.SignPurchase;
        LogIn(diamonds: 0);
        OrvaneIAPUtility.Instance.Touch();
        screen.World.WaitUntil(static () => OrvaneIAPUtility.Instance.isSuccessInited && ActivitiesManager.Instance.IsLimitedPackActive());
        WindowManager.Instance!.OpenPanel(nameof(UIPopActivityLimitedPack));
        screen.Run(0.5f);
        screen.Tap<UIPopActivityLimitedPack>("Buy");
        screen.Run(0.5f);
        screen.Tap<UIPopDeviceStore>("Pay");
        screen.World.WaitUntil(static () => Scenes.FindFirst<UIPopCommonReward>() is not null);
        DeviceStore.Sign = null;
        WindowManager.Instance.DestroyAllWindow();

        var pack = DataEntityManager.Instance.GetBonusPack(ActivitiesManager.Instance.LimitedPackPackageConfig!.ItemCountList[1])!;
        var (part, thing) = (Enum.Parse<UserImagePart>(pack.ArticleType[0]), pack.ArticleDetail[0]);
        foreach (var figure in (int[])[1, 2])
        {
            Wardrobe.SetModel(figure);
            Open();
            screen.Tap<UISubviewUserImage>("Accessory");
            screen.Run(0.5f);
            Scenes.FindAll<UIUserImageBottomChoose>().Find(static each => each.Object.ActiveInHierarchy)!.RefreshCells(part);
            screen.Run(0.3f);
            Try(thing);
            screen.Save($"bought_for_figure_{figure}");
            Assert.Equal((thing, 0), (Wardrobe.GetCurImage(part), Wardrobe.ImageCartDic.Count));
            WindowManager.Instance.DestroyAllWindow();
        }
    }

    [Fact]
    public void WhatThePlayerHasAlreadyComesAsItsPrice()
    {
        LogIn(diamonds: 0);
        Wardrobe.AddImage(UserImagePart.AccessoryHand, 0, "oil_lamp");
        screen.World.WaitUntil(static () => ActivitiesManager.Instance.IsLimitedPackActive());
        Assert.Equal("1", CountInOffer());
        List<ItemGroup> lampAndRoom = [new(Item.BonusPack, 1)];
        Player.AddItems(lampAndRoom, true, "lamp", null, null, ItemSource.res_purchase, -1);
        screen.Run(0.5f);
        Assert.Equal((30, true), (Player.Diamond, Wardrobe.IsBackgroundUnlock("lantern_room")));
        Assert.Equal([Item.BonusPack, Item.Diamond], lampAndRoom.Select(static item => (Item)item.ItemId));
        Assert.Equal("70", CountInOffer());

        // The pack with both is on sale, and says before it is paid what comes for things that one owns.
        string CountInOffer()
        {
            WindowManager.Instance!.OpenPanel(nameof(UIPopActivityLimitedPack));
            screen.Run(0.5f);
            screen.Save("limited_pack_owned");
            var offer = Scenes.FindFirst<UIPopActivityLimitedPack>()!.Object;
            Assert.Contains("own already", offer.FindDeep("Line")!.Get<Label>()!.Text);
            var count = offer.FindDeep("Count2")!.Get<Label>()!.Text;
            WindowManager.Instance.DestroyAllWindow();
            return count;
        }
    }

    [Fact]
    public void WhatLayInAWardrobeOfNobodyIsHandedToBothFigures()
    {
        LogIn(diamonds: 0);
        Player.AddUserImageOutfit("Model_0", "festival");
        Player.AddUserImageAccessory("Model_0", "AccessoryHand", "oil_lamp");
        foreach (var figure in (string[])["Model_1", "Model_2"])
        {
            Assert.True(Wardrobe.IsImageUnlock("festival", figure, UserImagePart.Outfit));
            Assert.True(Wardrobe.IsImageUnlock("oil_lamp", figure, UserImagePart.AccessoryHand));
        }
        Assert.Null(Player.GetUserImageModel("Model_0"));
    }

    [Fact]
    public void ItClosesAlsoWhenThePlayerTapsOnWhileTheFigureComesBack()
    {
        LogIn(diamonds: 0);
        Open();
        Scenes.FindFirst<UserImageView>()!.MoveLeft();
        screen.Run(1);
        foreach (var button in (string[])["Done", "Outfit", "Back"])
            screen.Tap<UISubviewUserImage>(button);
        screen.Run(1.5f);
        Assert.Null(Scenes.FindFirst<UISubviewUserImage>());
    }

    [Fact]
    public void EveryCombinationLooksDressed()
    {
        LogIn(diamonds: 0);
        Open();
        var random = new Random(11);
        for (var i = 0; i < 8; i++)
        {
            if (i == 4)
                Wardrobe.SetModel(2);
            foreach (var part in (UserImagePart[])[UserImagePart.AppearanceFace, UserImagePart.AppearanceHair, UserImagePart.Outfit, UserImagePart.Background, .. UserImageManager.AccessoryParts])
            {
                var rows = DataEntityManager.Instance.GetUserImageInfoList(part)!.FindAll(static row => row.Model == 0 || row.Model == Wardrobe.CurSelectedModelIndex);
                Assert.InRange(rows.Count, 3, int.MaxValue);
                // Extras can also be left away.
                var choice = random.Next(rows.Count + (part >= UserImagePart.AccessoryHead ? 1 : 0));
                Wardrobe.SetCurPreviewImage(part, rows.ElementAtOrDefault(choice)?.ID ?? "");
            }
            screen.Run(0.3f);
            screen.World.WaitUntil(static () => Scenes.FindFirst<UserImageScene>()!.Object.GetAllInChildren<SpriteRenderer>().All(static piece => piece.Sprite?.Texture.IsReady != false));
            screen.Run(0.1f);
            screen.Save($"dressed_{i}");
        }
        Assert.Empty(screen.World.Faults);
    }

    [Fact]
    public void TheFigureFillsTheWindow()
    {
        LogIn(diamonds: 0);
        Open();
        var (width, height) = (Screen.Width, Screen.Height);
        try
        {
            Screen.Resize(800, 1288);
            screen.Run(0.5f);
            screen.Save("dressed_wide");
            var picture = Scenes.FindFirst<UserImageView>()!.Object.GetInChildren<RawImage>()!;
            Assert.Equal((800, 1288), (picture.Texture!.Width, picture.Texture.Height));
            var corner = picture.Object.Box.ToScreen(picture.Object.Box.Area.Max);
            Assert.Equal((800, 1288), (MathF.Round(corner.X), MathF.Round(corner.Y)));
        }
        finally
        {
            Screen.Resize(width, height);
        }
    }

    private static void LogIn(int diamonds) => GameWorld.LogIn(new SimplePlayerModel { UserId = 41, AssetModule = new() { Diamond = diamonds } });

    private void Open()
    {
        WindowManager.Instance!.LoadPage<UISubviewUserImage>()!.Open();
        screen.Run(1);
    }

    private void PutOn(string page, string id)
    {
        screen.Tap<UISubviewUserImage>(page);
        screen.Run(0.5f);
        screen.Save($"dress_up_{page}");
        Try(id);
        screen.Tap<UISubviewUserImage>("Back");
        screen.Run(0.5f);
    }

    private void Try(string id)
    {
        screen.Tap(Scenes.FindAll<UIUserImageImageChooseCell>().Find(cell => cell.Data?.ID == id && cell.Object.ActiveInHierarchy)!.Object);
        screen.Run(0.6f);
    }
}
