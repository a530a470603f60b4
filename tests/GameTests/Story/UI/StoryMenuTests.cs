using Fablet.Engine;
using Quorvel;
using Quorvel.Activities;
using Quorvel.Config;
using Quorvel.CoreUtil;
using Quorvel.Scene;
using Quorvel.UI;
using Quorvel.UserData;
using Server.Models.Data;

namespace Fablet.GameTests;

public sealed class StoryMenuTests : IDisposable
{
    /// <summary>As wide as a story gets: so it shows in a window that fills the desktop.</summary>
    private readonly ReadingScreen screen = new(1080, 1740);

    private UIStoryHUDMenuModern Menu => screen.Shown<UIStoryHUDMenuModern>()!;

    public void Dispose() => screen.Dispose();

    [Fact]
    public void TheFirstTapOnTheWayOutOnlyBringsTheMenuBack()
    {
        screen.Read("Narrator: One.", "Narrator: Two.");
        Assert.Equal(StoryHUDMenuState.ShowTitle, Menu.MenuState);
        screen.Run(6.1f);
        Assert.Equal(StoryHUDMenuState.Hide, Menu.MenuState);

        var back = Menu.Object.FindDeep("Back")!;
        screen.Tap(back);
        screen.Run(0.3f);
        screen.Tap(back); // the second half of a double tap
        screen.Run(0.5f);
        Assert.Equal((StoryHUDMenuState.ShowTitle, 1), (Menu.MenuState, screen.Line));
        Assert.False(OrvaneSceneDirector.Instance.SceneIsLoading);
        screen.Tap(back);
        screen.Run(0.1f);
        Assert.Empty(screen.World.Faults);
        Assert.Equal("LobbyScene", Scenes.Current);
    }

    /// <summary>The way out would take Enter for good.</summary>
    [Fact]
    public void WhoComesToTheMenuByKeySeesItAndReadsOnWhenItHasGone()
    {
        screen.Read("Narrator: One.", "Narrator: Two.");
        screen.Run(6.1f);
        screen.World.Host.Press(Key.Tab);
        screen.Run(0.1f);
        Assert.Equal(("Back", StoryHUDMenuState.ShowTitle), (Focus.Current?.Name, Menu.MenuState));
        screen.Run(6.1f);
        screen.World.Host.Press(Key.Enter);
        screen.Run(0.5f);
        Assert.Equal((StoryHUDMenuState.Hide, 2), (Menu.MenuState, screen.Line));
    }

    [Fact]
    public void TheMenuFollowsTheShapeOfTheWindow()
    {
        screen.Read("Narrator: One.");
        foreach (var (height, scale) in new[] { (2400, 1.25f), (1920, 1) })
        {
            Screen.Resize(1080, height);
            screen.Run(0.1f);
            Assert.Equal(scale, Menu.Object.Find("Menu")!.LocalScale.X, 3);
        }
    }

    [Fact]
    public void ABankThatOpensDuringAStoryShowsWhatItHolds()
    {
        screen.Read("Narrator: One.");
        Assert.Null(Scenes.FindFirst<UIPiggyBankStoryBtn>());
        ActivitiesManager.Instance.CheckPiggyBankState(isPop: false);
        Assert.Equal($"×{PlayerDataManager.Instance.PiggyBankScore}", Scenes.FindFirst<UIPiggyBankStoryBtn>()!.Object.FindDeep("Count")!.Get<Label>()!.Text);
    }

    [Fact]
    public void TheBankIsInSightWhenSomethingIsSaved()
    {
        ActivitiesManager.Instance.CheckPiggyBankState(isPop: false);
        screen.Read("*StartChoice", "Anna: Where?", "#Choice_way", "A. Left", "A", "Narrator: A", "*EndChoice");
        screen.Run(2);
        var bank = Scenes.FindFirst<UIPiggyBankStoryBtn>()!;
        var before = bank.Object.FindDeep("Count")!.Get<Label>()!.Text;
        screen.Tap(screen.Option("A").Object);
        screen.Run(GlobalSettings.Current.piggyBankFlyTime + 0.6f);
        Assert.NotEqual(before, bank.Object.FindDeep("Count")!.Get<Label>()!.Text);
        Assert.True(Focus.IsReachable(bank.Btn));
    }

