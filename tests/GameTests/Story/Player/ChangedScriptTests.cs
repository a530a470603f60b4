using System.Text.RegularExpressions;
using Quorvel.UserData;
using Server.Models.Data;

namespace Fablet.GameTests;

/// <summary>
/// Writers change chapters while people read them. Whoever returns goes on from the last tag that they passed, as if they had never left; from
/// then on the count leads to their place again. FABLET_EDITS has more of them, such as 2000 for each chapter.
/// </summary>
public sealed partial class ChangedScriptTests : IDisposable
{
    private static readonly int Returns = int.Parse(Environment.GetEnvironmentVariable("FABLET_EDITS") ?? "12");

    private readonly Chapter chapter = new();
    private readonly HashSet<(string, string)> paid = [];
    private Random random = new(1);
    private int added;

    private static StoryDirector Director => StoryDirector.Instance;

    public void Dispose() => chapter.Dispose();

    [Theory, MemberData(nameof(RandomReadersTests.Stories), MemberType = typeof(RandomReadersTests))]
    public void NobodySkipsATextOrAQuestionOrPaysTwice(string story)
    {
        ReadingScreen.UseContent();
        foreach (var (index, script) in RandomReadersTests.ReadChapters(story).Index())
        {
            random = new Random(index);
            chapter.Display.Pick = Pick;
            PlayerDataManager.Instance.Init(new PlayerModel());
            Director.SwitchChapter(story);
            Director.ChapterIndex = index + 1;
            Director.SDM.InitCurStoryChapter(story, index + 1);
            ReadWhileItChanges(script);
        }
    }

    private void ReadWhileItChanges(string script)
    {
        var lines = script.Split('\n').ToList();
        var longest = lines.Count + 100;
        var progress = Director.SDM;
        Read(lines, random.Next(1, 20));
        for (var i = 0; i < Returns; i++)
        {
            if (Director.IsEnding())
            {
                // Begun again: what was paid stays paid.
                PlayerDataManager.Instance.PostRestartChapter(Director.StoryCode, Director.ChapterIndex, isSave: false);
                progress.InitCurStoryChapter(Director.StoryCode, Director.ChapterIndex);
                Read(lines, random.Next(1, 20));
                continue;
            }
            var (place, tag, resets) = (Place(Director.ScriptInterpreter.CurLineComp), progress.CurChapterLastPositionTag, progress.CurChapter!.ResetTimes);
            var (before, wasMoved) = (lines.ToArray(), false);
            for (var edits = random.Next(3) == 0 ? random.Next(1, 5) : 0; edits > 0; edits--)
                wasMoved |= Change(lines, $"#{tag}", isTooLong: lines.Count > longest);
            var isChanged = !lines.SequenceEqual(before);
            // Some leave again at once.
            var (first, firstPlace) = Read(lines, random.Next(3) == 0 ? 0 : random.Next(1, 25));
            if (progress.CurChapter!.ResetTimes > resets)
                Assert.True(isChanged && (wasMoved || string.IsNullOrEmpty(tag)), $"{tag} is there, but the chapter began anew.");
            else if (isChanged)
                Assert.Equal($"#{tag}", first?.ToString());
            else if (place is not null && firstPlace is not null)
                Assert.Equal(place, firstPlace);
        }
    }

    /// <returns>The first node that ran in front of the reader, and the first text or question.</returns>
    private (LineComponent? Node, string? Place) Read(List<string> lines, int leaveAfter)
    {
        var (first, place) = ((LineComponent?)null, (string?)null);
        chapter.Display.Transcript.Clear();
        chapter.Display.LeaveAfter = leaveAfter;
        Director.RunChapter(string.Join('\n', lines), line => (first, place) = (first ?? line, place ?? Place(line)));
        return (first, place);
    }

    /// <summary>Null for what nobody reads or answers.</summary>
    private static string? Place(LineComponent? line) => line switch
    {
        LineDialogue => $"{line.TextLineCount} {line.Text}",
        LineGroupChoiceOptions options => options.LineGroupChoice.Tag,
        _ => null,
    };

    private int Pick(string tag, IReadOnlyList<LineOption> options)
    {
        var index = random.Next(options.Count);
        var (option, letter) = (options[index], options[index].ChoiceLetter!);
        if (option.CostAmount > 0 && !ANTLRUtility.HasMetFreeCondition(option))
        {
            // Free is what was paid, and nothing else.
            var isFree = Director.SDM.IsOptionsChosenBefore(tag, letter);
            Assert.Equal(isFree, !paid.Add((tag, letter)));
        }
        return index;
    }

    /// <summary>One line or choice is added, moved or taken out.</summary>
    /// <returns>Whether the tag went with it, or another way leads there now.</returns>
    private bool Change(List<string> lines, string tag, bool isTooLong)
    {
        var places = Enumerable.Range(0, lines.Count).Where(i => Speech().IsMatch(lines[i]) && !lines[i - 1].StartsWith("*Start") && !lines[i].Contains('$')).ToList();
        var place = places[random.Next(places.Count)];
        switch (isTooLong ? 3 : random.Next(4))
        {
            case 0:
                lines.Insert(place, $"Narrator: New {++added}");
                return false;
            case 1:
                lines.InsertRange(place, NewChoice());
                return false;
            case 2:
                lines.RemoveAt(place);
                return false;
            default:
                var start = lines.FindIndex(random.Next(lines.Count), static line => line.StartsWith("*StartChoice"));
                if (start < 0)
                    goto case 0;
                var end = EndOf(lines, start);
                var block = lines.GetRange(start, end - start + 1);
                lines.RemoveRange(start, block.Count);
                if (!isTooLong && random.Next(3) > 0)
                    lines.InsertRange(place < start ? place : place > end ? place - block.Count : start, block);
                return block.Contains(tag);
        }
    }

    private string[] NewChoice()
    {
        var number = ++added;
        return
        [
            random.Next(3) == 0 ? "*StartChoice (Loop A)" : "*StartChoice", "Narrator: Which?", $"#Choice_new_{number}",
            random.Next(2) == 0 ? "A. This (Cost Diamond 5)" : "A. This", random.Next(2) == 0 ? "B. That (Cost Diamond 5)" : "B. That",
            "A", .. Enumerable.Repeat($"Narrator: This {number}", random.Next(6)), "B", .. Enumerable.Repeat($"Narrator: That {number}", random.Next(6)), "*EndChoice",
        ];
    }

    private static int EndOf(List<string> lines, int start)
    {
        for (var (i, open) = (start, 0); ; i++)
        {
            open += lines[i].StartsWith("*StartChoice") ? 1 : lines[i].StartsWith("*EndChoice") ? -1 : 0;
            if (open == 0)
                return i;
        }
    }

    [GeneratedRegex(@"^\w+[^.:]*: ")]
    private static partial Regex Speech();
}
