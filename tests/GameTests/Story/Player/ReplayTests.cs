namespace Fablet.GameTests;

/// <summary>A save file knows the reader's place by one number: how many nodes have ended.</summary>
public sealed class ReplayTests : IDisposable
{
    private readonly Chapter chapter = new();

    public void Dispose() => chapter.Dispose();

    /// <summary>Testers jump to lines on ways that nobody has read.</summary>
    [Theory]
    [InlineData("choices")]
    [InlineData("people")]
    public void WhoLeavesAfterAJumpReturnsToItsLine(string name)
    {
        var script = Chapter.Load(name + ".fablet");
        for (var line = 2; line <= script.Count('\n'); line++)
        {
            var whole = Jump(int.MaxValue);
            var before = Jump(0);
            Assert.Equal(whole, before.Concat(Spoken(chapter.Read(script))));

            string[] Jump(int leaveAfter)
            {
                chapter.BeginAnew("BBBB");
                chapter.Read(script, leaveAfter: 12);
                chapter.Display.Transcript.Clear();
                chapter.Display.LeaveAfter = leaveAfter;
                StoryDirector.Instance.FastCompleteByMD5(ChapterRoutes.To(line, ANTLRManager.GetRootLineGroupStory()));
                return Spoken(chapter.Display.Transcript);
            }
        }

        static string[] Spoken(IEnumerable<string> transcript) => [.. transcript.Where(static line => line[0] != '[')];
    }

    [Fact]
    public void AJumpKeepsTheAttributesThatATesterHasChanged()
    {
        chapter.BeginAnew();
        chapter.Read("*Start\nNarrator: One\nNarrator: ${Courage}\n*Finish\n", leaveAfter: 0);
        chapter.Progress.SetAttribute("Courage", 5);
        chapter.Display.LeaveAfter = int.MaxValue;
        StoryDirector.Instance.FastCompleteByMD5(ChapterRoutes.To(3, ANTLRManager.GetRootLineGroupStory()));
        Assert.Equal("Narrator: 5", chapter.Display.Transcript[^2]);
    }

    /// <summary>The reader was never asked. A branch asks nobody, so there is nothing to note.</summary>
    [Fact]
    public void AChoiceThatAReplayTakesIsNoted()
    {
        const string beginning = "*Start\nNarrator: One\n", end = "#Tag_D001_here\nNarrator: Two\nNarrator: Three\n*Finish\n";
        chapter.Read(beginning + end, leaveAfter: 2);
        chapter.Read($"{beginning}*StartChoice\n#Choice_D001_new\nA. This\nB. That\nA\nB\n*EndChoice\n*If (Courage > 1)\n#If_D001_new\nNarrator: Brave\n*Endif\n{end}");
        Assert.Equal(["[Database] Missing key in UserDataBase : Choice_D001_new"], chapter.World.Lines.Select(static line => line.Text).Where(static text => text.StartsWith("[Database]")));
    }

    [Theory]
    [InlineData("choices")]
    [InlineData("conditions")]
    [InlineData("people")]
    [InlineData("devices")]
    [InlineData("every_statement")]
    public void ReplaysPassWhatWasRead(string name)
    {
        var script = Chapter.Load(name + ".fablet");
        for (var reader = 0; reader < 3; reader++)
        {
            var length = Read(reader, int.MaxValue);
            for (var leaveAfter = 1; leaveAfter < length; leaveAfter++)
            {
                Read(reader, leaveAfter);
                if (StoryDirector.Instance.IsEnding())
                    break;
                var read = StoryScriptRecorder.Instance.Executed.ToArray();
                chapter.Read(script, leaveAfter: 0);
                var replayed = StoryScriptRecorder.Instance.FastCompleted;
                // Who left while a block was closing finds it closed.
                var common = Math.Min(read.Length, replayed.Count);
                Assert.Equal(read[..common].Select(Count), replayed.Take(common).Select(Count));
                Assert.True(replayed[^1]._line >= read[^1]._line);
            }
        }

        int Read(int reader, int leaveAfter)
        {
            chapter.BeginAnew();
            var random = new Random(reader);
            chapter.Display.Pick = (_, options) => random.Next(options.Count);
            return chapter.Read(script, leaveAfter).Length;
        }

        static (LineType, int) Count(StoryScriptRecorder.LineInfo node) => (node._type, node._line);
    }
}
