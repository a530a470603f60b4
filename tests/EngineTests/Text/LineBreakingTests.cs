/*
 * Checks where TextLayout ends lines, in several languages and for words that do not fit, and that
 * CountLines agrees with the full layout. The first test strips the bars from a marked text,
 * remembers their positions and lays the text out in the width of each of its beginnings. The
 * other tests cover whole characters, words that run from right to left, and the time that a very
 * long word takes.
 */
using Fablet.Engine;

namespace Fablet.EngineTests.Text;

public sealed class LineBreakingTests
{
    private static readonly TextStyle Story = new() { Font = FontBook.Serif, Size = 42, LineHeight = 62 };

    /// <summary>A bar marks each place where a line may end. The text is tried in every width.</summary>
    [Theory]
    [InlineData("An |e-mail |to |a |well-|known |“friend”, |she |said—|softly |(-5 |°C).")]
    [InlineData("« Tu |viens ? » |Non ! |« Si », |dit-il, |dit-|elle : |« Alors |va ! »")]
    [InlineData("Les |1 260 |pièces |à |9,99 € |ou |45 % |de |20 |2026x |pages")]
    [InlineData("»Ach |so!« |sagte |„Max“ |leise")]
    [InlineData("— |Ты |здесь? |— |спросила |она.")]
    [InlineData("他|说：|“你|好！”|她|说——|“再|见……”|《灯|塔》|共|12|章。")]
    [InlineData("「ちょっ|と|待っ|て」|ラ|ン|プー|が")]
    [InlineData("👩‍🚀|👍🏽|e\u0301e\u0301|字")]
    public void LinesEndWhereTheLanguageAllows(string marked)
    {
        var ends = new HashSet<int>();
        // This short start gives even the first piece a place to break before it, at index 3.
        var text = "xx ";
        foreach (var piece in marked.Split('|'))
        {
            ends.Add(text.Length);
            text += piece;
        }

        for (var length = 4; length < text.Length; length++)
        {
            // The width just fits the first characters. For "xx An e" the line must end behind
            // "An": skipping the blank gives 6, which is a marked place. The second assertion
            // demands that no later marked place would have fitted.
            var width = TextLayout.Measure(text[..length], Story).Width + 0.5f;
            var line = TextLayout.Create(text, Story, width).Lines[0];
            var next = line.End + text[line.End..].TakeWhile(char.IsWhiteSpace).Count();
            Assert.True(ends.Contains(next), $"\"{text[..line.End]}\" | \"{text[next..]}\"");
            Assert.DoesNotContain(ends, end => end > next && end <= length);
        }
    }

    [Fact]
    public void WordsTooLongForALineAreCutBetweenWholeCharacters()
    {
        var text = string.Concat(Enumerable.Repeat("👩‍🚀e\u0301x", 9));
        foreach (var width in new[] { 0, 130, 300 })
        {
            var lines = TextLayout.Create(text, Story, width).Lines;
            Assert.Equal(text, string.Concat(lines.Select(line => text[line.Start..line.End])));
            // A line may begin with the first half of an emoji, an e or an x, but not with a
            // joiner, an accent or the second half of a pair.
            Assert.All(lines, line => Assert.Contains(text[line.Start], "\uD83Dex"));
            Assert.True(width == 0 || lines.All(line => line.Width <= width + 0.1f));
        }
    }

    [Theory]
    [InlineData("a אבג דהו b")]
    [InlineData("a \uFB21\uFB22\uFB23 \uFB24\uFB25\uFB26 b")] // letters as old programs write them
    public void WordsOfScriptsFromTheRightStandTheOtherWayRound(string words)
    {
        var text = TextLayout.Create(words, Story);
        // From left to right these are "a", the second foreign word, the first one and "b". Order
        // alone would accept equal places, so Distinct is checked as well.
        float[] places = [text.CaretAt(0).Left, text.CaretAt(6).Left, text.CaretAt(2).Left, text.CaretAt(10).Left];
        Assert.Equal(places.Order(), places);
        Assert.Equal(places.Distinct(), places);
    }

    /// <summary>Players can paste anything into a comment. Measured to its end for each line, this word took half a minute.</summary>
    [Fact]
    public void AWordWithoutEndIsLaidOutAsFastAsItIsLong()
    {
        var text = new string('w', 100_000);
        // Processor time is measured, so waiting for other programs does not count.
        var before = Environment.CpuUsage.UserTime;
        var lines = TextLayout.Create(text, Story, 800).Lines;
        Assert.InRange((Environment.CpuUsage.UserTime - before).TotalSeconds, 0, 5);
        Assert.Equal(text.Length, lines.Sum(line => line.End - line.Start));
    }

    /// <summary>Pages are cut by counting the lines of ever shorter beginnings; each count goes on from the one before.</summary>
    [Fact]
    public void CountingAgreesWithTheLayoutWhateverWasCountedBefore()
    {
        const string text = "The <b>lantern</b> flickered.\nNobody—<size=60>not <i>one</i></size>—moved « ici » 说：“走吧！” "
            + "incomprehensibilities <color=red>again</color> and <sprite name=x> again, until dawn.";
        // A fixed seed gives the same 500 cases in every run.
        var random = new Random(4);
        for (var i = 0; i < 500; i++)
        {
            var part = text[..random.Next(text.Length + 1)];
            // This changes the beginning itself, so the text no longer continues the one counted
            // before.
            if (random.Next(4) == 0)
                part = part.Replace("<b>", "");
            var width = random.Next(8) == 0 ? 200 : 420;
            var atMost = random.Next(1, 12);
            var lines = TextLayout.Create(part, Story, width).Lines.Count;
            // Counting stops one past the limit: 12 lines with a limit of 5 give 6, which is
            // enough to know that the text is too long.
            Assert.Equal(Math.Min(atMost + 1, lines), TextLayout.CountLines(part, Story, width, atMost));
        }
    }
}