    /// <summary>Beside a telephone there is no edge of the screen behind which they could go.</summary>
    [Fact]
    public void ButtonsThatHaveLeftTakeNoTaps()
    {
        ActivitiesManager.Instance.CheckPiggyBankState(isPop: false);
        screen.Read("*AddChat (Theo)", "*StartChoice", "MC: Well?", "#Choice_well", "A. Yes", "A", "Theo: Good.", "*EndChoice", "*RemoveChat");
        screen.Run(3);
        var bank = Scenes.FindFirst<UIPiggyBankStoryBtn>()!.Btn;
        Assert.True(Focus.IsReachable(bank));
        screen.Tap(screen.Button("Option1")!);
        screen.Run(6);
        Assert.False(Focus.IsReachable(bank));
    }

    [Fact]
    public void LevelsThatAreBoughtDuringAStoryLightUpTheWayToTheirGifts()
    {
        var button = ReadingPassAtAChoice();
        screen.Tap(button.Btn.Object);
        screen.Run(1);
        PlayerDataManager.Instance.UpgradeReadingRewardLevel(0, 1);
        screen.Tap(Scenes.FindFirst<UISubviewReadingReward>()!.Object.FindDeep("Back")!);
        screen.Run(1);
        Assert.True(button.Object.FindDeep("Lit")!.ActiveSelf);
    }

    [Fact]
    public void TheReadingPassGoesWhenItsSeasonEndsDuringAChoice()
    {
        var button = ReadingPassAtAChoice().Object;
        Assert.True(button.ActiveSelf);
        screen.World.Device.Elapsed += 86_401_000;
        screen.Run(1.5f);
        Assert.False(button.ActiveSelf);
    }

    [Fact]
    public void TheBarOfTheReadingPassFillsUpAlsoWhenMoreComesOnItsWay()
    {
        var bar = ReadingPassAtAChoice().Object.GetInChildren<Slider>()!;
        var level = DataEntityManager.Instance.LoadReadingRewards().Find(static row => row.LevelID == PlayerDataManager.Instance.ReadingRewardLevel + 1)!;
        Gain(level.RequiredExp / 2);
        screen.Run(1);
        Gain(level.RequiredExp);
        screen.Run(0.1f);
        var (before, highest) = (bar.Value, 0f);
        Gain(1);
        for (var frame = 0; frame < 60; frame++)
        {
            screen.World.Host.Step();
            highest = Math.Max(highest, bar.Value);
        }
        screen.Run(1);
        Assert.InRange(before, 0.3f, 0.99f);
        Assert.InRange(highest, 0.99f, 1);
        Assert.InRange(bar.Value, 0.1f, 0.9f);

        static void Gain(int experience)
        {
            PlayerDataManager.Instance.AddReadingRewardExp(experience);
            ActivitiesManager.Instance.TryUpgradeLevel();
        }
    }

    /// <summary>Who has stopped reading is invited to go on, ten seconds after the last tap.</summary>
    [Fact]
    public void AnIdleReaderSeesWhatToDo()
    {
        screen.Read("Narrator: One.", "Narrator: Two.");
        screen.Run(9);
        var hint = screen.Shown<UIHandTap>()!.Object.Find("Root")!;
        Assert.False(hint.ActiveSelf);
        screen.Run(1.5f);
        Assert.True(hint.ActiveSelf);
        Assert.Equal((StoryHUDMenuState.ShowHome, 30), (Menu.MenuState, GameLoop.TargetFrameRate));
        screen.Tap();
        screen.Run(0.5f);
        Assert.False(hint.ActiveSelf);
        Assert.Equal((StoryHUDMenuState.Hide, 60, 2), (Menu.MenuState, GameLoop.TargetFrameRate, screen.Line));
    }

