using Fablet.Engine;
using Quorvel;
using Quorvel.Config;
using Quorvel.Purchasing;
using Quorvel.UI;
using Quorvel.UserData;

namespace Fablet.GameTests;

public sealed class ChoiceTests : IDisposable
{
    private const float SecondsOfPrompt = 1.5f;
    private readonly ReadingScreen screen = new();

    public void Dispose() => screen.Dispose();

    [Fact]
    public void AChoiceTakesOnePickWhenAllOptionsAreThere()
    {
        Ask("A. Left", "B. Right", "C. Back");
        Assert.True(screen.World.Host.RunUntil(() => screen.Shown<UIMainChoiceModern>() is not null));
        var (left, right) = (screen.Option("A"), screen.Option("B"));
        Assert.True(screen.World.Host.RunUntil(() => left.Object.ActiveSelf));
        screen.TapAtOnce(left.Object);
        screen.Run(0.3f);
        Assert.False(right.Button.Interactable);
        screen.Run(0.2f); // 0.9 s after the prompt, of which the first option came after 0.5
        Assert.True(right.Button.Interactable);

        screen.Tap(right.Object);
        screen.Tap(left.Object);
        screen.Run(1.55f - 0.1f);
        Assert.Equal("?", Answer());
        screen.Run(0.15f);
        Assert.Equal("B", Answer());
        Assert.Equal(["B"], screen.Director.SDM.GetOptionList("Choice_way")!);
        Assert.False(left.Object.ActiveInHierarchy);
    }

    /// <summary>Paid once, before it counts; what can't be paid or is locked takes nothing.</summary>
    [Theory]
    [InlineData("Cost Diamond 12", 8, "A")]
    [InlineData("Cost Diamond 12|LockWhen Trust == 0", 20, "?")]
    [InlineData("Cost Diamond 12 FreeWhen Trust == 0", 20, "A")]
    [InlineData("LockWhen Trust == 0|Tip Be kind first", 20, "?")]
    public void OptionsMayCostOrBeLocked(string parameters, int left, string answer)
    {
        Ask($"A. Climb ({parameters})", "B. Stay");
        screen.Run(SecondsOfPrompt);
        screen.Tap(screen.Option("A").Object);
        screen.Tap(screen.Option("A").Object);
        screen.Run(2);
        Assert.Equal((answer, left), (Answer(), screen.Diamonds));

        // The other one is still there.
        if (answer != "?")
            return;
        screen.Run(3);
        screen.Tap(screen.Option("B").Object);
        screen.Run(2);
        Assert.Equal("B", Answer());
    }

    /// <summary>In the chapters that players get, texts come from a table.</summary>
    [Fact]
    public void ALockedOptionSpeaksOfPeopleAsTheReaderNamedThem()
    {
        var (source, texts) = (ResourcesAsset.Source!, new EntityLocalization());
        texts.DataList.Add(new EntityLocalization.Data { ID = "TIP_1", En = "Ask ${FirstName_Anna} first." });
        ResourcesAsset.Source = (type, path) => path == ResourcesRoute.StoryLocalization("S001", 1, 0) ? texts : source(type, path);
        DataEntityManager.Instance.SwitchChapter("S001", 1, 0);
        DataEntityManager.Instance.EnableDebugStory(false);
        screen.Director.SDM.SetFirstNameCustom("Anna", "Zoe");
        Ask("A. Climb (LockWhen Trust == 0|Tip TIP_1)", "B. Stay");
        screen.Run(SecondsOfPrompt);
        screen.Tap(screen.Option("A").Object);
        screen.Run(0.5f);
        Assert.Equal("Ask Zoe first.", Scenes.FindFirst<UIPopCommonTip>()!.Object.GetInChildren<Label>()!.Text);
    }

    [Fact]
    public void TheReaderSeesWhatIsLeftAfterPaying()
    {
        Ask("A. Climb (Cost Diamond 12)", "B. Stay");
        screen.Run(SecondsOfPrompt);
        var balance = UIChiefDirector.Instance!.Object.GetInChildren<UIStoryTopBar>()!.Object.Find("Diamonds")!;
        var count = balance.FindDeep("Count")!.Get<Label>()!;
        Assert.Equal("20", count.Text);
        screen.Tap(screen.Option("A").Object);
        screen.Run(0.2f);
        Assert.Equal((true, "8"), (balance.ActiveInHierarchy, count.Text));
    }

