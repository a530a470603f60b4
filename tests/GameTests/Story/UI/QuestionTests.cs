using System.Text.RegularExpressions;
using Fablet.Engine;
using Quorvel;
using Quorvel.Config;
using Quorvel.UI;
using Quorvel.UserData;

namespace Fablet.GameTests;

/// <summary>What a story asks its reader about: names, genders, and choices that don't wait for ever.</summary>
public sealed class QuestionTests : IDisposable
{
    private readonly ReadingScreen screen = new();

    public void Dispose() => screen.Dispose();

    [Theory]
    [InlineData("Élodie", "Élodie")]
    [InlineData("<b>王</b> 🦊", "<b>王</b> 🦊")]
    [InlineData("", "Annie")]
    [InlineData("   ", "Annie")]
    [InlineData("Mary Ann ", "Mary Ann")]
    public void ANameIsUsedAsItWasTyped(string typed, string name)
    {
        screen.Read("*NameInput (Anna) Annie", "Narrator: Good evening, ${FirstName_Anna}.");
        var view = Wait<UINameInput>();
        Type(view, typed);
        Save("name");
        Enter(view);
        Assert.True(screen.World.Host.RunUntil(() => screen.Text == $"Good evening, {name}."), screen.Text);
    }

    /// <summary>Who only turns pages takes no name unseen.</summary>
    /// <param name="keys">Five a second; a dot is a second's rest, a star a tap beside the page.</param>
    [Theory]
    [InlineData("Mary Ann\n", "Mary Ann")]
    [InlineData("\n\n\n\n\n", "Anna")]
    [InlineData("\n\n Mary\n", "Mary")]
    [InlineData(".\n", "Anna")]
    [InlineData(".\n.\n", "Annie")]
    [InlineData("*Ma*ry\n", "Mary")]
    public void WhoTypesAtOnceNamesThePerson(string keys, string name)
    {
        screen.Read("*NameInput (Anna) Annie", "Narrator: Done.");
        Wait<UINameInput>();
        foreach (var key in keys)
        {
            if (key == '\n')
                screen.World.Host.Press(Key.Enter);
            else if (key == '*')
                screen.Tap();
            else if (key != '.')
                screen.World.Host.Type(key.ToString());
            screen.Run(key == '.' ? 1 : 0.2f);
        }
        Assert.Equal(name, screen.Director.SDM.GetCustomName("Anna"));
    }

    /// <summary>First name, last name, "No" to the question, and all over again.</summary>
    [Fact]
    public void AFullNameIsAskedForUntilItIsRight()
    {
        screen.Read("*StartNameInput Anna", "#FirstName Annie", "#LastName Holt", "*StartConfirm", "#Choice_name", "Narrator: ${CustomName_Anna}?", "A. Yes", "B. No, let me begin once more", "*EndConfirm",
            "*EndNameInput", "Narrator: Done.");
        foreach (var (first, isRight) in new[] { ("Bo", false), ("Mo", true) })
        {
            Type(Wait<UINameInputGroup>(), first);
            Enter(Wait<UINameInputGroup>());
            Assert.True(screen.World.Host.RunUntil(() => screen.Shown<UINameInputGroup>() is { } next && Field(next).Text == ""));
            Enter(screen.Shown<UINameInputGroup>()!);
            var question = Wait<UINameInputConfirmModern>();
            screen.Run(0.8f);
            var answer = question.Object.FindDeep(isRight ? "Yes" : "No")!;
            screen.Tap(answer);
            Assert.True(question.Alive(), "It takes no answer before both are there.");
            screen.Run(0.2f);
            Save("confirm");
            screen.Tap(answer);
            screen.Tap(question.Object.FindDeep(isRight ? "No" : "Yes")!);
        }
        Assert.True(screen.World.Host.RunUntil(() => screen.Text == "Done."), screen.Text);
        Assert.Equal(("Mo", "Holt"), (screen.Director.SDM.GetFirstName("Anna"), screen.Director.SDM.GetLastName("Anna")));
    }

