namespace Fablet.GameTests;

/// <summary>A save file knows the reader's place by one number: how many nodes have ended.</summary>
public sealed class ReplayTests : IDisposable
{
    private readonly Chapter chapter = new();

    public void Dispose() => chapter.Dispose();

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