    [Theory]
    [InlineData("Buy", "Pay", "A")]
    [InlineData("Close", null, "B")]
    public void WhoHasTooFewDiamondsMayBuySome(string button, string? payment, string answer)
    {
        AnswerTheOffer(button);
        screen.Run(1);
        Assert.Equal(payment is null, Scenes.FindFirst<UIPopStore>() is not null);
        if (payment is not null)
        {
            screen.Tap(Scenes.FindFirst<UIPopDeviceStore>()!.Object.FindDeep(payment)!);
            screen.Run(2);
            screen.Tap(Scenes.FindFirst<UIPopCommonReward>()!.Object.FindDeep("Collect")!);
            screen.Run(4);
        }
        else
        {
            Assert.True(IsBalanceAboveWindows());
            screen.Tap(Scenes.FindFirst<UIPopStore>()!.Object.FindDeep("Close")!);
            screen.Run(1);
            screen.Tap(screen.Option("B").Object);
            screen.Run(2);
        }
        DeviceStore.Sign = null;
        Assert.Equal(answer, Answer());
        Assert.False(IsBalanceAboveWindows());

        static bool IsBalanceAboveWindows() => Scenes.FindFirst<UIStoryTopBar>()!.Get<Canvas>() is { OverrideSorting: true };
    }

    /// <summary>Whoever has thought better of buying diamonds, and then gets some, still decides alone what they are for.</summary>
    [Fact]
    public void AGiftPaysForNothing()
    {
        AnswerTheOffer("Buy");
        screen.Run(1);
        screen.Tap(Scenes.FindFirst<UIPopDeviceStore>()!.Object.FindDeep("Cancel")!);
        screen.Run(4);
        List<ItemGroup> gift = [new((int)Item.Diamond, 5)];
        PlayerDataManager.Instance.AddItems(gift, false, "gift", (_, _, _) => UIPopCommonReward.PopReward(gift, null, null), static () => { }, ItemSource.res_question, -1);
        screen.Run(1);
        screen.Tap(Scenes.FindFirst<UIPopCommonReward>()!.Object.FindDeep("Collect")!);
        screen.Run(4);
        DeviceStore.Sign = null;
        Assert.Equal(("?", 25), (Answer(), screen.Diamonds));
    }

    /// <summary>The game ended after the server had taken the price, and before the choice was saved.</summary>
    [Fact]
    public void WhatWasPaidCanStillBeChosenWhenTheRestIsTooLittle()
    {
        Ask("A. Climb (Cost Diamond 12)", "B. Stay");
        screen.Run(SecondsOfPrompt);
        screen.PayUnseen(12, "Choice_way", "A");
        screen.Tap(screen.Option("A").Object);
        screen.Run(2);
        Assert.Equal(("A", 8), (Answer(), screen.Diamonds));
    }

    [Fact]
    public void AfterAFailedPaymentTheOptionCanBeTakenAgain()
    {
        Ask("A. Climb (Cost Diamond 12)", "B. Stay");
        screen.Run(SecondsOfPrompt);
        GameServerAddress.Current = "http://127.0.0.1:1";
        screen.Tap(screen.Option("A").Object);
        screen.Run(20);
        Assert.Equal(("?", 20), (Answer(), screen.Diamonds));
        WindowManager.Instance!.DestroyAllWindow();
        GameServerAddress.Current = null;
        screen.Run(1);
        screen.Tap(screen.Option("A").Object);
        screen.Run(2);
        Assert.Equal(("A", 8), (Answer(), screen.Diamonds));
    }

    [Fact]
    public void WhatIsPaidForIsOwnedAlsoWhenTheStoryIsLeftInThatMoment()
    {
        Ask("A. Climb (Cost Diamond 12)", "B. Stay");
        screen.Run(SecondsOfPrompt);
        screen.Option("A").OnClickDiamondButton();
        screen.Shown<UIMainChoiceModern>()!.Object.Destroy();
        screen.Run(2);
        Assert.Equal(("?", 8), (Answer(), screen.Diamonds));
        Assert.True(screen.Director.SDM.IsOptionsChosenBefore("Choice_way", "A"));
    }