    [Theory]
    [InlineData("Yes", "F")]
    [InlineData("No", "M")]
    public void TheFirstAnswerIsAWoman(string button, string gender)
    {
        screen.Read("*StartGenderChoice Leo", "#Choice_gender", "Narrator: Whose steps are they?", "A. A woman’s", "B. A man’s", "*EndGenderChoice", "Narrator: Done.");
        var view = Wait<UIGenderChoiceModern>();
        screen.Run(1);
        screen.Tap(view.Object.FindDeep(button)!);
        Assert.True(screen.World.Host.RunUntil(() => screen.Text == "Done."), screen.Text);
        Assert.Equal(gender, screen.Director.SDM.GenderChoices["Leo"].Gender);
    }

    [Fact]
    public void OneAnswerIsEnoughForAQuestion()
    {
        screen.Read("*StartGenderChoice Leo", "#Choice_gender", "Narrator: Whose steps are they?", "A. A woman’s", "*EndGenderChoice", "Narrator: Done.");
        var view = Wait<UIGenderChoiceModern>();
        screen.Run(1);
        screen.Tap(view.Object.FindDeep("Yes")!);
        Assert.True(screen.World.Host.RunUntil(() => screen.Text == "Done."), screen.Text);
        Assert.Empty(screen.World.Faults);
    }

    /// <summary>No empty box, nor the words of another story.</summary>
    [Theory]
    [InlineData("Yes", "Question", "*StartGenderChoice Leo", "#Choice_gender", "A. She comes in.", "B. He comes in.", "*EndGenderChoice")]
    [InlineData(null, "Title", "*StartShowAppearance Anna (Outfit raincoat)", "*EndShowAppearance")]
    [InlineData(null, "Words", "*StartComponentDisplay", "#DisplayModule (File dictionary)", "#OperationModule (Type BottomBanner)", "*EndComponentDisplay")]
    public void WhatNeedsNoWordsHasNoPlaceForThem(string? answer, string label, params string[] lines)
    {
        screen.Read([.. lines, "Narrator: Done."]);
        screen.Run(3);
        Assert.DoesNotContain(screen.Labels, shown => shown.Name == label);
        if (answer is null)
            screen.Tap();
        else
            screen.Tap(screen.Button(answer)!);
        Assert.True(screen.World.Host.RunUntil(() => screen.Text == "Done."), screen.Text);
    }

    /// <summary>A reader who taps for the next line doesn't look at what has come. After a pause one tap is enough.</summary>
    [Theory]
    [InlineData(0.4f, "Option1", "*StartChoice", "Anna: Where?", "#Choice_way", "A. Up (Cost Diamond 12)", "B. Down", "A", "B", "*EndChoice")]
    [InlineData(1, "Option1", "*StartChoice", "Anna: Where?", "#Choice_way", "A. Up (Cost Diamond 12)", "B. Down", "A", "B", "*EndChoice")]
    [InlineData(0.7f, "Option1", "*AddChat (Anna)", "*StartChoice", "Anna: Where?", "#Choice_way", "A. Up (Cost Diamond 12)", "B. Down", "A", "B", "*EndChoice", "*RemoveChat")]
    [InlineData(0.7f, "Option1", "*StartChoice (Time 2|Default B)", "Anna: Where?", "#Choice_way", "A. Up", "B. Down", "A", "B", "*EndChoice")]
    [InlineData(0.7f, "Yes", "*StartGenderChoice Leo", "#Choice_gender", "Narrator: Whose steps are they?", "A. A woman’s", "B. A man’s", "*EndGenderChoice")]
    [InlineData(0.7f, "Confirm", "*NameInput (Anna) Annie")]
    [InlineData(0.7f, "Reduced", "*StartLookChoice Anna", "*StartOutfitChoice", "#Choice_coat", "A. For rain. (File raincoat|Cost Diamond 12|Title The raincoat)", "*EndOutfitChoice", "*EndLookChoice")]
    [InlineData(0.7f, "Confirm", "*StartLookChoice Anna", "*StartWholeBodyChoice", "#Choice_all", "A. Dry (Outfit raincoat)", "B. Warm (Outfit home)", "*EndWholeBodyChoice", "*EndLookChoice")]
    public void WhoeverTapsOnAnswersNothing(float rhythm, string answer, params string[] question)
    {
        screen.Read(question);
        screen.Run(3);
        var button = screen.Button(answer)!.Box;
        var place = button.ToScreen(button.Area.Center);
        screen.Read([.. Enumerable.Repeat("Narrator: Well?", 3), .. question, "Narrator: Done."]);
        for (var passed = 0f; passed < 8; passed += rhythm)
            Tap();
        Assert.Equal(20, screen.Diamonds);
        Assert.NotNull(screen.Button(answer));
        screen.Run(1.2f - rhythm);
        Tap();
        Assert.True(screen.World.Host.RunUntil(() => screen.Text == "Done."), string.Join('\n', screen.World.Faults));

        void Tap()
        {
            screen.World.Host.Tap(place);
            screen.Run(rhythm - 2 / 60f);
        }
    }