    /// <summary>The invitation to go on brings the menu back, whose pencil has the same place.</summary>
    [Fact]
    public void WhoHasPausedAutoPlayCanLetItGoOn()
    {
        screen.Read("*AutoPlay On", "Narrator: One.", "Narrator: Two.", "*AutoPlay Off");
        screen.Run(0.5f);
        screen.Tap(screen.Button("Pause")!);
        screen.Run(12);
        Assert.Equal(StoryHUDMenuState.ShowHome, Menu.MenuState);
        screen.Tap(screen.Button("Play")!);
        Assert.True(screen.Director.IsAutoPlay);
    }

    [Fact]
    public void AtAChaptersEndThePencilLeavesTheCornerToTheComments()
    {
        screen.Read("Narrator: One.");
        screen.Run(2);
        screen.Tap();
        screen.Run(4);
        Menu.MenuClick();
        screen.Run(1);
        var comments = screen.Button("Comments")!.Box;
        Assert.Equal("Comments", PointerRouter.FindHandler<IPointerClick>(PointerRouter.HitTest(comments.ToScreen(comments.Area.Center)))?.Name);
    }

    /// <summary>Above a telephone the activities and the balances stand in the same strip.</summary>
    [Fact]
    public void AutoPlayCanBePausedAtAQuestionOfAChat()
    {
        ActivitiesManager.Instance.CheckPiggyBankState(isPop: false);
        screen.Read("*AutoPlay On", "*AddChat (Theo)", "*StartChoice", "MC: Well?", "#Choice_well", "A. Yes (Cost Diamond 12)", "A", "*EndChoice", "*RemoveChat", "*AutoPlay Off");
        screen.Run(3);
        var bar = UIChiefDirector.Instance!.Object.GetInChildren<UIStoryTopBar>()!.Object;
        TamberEventManager.Raise(new ShowJigsawCoinStatusEvent());
        screen.Run(1);
        SceneObject[] row = [Scenes.FindFirst<UIPiggyBankStoryBtn>()!.Btn.Object, bar.Find("Diamonds")!, bar.Find("JigsawCoins")!, screen.Button("Pause")!];
        Assert.All(row.Zip(row[1..]), static pair => Assert.True(Area(pair.First).Right < Area(pair.Second).X, $"{pair.First.Name} lies on {pair.Second.Name}."));

        static Rect Area(SceneObject shown)
        {
            var (min, max) = (shown.Box.ToScreen(shown.Box.Area.Min), shown.Box.ToScreen(shown.Box.Area.Max));
            return new Rect(min.X, min.Y, max.X - min.X, max.Y - min.Y);
        }
    }

    /// <summary>The picture changes when it is dark, and the story goes on while it gets light.</summary>
    [Fact]
    public void ScenesFadeIntoEachOther()
    {
        screen.Read("*Scene (Time 5) harbour_dusk", "Narrator: One.", "*Scene (Time 1|Color navy) keeper_kitchen", "Narrator: Two.");
        Assert.Equal(2, screen.Line); // nothing to fade from
        screen.Run(1);
        screen.Tap();
        Assert.InRange(screen.Shown<UISceneMask>()!.Object.GetInChildren<Image>()!.Color.A, 0, 0.1f);
        screen.Run(0.4f);
        Assert.Equal(("harbour_dusk", 3), (StoryDisplayManager.Instance.CurSceneName, screen.Line));
        screen.Run(0.2f);
        Assert.Equal(("keeper_kitchen", 4), (StoryDisplayManager.Instance.CurSceneName, screen.Line));
        Assert.Equal(Color.Parse("#000080"), screen.Shown<UISceneMask>()!.Object.GetInChildren<Image>()!.Color.WithAlpha(1));
        screen.Run(0.6f);
        Assert.Null(screen.Shown<UISceneMask>());
    }

