using System.Diagnostics;
using System.Text.RegularExpressions;
using Antlr4.Runtime;
using Fablet.Engine;

namespace Fablet.GameTests;

public class InterpreterTests
{
    [Fact]
    public void ManyInstantLinesNeedNoDeepStack()
    {
        using var chapter = new Chapter();
        var script = $"*Start\n{string.Concat(Enumerable.Repeat("// a note\n#Note\n", 5000))}Narrator: The end.\n*Finish\n";
        var depth = 0;
        StoryDirector.Instance.RunChapter(script, line => depth = line is LineDialogue ? new StackTrace().FrameCount : depth);

        Assert.True(StoryDirector.Instance.IsEnding());
        Assert.InRange(depth - new StackTrace().FrameCount, 1, 50);
    }

    [Fact]
    public void WhatTheParserSkipsCanBeReportedTogether()
    {
        using var world = new GameWorld();
        const string script = "*Start\n*Delay ) 1\nNarrator: Well.\n*Wait ( ( 2\n*Finish\n";
        var listener = new ANTLRParseListener(script);
        var parser = new FabletGrammar(new BufferedTokenStream(new FabletGrammarL(CharStreams.fromString(script))));
        parser.RemoveErrorListeners();
        parser.AddParseListener(listener);
        parser.document();
        listener.EndRecord();
        var report = Assert.Single(world.Faults);
        Assert.Contains("Line : 2, Text : *Delay ) 1, but ANTLR : )", report);
        Assert.Contains("Line : 4, ", report);
        Assert.DoesNotContain("Line : 3, ", report);
    }

    /// <summary>Views fail, report twice, or report when the story has long gone on. None of it may skip a line or stop the story.</summary>
    [Fact]
    public void EachLineEndsOnceWhateverItsDisplayDoes()
    {
        using var world = new GameWorld();
        var display = new SceneObject("display").Add<CarelessDisplay>();
        var progress = StoryDirector.Instance.SDM;
        progress.InitCurStoryChapter("D001", 1);

        StoryDirector.Instance.RunChapter("""
            *Start
            Narrator: twice
            *Delay 1
            Narrator: fails
            *AddLetter
            Dear reader,
            *RemoveLetter
            *AddEffect Scene_Rain
            Narrator: last
            *Finish
            """);

        Assert.Equal(["twice", "delay", "fails", "letter", "end letter", "effect", "last", "end of chapter 1"], display.Shown);
        Assert.Equal(7, progress.GetChapterLineCount(1));
    }

    /// <summary>Nothing has been downloaded: no box, no view, no figure, no background, not even the button for taps.</summary>
    [Fact]
    public void AChapterEndsThoughNothingOfItCanBeShown()
    {
        using var stage = new StoryStage();
        stage.Begin(Chapter.Load("every_statement.fablet"));
        for (var second = 0; !stage.Director.IsEnding(); second++)
        {
            Assert.True(second < 200, $"{stage.Director.ScriptInterpreter.CurLineComp} of line {stage.Director.ScriptInterpreter.CurLineComp?.TextLineCount} never ends.");
            stage.World.Host.Run(1);
        }
        Assert.DoesNotContain(stage.World.Faults, fault => fault.Contains("ended twice") || fault.Contains("passed over"));
    }

    [Fact]
    public void ABrokenStatementCostsOnlyItself()
    {
        using var chapter = new Chapter();
        var read = chapter.Read("""
            12 apples: not a speaker
            *Start
            Narrator: One
            *Sceen room
            *EndChoice
            Narrator: Two
            *Scene (Time 5 room
            *StartChoice
            MC: A choice without options
            #Choice_D001_none
            *EndChoice
            *StartLoopDialog questions
            #Loop_D001_questions
            A. In no game
            A
            *EndLoopDialog questions
            *AddChat Anna
            Anna: Three, in a chat that nobody closes
            """);

        Assert.Equal(["Narrator: One", "Narrator: Two", "[DisplayChat Anna Anna]", "Anna: Three, in a chat that nobody closes",
            "[MakeContextTransitionToDefault]", "[DisplayEndChapter 1]"], read);
        Assert.Equal(["1", "4", "7", "5", "8", "17", "2", "12"], chapter.World.Faults.Select(fault => Regex.Match(fault, @"(?:第|line) (\d+)").Groups[1].Value));
    }