    /// <summary>One outcome: the reader's, or the clock's when it has run out.</summary>
    [Theory]
    [InlineData(false, "B")]
    [InlineData(true, "A")]
    public void AClockTakesTheDefaultUnlessTheReaderIsQuicker(bool taps, string answer)
    {
        _ = Quorvel.History.HistoryManager.Instance;
        screen.Read("*StartChoice (Time 3.5|Default B)", "Anna: Where?", "#Choice_way", "A. Left", "B. Right", "A", "Narrator: A", "B", "Narrator: B", "*EndChoice");
        var clock = Wait<UITimingChoiceModern>();
        screen.Run(1.1f);
        Assert.Equal("2", clock.Object.GetInChildren<Label>()!.Text);
        Save("clock");
        screen.Run(2.3f);
        if (taps)
            screen.Tap(screen.Option("A").Object);
        screen.Run(3);
        Assert.Equal([answer], screen.Director.SDM.GetOptionList("Choice_way")!);
        Assert.Equal(answer, screen.Text);
        Assert.Equal(taps ? "Left" : "Right", PlayerDataManager.Instance.FindNearChoiceOptionRecursively("S001", 1, "Choice_way")?.RawText);
    }

    /// <summary>The clock stands still for a minimised window.</summary>
    [Theory]
    [InlineData("minimised", 0, "B")]
    [InlineData("tap", -2, "A")]
    [InlineData("tap", -1, "A")]
    [InlineData("tap", 0, "B")]
    [InlineData("tap", 1, "B")]
    public void AClockThatRunsOutHasOneOutcome(string meanwhile, int frames, string answer)
    {
        screen.Read("*StartChoice (Time 2|Default B)", "Anna: Where?", "#Choice_way", "A. Left", "B. Right", "A", "Narrator: A", "B", "Narrator: B", "*EndChoice");
        Wait<UITimingChoiceModern>();
        var option = screen.Option("A").Object;
        var place = option.Box.ToScreen(option.Box.Area.Center);
        if (meanwhile == "minimised")
        {
            screen.Run(1);
            GameLoop.SetPaused(true);
            screen.Run(5);
            Assert.Null(screen.Director.SDM.GetOptionList("Choice_way"));
            GameLoop.SetPaused(false);
        }
        else
        {
            // Press and release come within one frame, like the last moment of the clock.
            screen.Run(2 + frames / 60f);
            Input.Add(new InputEvent(InputKind.PointerDown, place));
            Input.Add(new InputEvent(InputKind.PointerUp, place));
        }
        screen.Run(4);
        Assert.Equal([answer], screen.Director.SDM.GetOptionList("Choice_way")!);
        Assert.Equal(answer, screen.Text);
        Assert.Empty(screen.World.Faults);
    }

