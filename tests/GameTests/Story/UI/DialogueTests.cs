using System.Numerics;
using Fablet.Engine;
using Quorvel;
using Quorvel.UI;
using Quorvel.UserData;
using Server.Models.Data;

namespace Fablet.GameTests;

public sealed class DialogueTests : IDisposable
{
    private readonly ReadingScreen screen = new();

    private static float SecondsFor(string text) => text.Length / TextEffectsSettings.Current.TypeWriterSpeed;

    public void Dispose() => screen.Dispose();

    /// <summary>Small pictures in texts are there, and as high as the letters.</summary>
    [Fact]
    public void AnEmojiStandsInTheText()
    {
        screen.Read("Anna: Good night <emoji_1> and thanks <emoji_4>");
        screen.Run(4);
        screen.World.Host.SavePicture(Path.Combine(AppContext.BaseDirectory, "reading", "emoji.png"));
        Assert.All((string[])["emoji_1", "emoji_2", "emoji_3", "emoji_4"], static name => Assert.NotNull(InlinePicture.Find(name)));
    }

    /// <summary>Under Anna's face the reader's name read as hers. The box is the same for both.</summary>
    [Fact]
    public void WhoStaysInThePictureIsNotCalledYou()
    {
        screen.Read("*ChangeBody MC Anna", "Anna: You’re late.", "MC{Position Right}: Do we know each other?", "MC{Position Right}[NAME_GRAN]: Manners!", "Anna: I floated.");
        foreach (var speaker in (string[])["Anna", "You", "Gran", "Anna"])
        {
            screen.Run(3);
            var name = screen.Labels.Last(static label => label.Name == "Name" && label.ActiveAndEnabled);
            Assert.Equal((speaker, speaker != "Anna"), (name.Text, name.Object.Box.ToScreen(name.Object.Box.Area.Center).X < Screen.Width / 2f));
            screen.Tap();
        }
    }

    [Fact]
    public void TheFirstTapEndsTheTypingAndTheSecondTheLine()
    {
        var text = "The last ferry to Skerrow carries eleven crates of lamp oil, and you.";
        screen.Read("Narrator: " + text, "Narrator: Ten years.", "Narrator: The end.");
        var opening = DialogBoxSettings.Current.NarratorDelayUIDuration;
        screen.Run(opening + SecondsFor(text) * TextEffectsSettings.Current.TypeWriterLockFraction / 2);
        screen.Tap(); // a tap meant for something before
        Assert.InRange(screen.Text.Length, 1, text.Length / 4);

        screen.Run(SecondsFor(text) / 2);
        Assert.InRange(screen.Text.Length, text.Length / 3, text.Length - 10);
        screen.Tap();
        Assert.Equal((text, 1), (screen.Text, screen.Line));
        screen.Tap();
        Assert.Equal(2, screen.Line);
        screen.Tap(); // too quick: nobody has read the next line yet
        screen.Run(1.5f);
        Assert.Equal(("Ten years.", 2), (screen.Text, screen.Line));
    }

    /// <summary>Many people tap twice on everything. A short line is typed before the second half comes.</summary>
    [Theory]
    [InlineData(0.25f)]
    [InlineData(0.4f)]
    public void ADoubleTapPassesNoShortLine(float pause)
    {
        screen.Read("Anna: Three hours.", "Anna: Why?", "Anna: Because.", "Anna: The end.");
        screen.Run(3);
        for (var line = 1; line < 4; line++)
        {
            Assert.Equal(line, screen.Line);
            screen.Tap();
            screen.Run(pause);
            screen.Tap();
            screen.Run(1);
        }
        Assert.Equal(4, screen.Line);
    }

    [Fact]
    public void WhoTapsOnAndOnTurnsShortLinesToo()
    {
        screen.Read("Anna: Three hours.", "Anna: Why?", "Anna: Because.", "Anna: The end.");
        screen.Run(3);
        for (var taps = 0; taps < 5; taps++)
        {
            screen.Tap();
            screen.Run(0.3f);
        }
        Assert.Equal(4, screen.Line);
    }

    [Fact]
    public void TheSpaceBarTurnsPagesToo()
    {
        screen.Read("Narrator: One.", "Narrator: Two.");
        screen.Run(2);
        screen.World.Host.Press(Key.Space);
        Assert.Equal(2, screen.Line);

        screen.Run(2);
        var popup = UIPopCommonWarningMin.CreateView("", "", "", "", bSingleButton: true)!;
        popup.Open();
        screen.Run(1);
        screen.World.Host.Press(Key.Space);
        Assert.Equal((2, "Two."), (screen.Line, screen.Text));
    }