    [Fact]
    public void WhatTheReaderOwnsIsMarkedWhenItIsOfferedAgain()
    {
        for (var reading = 0; reading < 2; reading++)
        {
            Ask("A. Climb up to the lantern room, whatever Theo says about the stairs (Cost Diamond 12)", "B. Ask for the key (Cost Diamond 20)", "C. Stay");
            screen.Run(SecondsOfPrompt + 1);
            Assert.Equal([reading == 1, false, false], "ABC".Select(letter => screen.Option($"{letter}").Object.FindDeep("Owned")!.ActiveInHierarchy));
            screen.World.Host.SavePicture(Path.Combine(AppContext.BaseDirectory, "reading", "owned option.png"));
            screen.Tap(screen.Option("A").Object);
            screen.Run(2);
            screen.Director.SDM.RestartChapter("S001", 1, isSave: false);
        }
        Assert.Equal(8, screen.Diamonds);
    }

    [Theory]
    [InlineData("", true)]
    [InlineData("|HideWhen Trust == 0", false)]
    [InlineData("|LockWhen Trust == 0", false)]
    public void AdvertsAreOfferedForWhatTheReaderCanTake(string parameter, bool isOffered)
    {
        PlacementConfig.Current!.GetPlacementById(EPlacement.Discount50Choice, out _)!.AdsLevel = EAdsLevels.All;
        Ask($"A. Climb (Cost Diamond 15{parameter})", "B. Stay");
        screen.Run(SecondsOfPrompt);
        Assert.Equal(isOffered, screen.Button("Advert") is not null);
    }

    [Fact]
    public void AHiddenOptionTellsNeitherItsAttributeNorItsPrice()
    {
        CallIntelligencePatience();
        Ask("A. Climb (Cost Diamond 12|ShowIcon Intelligence|HideWhen Trust == 0)", "B. Stay");
        screen.Run(SecondsOfPrompt);
        Assert.DoesNotContain(screen.Labels, static label => label.Text == "Patience");
        Assert.False(UIChiefDirector.Instance!.Object.GetInChildren<UIStoryTopBar>()!.Object.Find("Diamonds")!.ActiveInHierarchy);
    }

    /// <summary>The first is hidden, and the fourth has no button.</summary>
    [Fact]
    public void AChoiceEndsWithTheLastOptionThatTheReaderSees()
    {
        screen.Read("*StartChoice (Loop A,B,C)", "Anna: Where?", "#Choice_way", "A. Climb (HideWhen Trust == 0)", "B. Stay", "C. Leave", "D. Fly",
            "A", "Narrator: A", "B", "Narrator: B", "C", "Narrator: C", "D", "Narrator: D", "*EndChoice", "Narrator: After.");
        foreach (var letter in (string[])["B", "C"])
        {
            screen.Run(SecondsOfPrompt + 2);
            screen.Tap(screen.Option(letter).Object);
            Assert.True(screen.World.Host.RunUntil(() => screen.Text == letter), screen.Text);
            screen.Run(1);
            screen.Tap();
        }
        screen.Run(3);
        Assert.Equal("After.", screen.Text);
    }

    /// <summary>The store lies over what it was opened for.</summary>
    [Theory]
    [InlineData("*StartChoice", "Anna: Where?", "#Choice_way", "A. Up (Cost Diamond 1200)", "A", "*EndChoice")]
    [InlineData("*StartChoice (Type ChooseItem)", "Anna: What?", "#Choice_thing", "A. A key (Cost Diamond 1200|ItemFile none)", "A", "*EndChoice")]
    [InlineData("*StartLookChoice Anna", "*StartOutfitChoice", "#Choice_coat", "A. (File raincoat|Cost Diamond 1200)", "*EndOutfitChoice", "*EndLookChoice")]
    [InlineData("*AddChat (Anna)", "*SendPicture Anna (File none|Cost Diamond 1200) #Picture_cat", "*RemoveChat")]
    public void PricesFollowASubscription(params string[] lines)
    {
        screen.Read(lines);
        screen.Run(4);
        foreach (var (isSubscriber, price) in new[] { (false, "1,200"), (true, "960"), (false, "1,200") })
        {
            PlayerDataManager.Instance.SubscriptionCardState = isSubscriber;
            TamberEventManager.Raise(new PurchaseSubscriptionEvent());
            Assert.Contains(UIChiefDirector.Instance!.Object.GetAllInChildren<Label>(), label => label.Text == price);
        }
    }

    [Fact]
    public void AnAdvertHalvesThePriceOnce()
    {
        PlacementConfig.Current!.GetPlacementById(EPlacement.Discount50Choice, out _)!.AdsLevel = EAdsLevels.All;
        Ask("A. Climb (Cost Diamond 15)", "B. Stay");
        screen.Run(SecondsOfPrompt);
        TamberEventManager.Raise(new Discount50SuccessEvent());
        TamberEventManager.Raise(new Discount50SuccessEvent());
        screen.Tap(screen.Option("A").Object);
        screen.Run(2);
        Assert.Equal(("A", 12), (Answer(), screen.Diamonds));
    }