    /// <summary>Arrows, their keys and swipes pass the hidden ones; what was paid for is worn, and costs nothing again.</summary>
    /// <param name="hadEnded">The game ended after the server had taken the price, and the rest is too little to pay again.</param>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void ALookIsWornWhenItIsPaid(bool hadEnded)
    {
        // A small window needs no longer swipe.
        Screen.Resize(540, 960);
        string[] look = ["*StartLookChoice Anna", "*StartOutfitChoice", "#Choice_coat", "A. Warm. (File home|Title The sweater)", "B. Not for you. (File raincoat|Title Hidden|HideWhen Trust == 0)",
            "C. For all that comes from above. (File raincoat|Cost Diamond 12|Title The raincoat)", "*EndOutfitChoice", "*EndLookChoice", "Anna: Done."];
        screen.Read(look);
        var view = Wait<UILookChoiceModern>();
        var confirm = view.Object.GetInChildren<UIConfirmBtn>()!;
        screen.Run(1.5f);
        foreach (var (step, price) in new (Action, int)[]
        {
            (() => screen.World.Host.Drag(new(350, 500), new(200, 500)), 12),
            (() => screen.Tap(view.Object.FindDeep("Right")!), 0),
            (() => screen.Tap(view.Object.FindDeep("Left")!), 12),
            (() => screen.World.Host.Press(Key.Left), 0),
            (() => screen.World.Host.Press(Key.Right), 12),
        })
        {
            step();
            screen.Run(0.2f);
            Save("look passing");
            screen.Run(1.2f);
            Assert.Equal(price, confirm._cost);
        }
        Save("look");
        if (hadEnded)
            screen.PayUnseen(12, "Choice_coat", "C");
        screen.Tap(confirm.Object);
        AssertWorn();

        // Who comes back finds her dressed, and pays nothing.
        screen.Read(look);
        AssertWorn();

        void AssertWorn()
        {
            Assert.True(screen.World.Host.RunUntil(() => screen.Text == "Done."), string.Join('\n', screen.World.Faults));
            Assert.Equal((8, "C", "raincoat"), (screen.Diamonds, screen.Director.SDM.GetOption("Choice_coat"), screen.Director.SDM.TryGetCurClosetData("Anna", out var closet) ? closet.CurOutfit : null));
        }
    }

    /// <summary>Those to the sides turn the looks: whoever presses Enter after them hasn't gone to the price.</summary>
    [Fact]
    public void ArrowKeysLeadToThePriceOfALook()
    {
        screen.Read("*StartLookChoice Anna", "*StartOutfitChoice", "#Choice_coat", "A. (File home)", "B. (File raincoat|Cost Diamond 13)", "C. (File raincoat|Cost Diamond 11)", "*EndOutfitChoice", "*EndLookChoice");
        Wait<UILookChoiceModern>();
        screen.Run(1.5f);
        foreach (var (key, left) in new[] { (Key.Right, 20), (Key.Enter, 20), (Key.Down, 20), (Key.Right, 20), (Key.Enter, 20), (Key.Down, 20), (Key.Enter, 9) })
        {
            screen.World.Host.Press(key);
            screen.Run(1.5f);
            Assert.Equal(left, screen.Diamonds);
        }
    }

