using System.Numerics;
using Fablet.Engine;
using Quorvel;
using Quorvel.Scene;
using Quorvel.UI;
using Quorvel.UserData;
using Server.Models.Data;

namespace Fablet.GameTests;

/// <summary>Telephones, letters and screens within the story, with the project's own views.</summary>
public sealed class DeviceTests : IDisposable
{
    private readonly ReadingScreen screen = new();

    private static IEnumerable<string> Messages => UIChiefDirector.Instance!.StoryMiddleUISafeRoot.GetAllInChildren<Label>()
        .Where(static label => label.Object.Name == "Text" && label.Object.GetInParents<UIChoiceBtnModern>() is null).Select(static label => label.Text);

    public void Dispose() => screen.Dispose();

    /// <summary>Its halves are much wider than high there.</summary>
    [Fact]
    public void AVideoCallFillsAWideWindow()
    {
        Screen.Resize(1440, 1920);
        screen.Read("*Scene (Time 0) harbour_dusk", "*AddVideoCall In", "#VideoCallTop keeper_kitchen Theo Right", "Theo: Good evening.", "*RemoveVideoCall");
        screen.Run(2);
        Tap("Answer");
        screen.Run(2);
        var backgrounds = VideoSceneManager.Instance!.Object.GetAllInChildren<Camera>().FindAll(static camera => camera.Bounds is not null);
        Assert.Equal(2, backgrounds.Count);
        Assert.All(backgrounds, static camera => Assert.InRange(camera.View.Width, 0, camera.Bounds!.Value.Width + 0.01f));
    }