    [Fact]
    public void ABackgroundLeavesTheMemoryWhenTheNextOneComes()
    {
        screen.Read("*Scene (Time 0) harbour_dusk", "Narrator: One.", "*Scene (Time 0) keeper_kitchen", "Narrator: Two.");
        screen.Run(1);
        var picture = PictureOf("harbour_dusk");
        screen.Tap();
        screen.Run(1);
        PictureOf("keeper_kitchen");
        GC.Collect();
        Assert.False(picture.IsAlive);

        static WeakReference PictureOf(string scene)
        {
            Assert.Equal(scene, StoryDisplayManager.Instance.CurSceneName);
            return new WeakReference(StoryScene.SceneParent!.GetInChildren<SpriteRenderer>()!.Sprite!.Texture);
        }
    }

    [Fact]
    public void BalancesDontLieOnTheTextOfATelephone()
    {
        screen.Read("*AddLetter", "Content:", "Hello.", "*RemoveLetter", "Narrator: One.");
        var places = new List<float>();
        for (var i = 0; i < 2; i++)
        {
            screen.Run(2);
            if (i == 0)
                TamberEventManager.Raise(new ShowJigsawCoinStatusEvent());
            screen.Run(0.5f);
            var coins = UIChiefDirector.Instance!.Object.GetInChildren<UIStoryTopBar>()!.Object.Find("JigsawCoins")!.Box;
            places.Add(Screen.Height - coins.ToScreen(coins.Area.Center).Y);
            screen.Tap();
        }
        Assert.InRange(places[0], 40, 130);
        Assert.InRange(places[1], 250, 400);
    }

    [Fact]
    public void AboveATelephoneBalancesLeaveTheirPlaceToTheStorysName()
    {
        screen.Read("*AddLetter", "Content:", "Hello.", "*RemoveLetter", "Narrator: One.");
        var balances = UIChiefDirector.Instance!.Object.GetInChildren<UIStoryTopBar>()!.Object.Get<CanvasGroup>()!;
        screen.Run(7);
        Assert.Equal(1, balances.Alpha);
        Menu.MenuClick();
        screen.Run(0.5f);
        Assert.Equal(0, balances.Alpha);
        screen.Run(7);
        Assert.Equal(1, balances.Alpha);
    }

    [Fact]
    public void TheHeadingOfALookLeavesItsPlaceToTheStorysName()
    {
        screen.Read("*StartLookChoice Anna", "*StartOutfitChoice", "#Choice_coat", "A. Warm. (File home|Title The sweater)", "*EndOutfitChoice", "*EndLookChoice", "Anna: Done.");
        screen.Run(2);
        var heading = screen.Shown<UILookChoiceModern>()!.Object.FindDeep("Head")!.Get<CanvasGroup>()!;
        Assert.Equal(1, heading.Alpha);
        Menu.MenuClick();
        screen.Run(0.5f);
        Assert.Equal(0, heading.Alpha);
    }

    [Fact]
    public void WhatIsFoldedAwayStaysAwayWhenALookIsChosen()
    {
        screen.Read("*StartLookChoice Anna", "*StartOutfitChoice", "#Choice_coat", "A. Warm. (File home|Title The sweater)", "*EndOutfitChoice", "*EndLookChoice", "Anna: Done.");
        screen.Run(2);
        var look = screen.Shown<UILookChoiceModern>()!.Object;
        screen.Tap(look.FindDeep("Fold")!);
        screen.Run(1);
        screen.Tap(look.FindDeep("Free")!);
        screen.Run(0.1f);
        Assert.Equal(0, look.FindDeep("Info")!.Get<CanvasGroup>()!.Alpha);
    }