    /// <summary>Whoever presses before the next look has come still gets the one behind it, and takes none on the way there. But nothing turns what has only just come up.</summary>
    [Theory]
    [InlineData("Outfit", "(File ", "home", "raincoat", "home")]
    [InlineData("WholeBody", "(Outfit ", "home", "raincoat", "home")]
    public void ATurnByKeyWaitsForTheLookOnItsWay(string part, string look, params string[] looks)
    {
        screen.Read(["*StartLookChoice Anna", $"*Start{part}Choice", "#Choice_coat", .. looks.Select((name, index) => $"{(char)('A' + index)}. {look}{name})"), $"*End{part}Choice", "*EndLookChoice", "Anna: Done."]);
        Assert.True(screen.World.Host.RunUntil(() => screen.Button("Right") is not null));
        screen.World.Host.Press(Key.Right);
        screen.Run(2);
        foreach (var key in (Key[])[Key.Right, Key.Right, Key.Right, Key.Left])
        {
            screen.World.Host.Press(key);
            Input.Add(new InputEvent(InputKind.KeyDown, Key: key, IsRepeat: true));
            screen.Run(0.2f);
        }
        screen.World.Host.Press(Key.Enter);
        screen.Run(3);
        screen.Tap(screen.Button(part == "Outfit" ? "Free" : "Confirm")!);
        Assert.True(screen.World.Host.RunUntil(() => screen.Text == "Done."), string.Join('\n', screen.World.Faults));
        Assert.Equal("C", screen.Director.SDM.GetOption("Choice_coat"));
    }

    [Fact]
    public void NoAdvertIsOfferedForALookThatIsTaken()
    {
        screen.Read("*StartLookChoice Anna", "*StartOutfitChoice", "#Choice_coat", "A. (File raincoat|Cost Diamond 5)", "*EndOutfitChoice", "*EndLookChoice");
        var view = Wait<UILookChoiceModern>();
        screen.Run(1.5f);
        var advert = screen.Button("Advert")!;
        screen.Tap(view.Object.GetInChildren<UIConfirmBtn>()!.Object);
        // The view has faded, but is still there.
        screen.Run(0.7f);
        screen.TapAtOnce(advert);
        screen.Run(0.3f);
        Assert.Equal((15, null), (screen.Diamonds, WindowManager.Instance!.Popup));
    }

    [Fact]
    public void TheBalanceStaysFromOnePricedLookToTheNext()
    {
        screen.Read("*StartLookChoice Anna", "*StartOutfitChoice", "#Choice_coat", "A. (File home|Cost Diamond 5|Title The sweater)",
            "B. (File raincoat|Cost Diamond 12|Title The raincoat)", "*EndOutfitChoice", "*EndLookChoice", "Anna: Done.");
        var view = Wait<UILookChoiceModern>();
        screen.Run(1.5f);
        var balance = UIChiefDirector.Instance!.Object.GetInChildren<UIStoryTopBar>()!.Object.Find("Diamonds")!.Get<CanvasGroup>()!;
        screen.TapAtOnce(view.Object.FindDeep("Right")!);
        Assert.False(screen.World.Host.RunUntil(() => balance.Alpha < 1, 1));
        Assert.Equal(12, view.Object.GetInChildren<UIConfirmBtn>()!._cost);
    }

    /// <summary>Here the reader has chosen between a woman and a man, whose clothes are kept apart.</summary>
    [Fact]
    public void WhatTheReaderWoreOnceIsFreeInALaterChoice()
    {
        using var screen = new ReadingScreen(story: "S007");
        screen.Director.SDM.SetGenderChoice(CommandConstants.MC, CommandConstants.MALE);
        screen.Read("*ChangeAppearance MC (Outfit hunter)", "*StartLookChoice MC", "*StartOutfitChoice", "#Choice_coat", "A. (File hunter|Cost Diamond 15)", "B. (File festival|Cost Diamond 20)",
            "*EndOutfitChoice", "*EndLookChoice");
        Assert.True(screen.World.Host.RunUntil(() => screen.Shown<UILookChoiceModern>() is not null));
        screen.Run(1.5f);
        var price = screen.Shown<UILookChoiceModern>()!.Object.GetInChildren<UIConfirmBtn>()!;
        Assert.Equal(0, price._cost);
        screen.Tap(screen.Button("Right")!);
        screen.Run(1.5f);
        Assert.Equal(20, price._cost);
    }