    /// <summary>In a slow frame two taps can meet: the second turned over what nobody had seen.</summary>
    [Fact]
    public void TwoTapsInOneFrameOnlyEndTheTyping()
    {
        var text = "The last ferry to Skerrow carries eleven crates of lamp oil, and you.";
        screen.Read("Narrator: " + text, "Narrator: Ten years.");
        screen.Run(DialogBoxSettings.Current.NarratorDelayUIDuration + SecondsFor(text) / 2);
        var place = new Vector2(Screen.Width / 2f, Screen.Height * 0.7f);
        foreach (var kind in (InputKind[])[InputKind.PointerDown, InputKind.PointerUp, InputKind.PointerDown, InputKind.PointerUp])
            Input.Add(new InputEvent(kind, place));
        screen.World.Host.Step();
        Assert.Equal((text, 1), (screen.Text, screen.Line));
    }

    [Fact]
    public void ATipIsInNobodysWay()
    {
        screen.Read("Narrator: One.", "Narrator: Two.");
        screen.Run(3);
        UITipCache.Instance.AddTipsDict("Your place is saved", asItIs: true);
        screen.Run(0.5f);
        screen.Tap(Scenes.FindFirst<UIPopCommonTip>()!.Object);
        Assert.Equal(2, screen.Line);
    }

    [Fact]
    public void LongLinesTurnPagesAndKeepTheirColour()
    {
        var words = string.Join(' ', Enumerable.Repeat("lighthouse", 60));
        screen.Read($"Anna: <color=red>{words}</color>", "Anna: Well.");
        var read = new List<string>();
        while (screen.Line == 1)
        {
            screen.Run(SecondsFor(words));
            read.Add(screen.Text);
            Assert.InRange(screen.Shown<UIDialogText>()!.TmpText.LineCount, 1, 4);
            Assert.StartsWith("<color=red>", screen.Shown<UIDialogText>()!.TmpText.Text);
            screen.Tap();
        }
        Assert.InRange(read.Count, 2, 10);
        Assert.Equal(words, string.Join(' ', read));
    }

    /// <summary>Also in a box that has never shown a text.</summary>
    [Theory]
    [InlineData("Narrator")]
    [InlineData("Anna")]
    [InlineData("Anna|Shout")]
    [InlineData("Tutorial")]
    public void APageHasFourLines(string speaker)
    {
        screen.Read($"{speaker}: {string.Join(' ', Enumerable.Repeat("lighthouse", 60))}", "Narrator: Well.");
        screen.Run(1);
        Assert.Equal(4, screen.Shown<UIDialogText>()!.TmpText.LineCount);
    }

    /// <summary>What a reader writes is no tag, no placeholder and no end of anything.</summary>
    [Theory]
    [InlineData("<b>Bo</b> “😀” & 'Co'")]
    [InlineData("${FirstName} <effect=jitter>")]
    [InlineData("<sprite name=")]
    public void NamesShowAsTyped(string name)
    {
        screen.Director.SDM.SetFirstNameCustom("MC", name);
        screen.Read("MC: I am ${FirstName}, and you?");
        screen.Run(4);
        Assert.Equal($"I am {name}, and you?", screen.Text);
        Assert.Contains(name, screen.Labels.Select(static label => label.Layout.Text));
    }

    [Theory]
    [InlineData("MC", "Vous")]
    [InlineData("Tutorial", "Tutoriel")]
    public void WhoHasNoNameIsNamedInTheReadersLanguage(string speaker, string name)
    {
        UserDataManager.Instance.ChangeLanguageCode((int)ELanguageCode.Fr, isRefresh: false);
        screen.Read(speaker + ": Bonsoir.");
        screen.Run(1);
        Assert.Contains(name, screen.Labels.Select(static label => label.Text));
    }

    [Fact]
    public void AutoPlayWaitsBeforeItGoesOn()
    {
        screen.Read("*AutoPlay On", "Narrator: One.", "Narrator: Two.", "*AutoPlay Off", "Narrator: Three.");
        var shown = DialogBoxSettings.Current.NarratorDelayUIDuration + SecondsFor("One.");
        screen.Run(shown + DialogBoxSettings.Current.AutoPlayDelay - 0.2f);
        screen.Tap();
        Assert.Equal(2, screen.Line);
        screen.Run(0.4f);
        Assert.Equal(3, screen.Line);

        screen.Tap(screen.Shown<UIAutoPlayModern>()!.Object.Find("Pause")!);
        screen.Run(10);
        Assert.Equal(("Two.", 3), (screen.Text, screen.Line));
        screen.Tap();
        Assert.Equal(5, screen.Line);
    }