    /// <summary>Also when another picture follows at once.</summary>
    [Theory]
    [InlineData("*AddAttribute Courage 1 (ShowIcon star) #a", "*AddAttribute Fox 2 (ShowIcon heart) #b")]
    [InlineData("*AddAttribute Courage 1 (ShowIcon star|ShowLeft) #a", "*SubAttribute Fox 2 (ShowIcon heart|ShowLeft) #b", "*AddAttribute Trust 1 (ShowIcon star|ShowLeft) #c")]
    public void ChangesAtOnceAreSeenBesideEachOther(params string[] changes)
    {
        screen.Read(["*Scene (Time 0) harbour_dusk", .. changes, "*Scene (Type Direct) keeper_kitchen", "Narrator: One."]);
        screen.Run(0.6f);
        var panels = UIStoryScene.UIDialogue!.Parent!.GetAllInChildren<UIAttributePopup>().ConvertAll(static notice => notice.Object.Find("Panel")!.Box);
        Assert.Equal(changes.Length, panels.Count);
        var places = panels.ConvertAll(static panel => panel.Area.Transform(panel.Object.WorldMatrix));
        Assert.All(places, place => Assert.Single(places, place.Overlaps));
    }

    [Fact]
    public void AQuestionThatFollowsAChangeAtOnceCanBeRead()
    {
        screen.Read("*AddAttribute Fox 2 (ShowIcon heart) #a", "*AddAttribute Courage 1 (ShowIcon star) #b", "*StartChoice", "MC: Well?", "#Choice_well", "A. Yes", "B. No", "A", "B", "*EndChoice");
        screen.Run(0.6f);
        var question = screen.Shown<UIMainChoiceModern>()!.Question!.Box;
        var panels = UIStoryScene.UIInteractable!.GetAllInChildren<UIAttributePopup>().ConvertAll(static notice => notice.Object.Find("Panel")!.Box);
        Assert.Equal(2, panels.Count);
        Assert.All(panels, panel => Assert.False(panel.AreaIn(question).Overlaps(question.Area)));
    }

    [Fact]
    public void AStorysQuestionsWaitAfterItsFirstChapter()
    {
        Assert.Null(QuestionsAtAChoice(chapter: 1));
        var questions = QuestionsAtAChoice(chapter: 2)!.Object;
        Assert.True(questions.FindDeep("New")!.ActiveSelf);

        // The mark goes with the prize, while the reader still chooses. The balance stays: an answer has a price.
        TakePrize(questions);
        Assert.True(Scenes.FindFirst<UIStoryTopBar>()!.ShowsDiamonds);

        // Whoever has answered may still wish for something.
        screen.Tap(questions);
        screen.Run(0.5f);
        var wish = Scenes.FindFirst<UIPopCommonSuggest>()!;
        var words = wish.Object.FindDeep("Field")!.Get<TextInput>()!;
        foreach (var nothing in (string[])["", "\n"])
        {
            words.Text = nothing;
            screen.Tap(wish.Object.FindDeep("Submit")!);
            screen.Run(0.5f);
            Assert.True(wish.Alive());
        }
        words.Text = "More foxes";
        screen.Tap(wish.Object.FindDeep("Submit")!);
        screen.Run(1);
        Assert.False(wish.Alive());
        Assert.Empty(screen.World.Faults);
    }

    [Fact]
    public void AMessageAtTheTopGoesByItselfAndCanComeAgain()
    {
        screen.Read("Narrator: One.");
        foreach (var name in (string[])["Maren", "Pip"])
        {
            StoryDisplayManager.Instance.UIManager.DisplayTopMessage("SUGGEST_QUESTION", "Fullname", name);
            screen.Run(0.7f);
            Assert.Contains(name, Scenes.FindFirst<UIPopCommonTopMessage>()!.Object.GetInChildren<Label>()!.Text);
            screen.World.Host.SavePicture(Path.Combine(AppContext.BaseDirectory, "reading", "top_message.png"));
            screen.Run(3);
            Assert.Null(Scenes.FindFirst<UIPopCommonTopMessage>());
        }
        Assert.Empty(screen.World.Faults);
    }

    [Theory]
    [InlineData("")]
    [InlineData("Type Achievement|")]
    public void ANoticeComesWhileTheOneBeforeLeaves(string type)
    {
        screen.Director.SDM.SetFirstNameCustom("MC", "Ines");
        screen.Read($"*AddPopup ({type}Content First)", "Narrator: One.", "*RemovePopup", $"*AddPopup ({type}Content For ${{FirstName}})", "Narrator: Two.");
        screen.Run(1);
        screen.Tap();
        screen.Run(2);
        Assert.Equal("Two.", screen.Text);
        Assert.Contains(screen.Labels, static label => label.Text == "For Ines");
    }