    [Fact]
    public void ALookAloneHasNoArrows()
    {
        screen.Read("*SetAttribute Trust 0 #trust", "*StartLookChoice Anna", "*StartOutfitChoice", "#Choice_coat", "A. (File home)", "B. (File raincoat|HideWhen Trust == 0)",
            "*EndOutfitChoice", "*EndLookChoice", "Anna: Done.");
        Wait<UILookChoiceModern>();
        screen.Run(1.5f);
        Assert.Equal((null, null), (screen.Button("Left"), screen.Button("Right")));
        screen.Tap(screen.Button("Free")!);
        Assert.True(screen.World.Host.RunUntil(() => screen.Text == "Done."), string.Join('\n', screen.World.Faults));
    }

    [Fact]
    public void AJumpLeavesNothingBehindThatStoodBesideAQuestion()
    {
        screen.Read("Anna: First.", "*StartLookChoice Anna", "*StartOutfitChoice", "#Choice_coat", "A. (File raincoat|Cost Diamond 5)", "*EndOutfitChoice", "*EndLookChoice");
        screen.Run(2);
        screen.Tap();
        Wait<UILookChoiceModern>();
        screen.Run(1.5f);
        var balances = Scenes.FindFirst<UIStoryTopBar>()!;
        Assert.Equal(2, Count());
        screen.Director.FastJumpToLine(0);
        screen.Run(3);
        Assert.Equal(0, Count());

        int Count() => balances.Object.GetAllInChildren<Label>().Count;
    }

    [Fact]
    public void WithTheFaceOfTheOtherGenderTheChoiceBeginsAnew()
    {
        screen.Director.StoryConfig = new StoryConfig { _GenderConfig = new StoryGenderConfig { ChooseGender = true, Character = [new GenderChooseCharacter { Name = "Anna" }] } };
        screen.Director.SDM.SetGenderChoice("Anna", CommandConstants.FEMALE);
        var content = ResourcesAsset.Source!;
        ResourcesAsset.Source = (type, path) => content(type, Regex.Replace(path, "_Anna_[MF]", "_Anna"));
        string[] look = ["*StartLookChoice Anna", "*StartFaceChoice", "#Choice_face", "A. (File W|Title Pale)", "B. (File B|Title Brown)", "C. (File W|Title A man)", "*EndFaceChoice", "*EndLookChoice", "Anna: Done."];
        screen.Read(look);
        foreach (var way in new[] { "Left", "Right" })
        {
            var view = Wait<UILookChoiceModern>();
            screen.Run(1.5f);
            screen.Tap(view.Object.FindDeep(way)!);
            screen.Run(1.5f);
            screen.Tap(view.Object.GetInChildren<UIConfirmBtn>()!.Object);
            screen.Run(0.1f);
        }
        AssertChosen();

        screen.Read(look);
        AssertChosen();

        void AssertChosen()
        {
            Assert.True(screen.World.Host.RunUntil(() => screen.Text == "Done."), string.Join('\n', screen.World.Faults));
            Assert.Equal(["C", "B"], screen.Director.SDM.GetOptionList("Choice_face")!);
            Assert.Equal((CommandConstants.MALE, "B"), (screen.Director.SDM.GetGenderChoice("Anna"), screen.Director.SDM.GetCharRace("Anna")));
        }
    }

    /// <summary>Even when the script doesn't tell any more where it came from.</summary>
    [Fact]
    public void WhatWasWornIsWornWhenTheReaderReturns()
    {
        foreach (var look in new[] { "Outfit raincoat", "Emotion smile" })
        {
            screen.Read($"*ChangeAppearance Anna ({look})", "#Tag_dressed", "Anna: Here I am.");
            Assert.True(screen.World.Host.RunUntil(() => screen.Text == "Here I am."), string.Join('\n', screen.World.Faults));
            Assert.Equal("raincoat", StoryDisplayManager.Instance.CharManager.GetAppearanceData("Anna")!.CurOutfit);
        }
        Assert.Equal("raincoat", screen.Director.SDM.TryGetCurClosetData("Anna", out var closet) ? closet.CurOutfit : null);
    }

    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    public void AWholeLookIsWornAndShown(int options)
    {
        screen.Read(["*StartLookChoice Anna", "*StartWholeBodyChoice", "#Choice_all", "A. Dry (Outfit raincoat)", .. options > 1 ? (string[])["B. Warm (Outfit home)"] : [],
            "*EndWholeBodyChoice", "*EndLookChoice", "Anna: Done."]);
        var view = Wait<UIWholeBodyChoiceModern>();
        screen.Run(1.5f);
        if (options > 1)
            screen.Tap(view.Object.FindDeep("Right")!);
        screen.Run(1.5f);
        Save("whole body " + options);
        screen.Tap(view.Object.FindDeep("Confirm")!);
        Assert.True(screen.World.Host.RunUntil(() => screen.Text == "Done."), string.Join('\n', screen.World.Faults));
        Assert.Equal(options > 1 ? "home" : "raincoat", screen.Director.SDM.TryGetCurClosetData("Anna", out var closet) ? closet.CurOutfit : null);
    }