    [Theory]
    [InlineData("In", true)]
    [InlineData("Out", false)]
    public void OnlyWhoIsCalledCanAnswer(string direction, bool canAnswer)
    {
        screen.Read($"*AddVideoCall {direction}", "#VideoCallTop keeper_kitchen Theo Right", "Theo: Good evening.", "*RemoveVideoCall");
        screen.Run(1.5f);
        Assert.Equal(canAnswer, screen.Button("Answer") is not null);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void WhoeverTapsTwiceToAnswerACallHearsTheFirstWord(bool byKey)
    {
        screen.Read("*AddPhoneCall In Theo", "Theo: Yes?", "Theo: Hello?", "*RemovePhoneCall");
        screen.Run(2);
        var answer = screen.Button("Answer")!;
        Tap();
        screen.Run(0.4f);
        Tap();
        screen.Run(2);
        Assert.Equal("Yes?", screen.Text);
        screen.Tap();
        screen.Run(2);
        Assert.Equal("Hello?", screen.Text);

        void Tap()
        {
            if (byKey)
                screen.World.Host.Press(Key.Enter);
            else
                screen.TapAtOnce(answer);
        }
    }

    [Fact]
    public void AChatIsTappedThroughAndAnswered()
    {
        screen.Read("*AddChat (Theo)", "Theo: Are you there?", "Narrator: You are.", "*StartChoice", "MC: Am I?", "#Choice_chat", "A. Yes", "B. No",
            "A", "MC: Yes.", "B", "MC: No.", "*EndChoice", "*RemoveChat", "Theo: Good.");
        screen.Run(2);
        Assert.Equal(["Are you there?"], Messages);
        screen.Tap();
        screen.Run(2);
        Assert.Equal("You are.", screen.Text);
        screen.Tap();
        screen.Run(2);
        Tap("Option2");
        screen.Run(2);
        Assert.Equal(["Are you there?", "No."], Messages);
        screen.Tap();
        screen.Run(3);
        Assert.Empty(Messages);
        Assert.Equal("Good.", screen.Text);
    }

    [Fact]
    public void WhatIsToldBesideAChatGoesWhenAPictureComes()
    {
        screen.Read("Theo: Wait.", "*AddChat (Theo)", "Narrator: Silence.", "*SendPicture Theo (File none) #Picture_sent", "*RemoveChat", "Narrator: Good.");
        screen.Run(2);
        screen.Tap();
        screen.Run(3);
        Assert.Equal("Silence.", screen.Text);
        screen.Tap();
        screen.Run(2);
        Assert.Equal("", screen.Text);
    }

    /// <summary>The night of the narrator's line before is still lifting.</summary>
    [Fact]
    public void AChatIsDarkBehindTheNarratorHoweverQuicklyTheReaderTaps()
    {
        screen.Read("*AddChat (Theo)", "Narrator: One.", "Theo: Hello.", "Narrator: Two.", "*RemoveChat");
        screen.Run(3);
        screen.Tap();
        Assert.True(screen.World.Host.RunUntil(static () => Messages.Any(), 1));
        screen.Tap();
        screen.Run(2);
        Assert.Equal("Two.", screen.Text);
        Assert.Equal(1, UIChiefDirector.Instance!.StoryMiddleUISafeRoot.FindDeep("Veil")!.Get<CanvasGroup>() is { Object.ActiveInHierarchy: true } veil ? veil.Alpha : 0);
    }

    [Fact]
    public void MessagesStayInSightWhenOneQuestionFollowsAnother()
    {
        screen.Read("*AddChat (Theo)", "Theo: Are you there?", "*StartChoice", "MC: Am I?", "#Choice_first", "A. Yes", "B. No", "C. Perhaps", "A", "*EndChoice",
            "*StartChoice", "MC: Really?", "#Choice_second", "A. Yes", "A", "*EndChoice", "*RemoveChat");
        screen.Run(2);
        var message = Shown().First(static part => part.Name == "Bubble").Box;
        var place = message.ToScreen(default);
        screen.Tap();
        screen.Run(2);
        Tap("Option1");
        screen.Run(3);
        Assert.DoesNotContain(Shown(), static part => part.Name == "Option2");
        Assert.Equal(place.Y, message.ToScreen(default).Y, 1f);
    }

    [Theory]
    [InlineData("(Theo)", "Theo: Are you there?", "Theo")]
    [InlineData("(Theo)", "Theo[The ferryman]: Are you there?", "The ferryman")]
    [InlineData("(Theo)", "MC[The keeper]: Are you there?", "The keeper")]
    [InlineData("(Theo)", "Theo[NAME_GRAN]: Are you there?", "Gran")]
    [InlineData("(Theo)", "*SendPicture Theo [NAME_GRAN] (File none) #Picture_gran", "Gran")]
    [InlineData("(Theo) (Type Unknown|Name Unknown number)", "Theo: Are you there?", "Unknown number")]
    public void EachMessageSaysWhoWroteIt(string chat, string message, string name)
    {
        screen.Read("*AddChat " + chat, message, "*RemoveChat");
        screen.Run(2);
        var written = UIChiefDirector.Instance!.StoryMiddleUISafeRoot.GetAllInChildren<Component>().Find(static part => part is UIPhoneChatMessage or UIPhoneChatImage)!;
        Assert.Equal(name, written.Object.GetAllInChildren<Label>().Find(static label => label.Name == "Name")?.Text);
    }

    [Fact]
    public void TheBalanceShowsAsLongAsThereIsAPictureToBuy()
    {
        screen.Read("*AddChat (Theo)", "*SendPicture Theo (File none|Cost Diamond 12) #Picture_later", "*StartChoice", "MC: Look?", "#Choice_look", "A. Later", "A", "*EndChoice",
            "*RemoveChat", "Theo: Good.");
        var balance = UIChiefDirector.Instance!.Object.GetInChildren<UIStoryTopBar>()!.Object.Find("Diamonds")!;
        screen.Run(2);
        Assert.True(balance.ActiveInHierarchy);
        screen.Tap();
        screen.Run(2);
        Assert.True(balance.ActiveInHierarchy);
        Tap("Option1");
        screen.Run(4);
        Assert.Equal(("Good.", false), (screen.Text, balance.ActiveInHierarchy));
    }

    /// <param name="leaves">The reader leaves before the answer comes.</param>
    /// <param name="hadEnded">The game ended after the server had taken the price, and the rest is too little to pay again.</param>
    [Theory]
    [InlineData(true, false)]
    [InlineData(false, false)]
    [InlineData(false, true)]
    public void APaidPictureStaysPaid(bool leaves, bool hadEnded)
    {
        string[] lines = ["*AddChat (Theo)", "*SendPicture Theo (File none|Cost Diamond 12) #Picture_once", "*RemoveChat", "Theo: Good."];
        screen.Read(lines);
        screen.Run(2);
        if (hadEnded)
            screen.PayUnseen(12, "Picture_once", "0");
        Tap("CostButton");
        if (leaves)
            StoryDisplayManager.Instance.MakeInstantContextTransitionToDefault();
        screen.Run(2);
        Assert.Equal(8, screen.Diamonds);
        Assert.True(screen.Director.SDM.IsOptionsChosenBefore("Picture_once", "A"));
        screen.Read(lines);
        screen.Run(2);
        Assert.DoesNotContain(Shown(), static part => part.Name == "CostButton");
    }

    /// <summary>The second tap falls where the picture's price has just come.</summary>
    [Fact]
    public void ADoubleTapThatBringsAPictureDoesNotPayIt()
    {
        screen.Read("*AddChat (Theo)", "Theo: Look.", "*SendPicture Theo (File none|Cost Diamond 12) #Picture_quick", "*RemoveChat");
        screen.Run(2);
        screen.Tap();
        SceneObject? price = null;
        for (var wait = 0; wait < 40 && price is null; wait++)
        {
            screen.Run(0.05f);
            price = Shown().FirstOrDefault(static part => part.Name == "CostButton");
        }
        screen.Run(0.4f);
        screen.TapAtOnce(price!);
        screen.Run(2);
        Assert.Equal(20, screen.Diamonds);
        Assert.Contains(Shown(), static part => part.Name == "CostButton");
    }

    /// <summary>The second tap falls on a price that is just leaving with its telephone.</summary>
    [Fact]
    public void ADoubleTapThatEndsAChatAsksAboutNoPicture()
    {
        screen.Read(["*AddChat (Theo)", .. Enumerable.Repeat("Theo: Look.", 9),
            "*SendPicture Theo (File none|Cost Diamond 12) #Picture_last", "*RemoveChat", "Theo: Good."]);
        var place = new Vector2(408, 398);
        for (var taps = 0; taps < 9; taps++)
        {
            screen.Run(2);
            screen.World.Host.Tap(place);
        }
        screen.Run(0.7f);
        var price = Shown().First(static part => part.Name == "CostButton").Box;
        Assert.True(price.Area.Contains(price.FromScreen(place)));
        screen.World.Host.Tap(place);
        screen.Run(0.05f);
        screen.World.Host.Tap(place);
        screen.Run(2);
        Assert.Equal(("Good.", null), (screen.Text, screen.Button("DoubleOk")));
    }

    /// <summary>Messages bring it to where the reader taps for the next one, in the middle of the screen.</summary>
    /// <param name="pause">Before each tap.</param>
    /// <param name="answer">To the question whether he means the picture; empty when he taps on.</param>
    [Theory]
    [InlineData(0.8f, "Cancel", 0, 20)]
    [InlineData(2, "Cancel", 2, 20)]
    [InlineData(2, "DoubleOk", 1, 8)]
    [InlineData(2, "", 0, 20)]
    public void APictureBelowTheTappingFingerIsOnlyPaidWhenTheReaderSaysSo(float pause, string answer, int questions, int diamonds)
    {
        var elsewhere = new Vector2(540, 60);
        screen.Read(["*AddChat (Theo)", .. Enumerable.Repeat("Theo: Look.", 8),
            .. Enumerable.Range(1, 3).SelectMany(static picture => (string[])[$"*SendPicture Theo (File none|Cost Diamond 12) #Picture_{picture}", "Theo: No?", "Theo: No?", "Theo: No?"]),
            "*RemoveChat", "Theo: Good."]);
        for (var taps = 0; taps < 11; taps++)
            TapOn(elsewhere);
        screen.Run(2);
        var price = Shown().First(static part => part.Name == "CostButton").Box;
        // The next ones will come there, too.
        var place = price.ToScreen(price.Area.Center);
        TapOn(elsewhere);
        var asked = 0;
        for (var taps = 0; taps < 8 && screen.Diamonds == 20; taps++)
        {
            TapOn(place);
            if (screen.Button(answer) is not { } button)
                continue;
            asked++;
            screen.Tap(button);
            screen.Run(0.2f);
        }
        screen.Run(2);
        Assert.Equal((questions, diamonds, answer == "Cancel" ? "Good." : ""), (asked, screen.Diamonds, screen.Text));

        void TapOn(Vector2 place)
        {
            screen.Run(pause);
            screen.World.Host.Tap(place);
        }
    }

    [Fact]
    public void ANoticeLeavesTheNameOfACallerFree()
    {
        Screen.Resize(1192, 1920);
        screen.Read("*AddChat (Theo)", "Theo: Are you there?", "*RemoveChat");
        screen.Run(2);
        UITipCache.Instance.AddTipsDict("TIP_IAP_PURCHASE_USER_CANCELED");
        screen.Run(0.5f);
        var notice = Scenes.FindFirst<UIPopCommonTip>()!.Object.Box;
        Assert.DoesNotContain(Shown(), part => part.Name == "Name" && part.Box.AreaIn(notice).Overlaps(notice.Area));
    }

    /// <summary>The next start learns of the payment from the server.</summary>
    [Fact]
    public void APictureThatWasPaidWhenTheGameEndedIsOpen()
    {
        PlayerDataManager.Instance.SpendDecentHatInStory(12, screen.Director.StoryCode, screen.Director.ChapterIndex, "Picture_before", "0", isVIP: false, null, null);
        screen.Run(2);
        Assert.Equal(8, screen.Diamonds);
        screen.Read("*AddChat (Theo)", "*SendPicture Theo (File none|Cost Diamond 12) #Picture_before", "*RemoveChat", "Theo: Good.");
        screen.Run(2);
        Assert.DoesNotContain(Shown(), static part => part.Name == "CostButton");
    }

    [Theory]
    [InlineData(ELanguageCode.En, "9.2k", "1,200")]
    [InlineData(ELanguageCode.Fr, "9,2k", "1\u202F200")]
    public void LikesAreCountedInTheReadersLanguage(ELanguageCode language, params string[] counts)
    {
        UserDataManager.Instance.ChangeLanguageCode((int)language, isRefresh: false);
        screen.Read("*AddSocialPlatform feed", "*AddTweet Theo (Like 9.2k|Comment 1200|Tag post): Rain!", "*RemoveSocialPlatform");
        screen.Run(2);
        Assert.Equal(counts, counts.Intersect(UIChiefDirector.Instance!.Object.GetAllInChildren<Label>().Select(static label => label.Text)));
    }

    [Theory]
    [InlineData("*AddPhoneCall In Theo (Type Unknown)", "*RemovePhoneCall")]
    [InlineData("*AddChat (Theo) (Type Unknown)", "*RemoveChat")]
    [InlineData("*AddVideoCall In (Type Unknown)", "*RemoveVideoCall")]
    public void WhoIsUnknownHasNoOtherName(string beginning, string end)
    {
        UserDataManager.Instance.ChangeLanguageCode((int)ELanguageCode.Fr, isRefresh: false);
        screen.Read(beginning, beginning.Contains("Video") ? "#VideoCallTop keeper_kitchen Theo" : "// Nobody knows him.", "Theo: Good evening.", end);
        screen.Run(2);
        var words = UIChiefDirector.Instance!.Object.GetAllInChildren<Label>().Where(static label => label.ActiveAndEnabled).Select(static label => label.Text).ToList();
        Assert.Contains("Inconnu", words);
        Assert.Empty(words.Intersect(["Theo", "Mira"]));
    }

    [Fact]
    public void ACallWaitsUntilItIsAnswered()
    {
        screen.Read("*AddPhoneCall In Theo", "Theo: It’s me.", "*RemovePhoneCall", "Theo: Good.");
        screen.Run(3);
        screen.Tap();
        screen.Run(2);
        Assert.Equal("", screen.Text);
        Tap("Answer");
        screen.Run(3);
        Assert.Equal("It’s me.", screen.Text);
        screen.Tap();
        screen.Run(3);
        Assert.Equal("Good.", screen.Text);
    }

    [Fact]
    public void ACallsOwnButtonTakesTheStoryOn()
    {
        screen.Read("*AddPhoneCall On Theo", "Theo: It’s me.", "Theo: Are you there?", "*RemovePhoneCall");
        screen.Run(3);
        StoryUIManager.StoryMiddleUISafeRoot!.GetInChildren<UIPhoneCall>()!.OnClick();
        screen.Run(3);
        Assert.Equal("Are you there?", screen.Text);
    }

    [Fact]
    public void WhoAskedDuringACallIsGoneWhenItHasEnded()
    {
        screen.Read("*AddPhoneCall On Theo", "*StartChoice", "Anna: Where?", "#Choice_way", "A. Here", "A", "*EndChoice", "*RemovePhoneCall", "Theo: Good.");
        screen.Run(4);
        screen.Tap(screen.Option("A").Object);
        Assert.True(screen.World.Host.RunUntil(() => screen.Text == "Good."), string.Join('\n', screen.World.Faults));
        Assert.Equal("Theo", Assert.Single(StoryScene.CharacterParentNormal!.GetAllInChildren<CharacterBase>()).CharName);
    }

    [Fact]
    public void ABroadcastShowsItsPeopleAndLeavesNothing()
    {
        screen.Read("*Scene (Time 0) harbour_dusk", "*AddTV (Scene lantern_room|Char Anna Left)", "Anna: As planned.", "*RemoveTV",
            "*ModelZoom Close", "Theo: Close.", "*ModelZoom Close", "Theo: Still close.", "*ChangeBody Theo Anna",
            "*AddTV (Scene lantern_room|Char Theo Left)", "Theo: News.", "*RemoveTV",
            "*ModelZoom Half", "Marit: Half.", "*StartShowAppearance Anna (Outfit raincoat)", "*EndShowAppearance", "Marit: Half again.");
        var planned = Look("As planned.");
        Look("Close.");
        Look("Still close.");
        Assert.Equal(planned, Look("News."));
        var half = Look("Half.");
        screen.Run(3);
        Assert.Equal(GlobalSettings.Current.characterDisplayOffsetY, Scenes.FindFirst<CharacterBase>()!.Object.LocalPosition.Y);
        screen.Tap();
        Assert.Equal(half, Look("Half again."));

        string Look(string text)
        {
            Assert.True(screen.World.Host.RunUntil(() => screen.Text == text), $"{screen.Text} {string.Join('\n', screen.World.Faults)}");
            screen.Run(2);
            var seen = string.Join(' ', Scenes.FindAll<CharacterBase>().Select(static character => character.CharName));
            var size = StoryScene.CharacterCamera!.Size;
            screen.Tap();
            return $"{seen} {size:0.##}";
        }
    }

    [Theory]
    [InlineData("Letter")]
    [InlineData("Article")]
    public void APageIsReadAndPutAway(string page)
    {
        screen.Read($"*Add{page}", "Title:", "14 October", "Content:", "Will my brother be all right? We’ve been living above the garage for ten days.", "The harbour office needed somebody.", "2:", "Signature:", "Yes.", $"*Remove{page}", "Theo: Good.");
        screen.Run(1);
        screen.Tap();
        screen.Run(3);
        Assert.Contains(screen.Labels, static label => label.Text == "Yes.");
        Assert.Contains(screen.Labels, static label => label.Text.Trim() == "2:");
        screen.Tap();
        screen.Run(3);
        Assert.Equal("Good.", screen.Text);
    }

    /// <summary>The paper grows only over what goes on below.</summary>
    [Fact]
    public void TheLastLineOfALetterIsClear()
    {
        screen.Read(["*AddLetter", "Title:", "Dear Anna,", "Content:", .. Enumerable.Repeat("It wasn’t your fault.", 20), "Signature:", "Anna", "*RemoveLetter"]);
        screen.Run(4);
        var letter = screen.Shown<UILetterScroll>()!.Object;
        letter.GetInChildren<ScrollView>()!.VerticalPosition = 0;
        screen.Run(0.1f);
        var (last, fade) = (screen.Labels.First(static label => label.Text == "Anna").Box, letter.FindDeep("Fade")!.Box);
        Assert.True(last.ToScreen(last.Area.Min).Y >= fade.ToScreen(fade.Area.Max).Y);
    }

    [Fact]
    public void ASearchTypesItselfAndWaitsForItsButton()
    {
        screen.Read("*PlaySearchView (Content who is Theo)", "Theo: Good.");
        screen.Run(4);
        screen.Tap(UIStoryScene.UIInteractable!.FindDeep("Search")!);
        screen.Run(3);
        Assert.Equal("Good.", screen.Text);
    }

    private static IEnumerable<SceneObject> Shown() =>
        UIChiefDirector.Instance!.StoryMiddleUISafeRoot.GetAllInChildren<UIRect>().Select(static box => box.Object);

    private void Tap(string name) => screen.Tap(Shown().First(part => part.Name == name));
}