    /// <summary>The price from before an advert, or a subscriber's badge, leaves the text less room.</summary>
    [Fact]
    public void TheTextStaysInItsButtonBesideALongerPrice()
    {
        PlacementConfig.Current!.GetPlacementById(EPlacement.Discount50Choice, out _)!.AdsLevel = EAdsLevels.All;
        Ask("A. Ask about the key with the red ribbon (Cost Diamond 12)", "B. Play his tape from ten years and a day ago (Cost Diamond 8)");
        screen.Run(SecondsOfPrompt);
        AssertFits("A");
        TamberEventManager.Raise(new Discount50SuccessEvent());
        AssertFits("A");
        PlayerDataManager.Instance.SubscriptionCardState = true;
        TamberEventManager.Raise(new PurchaseSubscriptionEvent());
        AssertFits("B");

        void AssertFits(string letter)
        {
            screen.Run(0.1f);
            Assert.InRange(screen.Option(letter).MeasureHeight(), 1, screen.Option(letter).Object.Box.Height + 1);
        }
    }

    [Fact]
    public void NoAdvertIsOfferedForAnOptionThatIsUsedUp()
    {
        PlacementConfig.Current!.GetPlacementById(EPlacement.Discount50Choice, out _)!.AdsLevel = EAdsLevels.All;
        screen.Read("*StartChoice (Loop A)", "Anna: Where?", "#Choice_way", "A. Climb (Cost Diamond 15)", "B. Stay", "A", "Narrator: A", "B", "Narrator: B", "*EndChoice");
        screen.Run(SecondsOfPrompt);
        var advert = screen.Shown<UIMainChoiceModern>()!.Object.FindDeep("Advert")!;
        Assert.True(advert.ActiveSelf);
        screen.Tap(screen.Option("A").Object);
        screen.Run(3);
        screen.Tap();
        screen.Run(SecondsOfPrompt);
        Assert.True(screen.Option("B").Button.Interactable);
        Assert.False(advert.ActiveSelf);
    }

    /// <summary>The route of the first pick was never read, so the chapter must not come back to it.</summary>
    [Fact]
    public void WhoLeavesRightAfterAPickMayPickAnew()
    {
        foreach (var letter in (string[])["B", "A"])
        {
            Ask("A. Left", "B. Right");
            screen.Run(SecondsOfPrompt);
            screen.Tap(screen.Option(letter).Object);
            screen.Run(letter == "B" ? 0.5f : 2);
        }
        Ask("A. Left", "B. Right");
        Assert.Equal("A", Answer());
    }

    [Fact]
    public void AnOptionShowsTheAttributeThatItRaises()
    {
        CallIntelligencePatience();
        Ask("A. Wait (ShowIcon Intelligence)", "B. Go");
        screen.Run(SecondsOfPrompt);
        Assert.Contains(screen.Labels, static label => label.Text == "Patience");
    }

    /// <summary>A story names its attributes as it likes; scripts know them by their kind.</summary>
    private void CallIntelligencePatience() => screen.Director.StoryConfig!._SpecialAttributes =
        [new SpecialAttribute { _Type = SpecialAttributeType.Intelligence, _attributeName = "Patience", MaxValue = 9 }];

    /// <summary>The text tells which route runs.</summary>
    private string Answer() => screen.Director.ScriptInterpreter.CurLineComp is LineDialogue line ? line.RawDialogue : "?";

    private void Ask(params string[] options) => screen.Read(
        ["*SetAttribute Trust 0 #trust", "*StartChoice", "Anna: Where?", "#Choice_way", .. options, .. options.SelectMany(static option => new[] { option[..1], "Narrator: " + option[0] }), "*EndChoice"]);

    /// <summary>It comes to whoever picks an option that costs one diamond more than there are.</summary>
    private void AnswerTheOffer(string button)
    {
        DeviceStore.Sign = TestServer.SignPurchase;
        OrvaneIAPUtility.Instance.Touch();
        Ask("A. Climb (Cost Diamond 21)", "B. Stay");
        screen.Run(SecondsOfPrompt);
        screen.Tap(screen.Option("A").Object);
        screen.Run(1);
        screen.Tap(Scenes.FindFirst<UIPopPackage>()!.Object.FindDeep(button)!);
    }
}