    /// <summary>On a plain page, and on a telephone.</summary>
    [Theory]
    [InlineData("Narrator: One.", "Narrator: Two.")]
    [InlineData("*AddChat girls (Mira)", "Mira: One.", "Mira: Two.", "*RemoveChat")]
    public void AutoPlayTurnsNoPageBelowAWindow(params string[] lines)
    {
        screen.Read(["*AutoPlay On", .. lines, "*AutoPlay Off"]);
        screen.World.Host.RunUntil(() => screen.Director.ScriptInterpreter.CurLineComp is LineDialogue, 5);
        var line = screen.Line;
        Server.RequestManager.NetworkErrorWarning(Server.EErrorType.Network);
        screen.Run(20);
        Assert.Equal(line, screen.Line);
        Scenes.FindFirst<UIPopCommonWarningMin>()!.Close();
        screen.Run(DialogBoxSettings.Current.AutoPlayDelay - 0.2f);
        Assert.Equal(line, screen.Line);
        screen.Run(1);
        Assert.NotEqual(line, screen.Line);
    }

    /// <summary>Each stays for a while, and for as long as the reader has stopped the story.</summary>
    [Theory]
    [InlineData("*AddSearchText (Content Three years later)")]
    [InlineData("*OpenPoster Anna gala")]
    public void AutoPlayPassesWhatIsOnlyLookedAt(string statement)
    {
        screen.Read("*AutoPlay On", statement, "Narrator: One.", "Narrator: Two.", "*AutoPlay Off");
        screen.Run(1);
        StoryDirector.Instance.SetAutoPlaySwitch(false);
        screen.Run(10);
        Assert.Equal(2, screen.Line);
        StoryDirector.Instance.SetAutoPlaySwitch(true);
        screen.Run(DialogBoxSettings.Current.AutoPlayDelay - 0.2f);
        Assert.Equal(2, screen.Line);
        screen.Run(0.4f);
        Assert.Equal(3, screen.Line);
        screen.Run(1);
        Assert.Equal(("One.", 3), (screen.Text, screen.Line));
    }

    /// <summary>Nobody taps, and somebody looks on: what moves in a place goes on.</summary>
    [Fact]
    public void AStoryThatReadsItselfIsWatched()
    {
        screen.Read(["*AutoPlay On", .. Enumerable.Repeat("Narrator: One.", 60), "*AutoPlay Off"]);
        screen.Run(70);
        Assert.InRange(screen.Line, 10, 59);
        Assert.False(Input.IsIdle);
    }

    /// <summary>Whom readers speak to may stay in the picture on the right.</summary>
    [Theory]
    [InlineData("MC", true)]
    [InlineData("MC|Shout", true)]
    [InlineData("Anna|Shout", false)]
    public void AReadersNameStandsOnTheLeft(string speaker, bool isOnLeft)
    {
        screen.Read(speaker.Replace("|", "{Position Right}|") + ": Count!");
        screen.Run(3);
        var name = screen.Shown<UIDialogBox>()!.Object.FindDeep("Plate")!.Box;
        Assert.Equal(isOnLeft, name.ToScreen(name.Area.Center).X < Screen.Width / 2);
    }

    [Fact]
    public void AutoPlayEndsWithTheChapterThatAskedForIt()
    {
        screen.Read("*AutoPlay On", "Narrator: One.", "*AutoPlay Off");
        screen.Run(1);
        screen.Read("Narrator: Two.", "Narrator: Three.");
        screen.Run(9);
        Assert.Equal(("Two.", 1), (screen.Text, screen.Line));
        screen.Tap();
        Assert.Equal(2, screen.Line);
    }

    /// <summary>The shared box changes its size for the next line and types it there.</summary>
    [Fact]
    public void ASpeakerKeepsTheBox()
    {
        screen.Read("Anna: Short.", "Anna: " + string.Join(' ', Enumerable.Repeat("lighthouse", 15)), "Anna|Shout: Count!");
        screen.Run(2);
        var box = screen.Shown<UIDialogBoxPersonModern>()!;
        var height = box.Object.Find("Panel")!.Box.Height;
        screen.Tap();
        screen.Run(0.05f);
        Assert.Equal("", screen.Text);
        screen.Run(5);
        Assert.True(box.Object.ActiveSelf);
        Assert.True(box.Object.Find("Panel")!.Box.Height > height);
        screen.Tap();
        screen.Run(2);
        Assert.False(box.Object.ActiveSelf);
        Assert.Equal("Count!", screen.Text);
    }
}