    /// <summary>Who leaves before the question and then says "No" chooses again from how she came.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void AnOptionWithoutALookKeepsTheOneFromBeforeTheChoice(bool leaves)
    {
        string[] lines = ["*StartLookChoice Anna", "*StartWholeBodyChoice", "#Choice_all", "A. As I am", "B. Dry (Outfit raincoat)", "*EndWholeBodyChoice",
            "*StartConfirm", "Anna: Like this?", "#Choice_sure", "A. Yes", "B. No", "*EndConfirm", "*EndLookChoice", "Anna: Done."];
        screen.Read(lines);
        Choose("Right");
        Wait<UIConfirmChoiceModern>();
        if (leaves)
            screen.Read(lines);
        Answer("No");
        Choose(null);
        Answer("Yes");
        Assert.True(screen.World.Host.RunUntil(() => screen.Text == "Done."), string.Join('\n', screen.World.Faults));
        Assert.Equal("home", screen.Director.SDM.TryGetCurClosetData("Anna", out var closet) ? closet.CurOutfit : null);

        void Choose(string? way)
        {
            var view = Wait<UIWholeBodyChoiceModern>();
            screen.Run(1.5f);
            if (way is not null)
                screen.Tap(view.Object.FindDeep(way)!);
            screen.Run(1.5f);
            screen.Tap(view.Object.FindDeep("Confirm")!);
        }

        void Answer(string answer)
        {
            var question = Wait<UIConfirmChoiceModern>();
            screen.Run(1.5f);
            screen.Tap(question.Object.FindDeep(answer)!);
        }
    }

    [Fact]
    public void ANewLookIsPresentedUntilTheReaderGoesOn()
    {
        screen.Read("*StartShowAppearance Anna (Outfit raincoat|Title Anna, who is afraid of nothing but rain)", "*EndShowAppearance", "Anna: Done.");
        Wait<UIShowAppearance>();
        screen.Run(2);
        Save("appearance");
        screen.Tap();
        Assert.True(screen.World.Host.RunUntil(() => screen.Text == "Done."), string.Join('\n', screen.World.Faults));
    }

    private static TextInput Field(Component view) => view.Object.GetInChildren<TextInput>()!;

    private T Wait<T>() where T : Component
    {
        Assert.True(screen.World.Host.RunUntil(() => screen.Shown<T>() is { Object.ActiveInHierarchy: true }), $"{typeof(T).Name} doesn't come. {string.Join('\n', screen.World.Faults)}");
        return screen.Shown<T>()!;
    }

    private void Type(Component view, string name)
    {
        screen.Run(0.3f);
        screen.Tap(Field(view).Object);
        if (name.Length > 0)
            screen.World.Host.Type(name);
        screen.Run(0.1f);
    }

    private void Enter(Component view)
    {
        screen.Run(1.2f);
        screen.Tap(view.Object.FindDeep("Confirm")!);
    }

    private void Save(string name) => screen.World.Host.SavePicture(Path.Combine(AppContext.BaseDirectory, "questions", $"{name}.png"));
}