    [Fact]
    public void TwoNoticesStandBelowEachOther()
    {
        screen.Read("*AddPopup (Content The lamp is lit)", "*AddPopup (Type Achievement|Title A friend|Content For life)", "Narrator: One.");
        screen.Run(1);
        var panels = UIStoryScene.UIDialogue!.Parent!.GetAllInChildren<UIPopup>().ConvertAll(static notice => notice.Object.Find("Panel")!.Box);
        Assert.Equal(2, panels.Count);
        Assert.False(panels[0].AreaIn(panels[1]).Overlaps(panels[1].Area));
        UITipCache.Instance.AddTipsDict("Your place is saved", asItIs: true);
        screen.Run(0.5f);
        var tip = Scenes.FindFirst<UIPopCommonTip>()!.Object.Box;
        Assert.DoesNotContain(panels, panel => panel.AreaIn(tip).Overlaps(tip.Area));
    }

    [Fact]
    public void RewardsDontWaitForANoticeThatTheReaderHasLeft()
    {
        UIPopCache.Instance.AddPopsDict(PopViewType.RewardTip, static () => WindowManager.Instance!.OpenPanel(nameof(UIPopCommonRewardCoinTip)));
        screen.Read("*AddPopup (Content News)", "Narrator: One.");
        screen.Run(1);
        UIStoryScene.UIDialogue!.Parent!.Destroy();
        screen.Run(0.1f);
        UIPopCommonReward.PopReward([new ItemGroup(Item.Coin, 3)], null, null);
        Assert.NotNull(Scenes.FindFirst<UIPopCommonReward>());
    }

    [Fact]
    public void AChapterIsRewardedOnce()
    {
        var before = screen.Diamonds;
        var rewarded = before;
        for (var reading = 1; reading <= 2; reading++)
        {
            screen.Read("Narrator: One.");
            screen.Run(1);
            screen.Tap();
            screen.Run(1);
            if (reading == 1)
                rewarded = screen.Diamonds;
            Assert.True(rewarded > before);
            Assert.Equal((rewarded, reading == 1), (screen.Diamonds, screen.Shown<UIItemGainViewModern>()!.Object.FindDeep("Reward")!.ActiveSelf));
            StoryDisplayManager.Instance.UIManager.ClearInteractables();
            screen.Director.SDM.RestartChapter(screen.Director.StoryCode, 1, isSave: false);
        }
    }

    [Fact]
    public void APrizeWithoutDiamondsLeavesNoBalanceBehind()
    {
        DataEntityManager.Instance.GetKVIntArray("StoryPrize_ItemList")![0] = (int)Item.Ticket;
        TakePrize(QuestionsAtAChoice(chapter: 2, price: "")!.Object);
        Assert.False(Scenes.FindFirst<UIStoryTopBar>()!.ShowsDiamonds);
    }

    [Fact]
    public void WonDiamondsFindTheirBalance()
    {
        screen.Read("Narrator: One.");
        var (bar, gift) = (Scenes.FindFirst<UIStoryTopBar>()!, new List<ItemGroup> { new(Item.Diamond, 3) });
        PlayerDataManager.Instance.AddItems(gift, false, "gift", (_, _, _) => UIPopCommonReward.PopReward(gift, null, null), static () => { }, ItemSource.res_question, -1);
        screen.Run(1.5f);
        Scenes.FindFirst<UIPopCommonReward>()!.Close();
        screen.Run(0.3f);
        // A choice without prices opens meanwhile.
        TamberEventManager.Raise(new HideDiamondStatusEvent());
        Assert.Equal((true, "20"), (bar.ShowsDiamonds, Count()));
        screen.Run(0.7f);
        Assert.Equal((true, "23"), (bar.ShowsDiamonds, Count()));
        screen.Run(3);
        Assert.False(bar.ShowsDiamonds);

        string Count() => bar.Object.FindDeep("Count")!.Get<Label>()!.Text;
    }