    [Fact]
    public void AChapterEndsOnce()
    {
        using var chapter = new Chapter();
        Assert.Equal("[DisplayEndChapter 1]", chapter.Read("*Start\nNarrator: One\n*Finish")[^1]);
        var next = StoryDirector.Instance.SDM.CurChapterIndex;
        StoryDirector.Instance.EndChapter();
        Assert.Equal(next, StoryDirector.Instance.SDM.CurChapterIndex);
    }

    [Fact]
    public void ExploringFindsLinesThatNobodyReads()
    {
        using var chapter = new Chapter();
        var report = new ChapterExplorer(chapter.Display).Explore("D001", 1, Chapter.Load("choices.fablet"));

        // The routes of the choice whose options are all hidden or locked.
        Assert.Equal([39, 40, 41, 42], report.UnreachedLines);
        Assert.Equal(0, report.EndlessLine);

    }

    [Theory]
    [InlineData("Courage >= 3 AND HasItem key", "4 5")]
    [InlineData("Courage > 5 AND Trust == 1", "4 5")]
    [InlineData("Trust == 1 AND Courage >= 2 AND Nerve == 7 AND Luck == 4", "4 5")]
    [InlineData("nature == kind AND Trust == 1 OR HasItem key", "4 5")]
    [InlineData("HasInventory key AND InventoryCount >= 2", "")]
    [InlineData("HasIdeaBoard photo", "")]
    [InlineData("IsWearing raincoat", "")]
    [InlineData("Gender Leo == M AND Race MC == B", "")]
    // What the chapter itself adds.
    [InlineData("Zeal == 1", "7")]
    [InlineData("Zeal > 1", "4 5")]
    [InlineData("Courage < 1", "7")]
    // Nobody can meet these, whatever they bring.
    [InlineData("Courage > 5 AND Courage < 3", "4 5", "4 5")]
    [InlineData("nature == kind AND nature == brave", "4 5", "4 5")]
    [InlineData("Courage > 5 OR Courage <= 5", "7", "7")]
    public void OnlyWhatNoReaderCanMeetIsOutOfReach(string condition, string inTheFirstChapter, string inLaterOnes = "")
    {
        var script = $"*Start\n*AddAttribute Zeal 1 #Attr_D001_zeal\n*If ({condition})\n#If_D001_key\nAnna: At last!\n*Else\nAnna: Not yet.\n*Endif\n*Finish\n";
        using var chapter = new Chapter();
        var explorer = new ChapterExplorer(chapter.Display);

        Assert.Equal(inTheFirstChapter, string.Join(' ', explorer.Explore("D001", 1, script).UnreachedLines));
        Assert.Equal(inLaterOnes, string.Join(' ', explorer.Explore("D001", 3, script).UnreachedLines));
    }

    /// <summary>The first condition that is met decides, whatever its letter.</summary>
    [Fact]
    public void OfAConditionBlockOnlyARouteBehindWeakerConditionsIsOutOfReach()
    {
        const string script = "*Start\n*StartCondition\n#Condition_D001_held\nB. sat (Held > 1)\nA. slept (Held > 2)\nC. asked (Held == 1)\nD. let ()\n"
            + "A\nAnna: Slept.\nB\nAnna: Sat.\nC\nAnna: Asked.\nD\nAnna: Let.\n*EndCondition\n*Finish\n";
        using var chapter = new Chapter();
        Assert.Equal([8, 9], new ChapterExplorer(chapter.Display).Explore("D001", 2, script).UnreachedLines);
    }

    private sealed class CarelessDisplay : StoryDisplayManager
    {
        private Action? late;

        public List<string> Shown { get; } = [];

        public override void DisplayDialogue(LineDialogue line)
        {
            late?.Invoke();
            Shown.Add(line.RawDialogue);
            if (line.RawDialogue == "fails")
                throw new InvalidOperationException("There is no box for this line.");
            StoryDirector.Instance.ScriptInterpreter.EndDialog(line);
            StoryDirector.Instance.ScriptInterpreter.EndDialog(line);
        }

        public override void Delay(LineDelay line, Action? onDone) => Show("delay", onDone);

        public override void DisplayLetter(LineGroupLetter group, Action? onDone) => Show("letter", onDone);

        public override void EndLetter(Action? onDone) => Show("end letter", onDone);

        public override void AddSceneEffect(LineEffect line, Action? onDone) => Show("effect", onDone);

        public override void DisplayEndChapter(int endChapterIndex) => Shown.Add($"end of chapter {endChapterIndex}");

        private void Show(string what, Action? onDone)
        {
            Shown.Add(what);
            onDone?.Invoke();
            onDone?.Invoke();
            late += onDone;
        }
    }
}