    private UIReadingRewardBtn ReadingPassAtAChoice()
    {
        var player = PlayerDataManager.Instance;
        player.InitReadingLicenseModel(new ReadingLicenseModel { Id = OfferTests.SeasonOfToday, EndTime = TimeUtil.MilliTimestamp + 86_400_000, BonusPlan = 1 });
        player.RefreshNewReadingRewardActive();
        screen.Read("*StartChoice", "Anna: Where?", "#Choice_way", "A. Left", "A", "Narrator: A", "*EndChoice");
        screen.Run(2);
        return Scenes.FindFirst<UIReadingRewardBtn>()!;
    }

    private void TakePrize(SceneObject questions)
    {
        PlayerDataManager.Instance.LastStory = screen.Director.StoryCode;
        PlayerDataManager.Instance.SetQuestionnaireBonuses("StoryPrizeQuestionnaire_S001", QuestionnaireBonusesState.Submitted);
        screen.Tap(questions);
        screen.Run(0.5f);
        screen.Tap(Scenes.FindFirst<UIPopCommonQuestionnaire>()!.Object.FindDeep("Collect")!);
        Assert.True(screen.World.Host.RunUntil(static () => Scenes.FindFirst<UIPopCommonReward>() is not null));
        Assert.False(questions.FindDeep("New")!.ActiveSelf);
        Scenes.FindFirst<UIPopCommonReward>()!.Close();
        screen.Run(4);
    }

    private UIQuestionnaireBtn? QuestionsAtAChoice(int chapter, string price = " (Cost Diamond 5)")
    {
        screen.Director.ChapterIndex = chapter;
        screen.Read("*StartChoice", "Anna: Where?", "#Choice_way", "A. Up", "B. Down" + price, "A", "Narrator: A", "B", "Narrator: B", "*EndChoice");
        screen.Run(2);
        return screen.Shown<UIQuestionnaireBtn>();
    }

    /// <summary>Some stories are read with them in place of the menu of today's.</summary>
    [Fact]
    public void ClassicMenusComeWithATapAndGoByThemselves()
    {
        screen.Director.StoryConfig = new StoryConfig { _ClassicMenus = true };
        screen.Read("Narrator: One.", "Narrator: Two.", "Narrator: Three.");
        screen.Run(2);
        Assert.Null(screen.Shown<UIStoryHUDMenuModern>());
        foreach (var menu in new SceneObject[] { screen.Shown<UIStoryTopMenu>()!.Object, screen.Shown<UIStorySideMenu>()!.Object })
        {
            var row = menu.FindDeep("Buttons")!;
            Assert.False(row.ActiveInHierarchy);
            screen.Tap(menu.FindDeep("Trigger")!);
            screen.Run(1.5f);
            Assert.True(row.ActiveInHierarchy);
            screen.World.Host.SavePicture(Path.Combine(AppContext.BaseDirectory, "questions", menu.Name + ".png"));
            screen.Run(0.6f);
            Assert.False(row.ActiveInHierarchy);
        }

        screen.Tap(screen.Shown<UIStoryTopMenu>()!.Object.FindDeep("Trigger")!);
        screen.Run(0.1f);
        screen.Tap(screen.Button("AutoPlay")!);
        Assert.True(screen.World.Host.RunUntil(() => screen.Text == "Three."), screen.Text);
        screen.Tap(screen.Shown<UIStorySideMenu>()!.Object.FindDeep("Trigger")!);
        screen.Run(0.1f);
        screen.Tap(screen.Button("Settings")!);
        screen.Run(1);
        screen.World.Host.SavePicture(Path.Combine(AppContext.BaseDirectory, "questions", "settings.png"));
        Assert.True(Scenes.FindFirst<UISubviewSettings>()?.Object.ActiveInHierarchy);
        Assert.Empty(screen.World.Faults);
    }
}
