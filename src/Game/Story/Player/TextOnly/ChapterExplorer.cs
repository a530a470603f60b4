using Quorvel.UserData;

using System.Globalization;
using System.Text.RegularExpressions;

/// <summary>What a chapter does to its readers, whatever they pick.</summary>
/// <param name="Readings">How often it was played.</param>
/// <param name="UnreachedLines">Lines that no reading came to.</param>
/// <param name="EndlessLine">The line at which a reading stopped for good; 0 when every one reached the chapter's end.</param>
public sealed record ChapterReport(int Readings, IReadOnlyList<int> UnreachedLines, int EndlessLine);

/// <summary>Plays a chapter without a screen until every option of every choice has been taken.</summary>
public sealed partial class ChapterExplorer(TextStoryDisplay display)
{
    private const int MaxReadings = 500;

    /// <summary>Conditions look at several choices together, so a few more readings than there are options pay.</summary>
    private const int ReadingsWithoutNews = 10;

    private readonly Dictionary<(string Tag, string? Letter), int> picks = [];
    private readonly HashSet<LineComponent> reached = [];

    public ChapterReport Explore(string storyCode, int chapterIndex, string script)
    {
        picks.Clear();
        var reachedLines = new HashSet<int>();
        display.Pick = PickRarest;
        var readings = 0;
        for (var withoutNews = 0; withoutNews < ReadingsWithoutNews && readings < MaxReadings; readings++)
        {
            var known = (reachedLines.Count, picks.Count);
            if (Read(storyCode, chapterIndex, script, new Random(readings)) is { } last)
                return new ChapterReport(readings + 1, [], last.TextLineCount);
            reachedLines.UnionWith(reached.Select(line => line.TextLineCount));
            withoutNews = known == (reachedLines.Count, picks.Count) ? withoutNews + 1 : 0;
        }
        var all = new HashSet<int>();
        Collect(ANTLRManager.GetRootLineGroupStory(), all);
        return new ChapterReport(readings, [.. all.Except(reachedLines).Order()], EndlessLine: 0);
    }

    /// <returns>The line at which the reading stopped short of the chapter's end.</returns>
    private LineComponent? Read(string storyCode, int chapterIndex, string script, Random chance)
    {
        reached.Clear();
        display.Transcript.Clear();
        var director = StoryDirector.Instance;
        (director.StoryCode, director.ChapterIndex) = (storyCode, chapterIndex);
        PlayerDataManager.Instance.Init(new PlayerModel());
        director.SDM.InitCurStoryChapter(storyCode, chapterIndex);
        if (chapterIndex > 1)
            PlayerDataManager.Instance.GetStoryDetail(storyCode)!.Chapters[1] = new ChapterData { Index = 1, Attributes = Suppose(script, chance) };
        director.RunChapter(script, line => reached.Add(line));
        return director.IsEnding() ? null : director.ScriptInterpreter.CurLineComp;
    }

    /// <summary>What the reader may bring from earlier chapters: some of what this one asks for, about as much as it asks.</summary>
    private static Dictionary<string, AttributeData> Suppose(string script, Random chance)
    {
        var attributes = new Dictionary<string, AttributeData>();
        foreach (Match test in Tests().Matches(script))
        {
            var (name, value) = (test.Groups[1].Value + test.Groups[3].Value, test.Groups[2].Value);
            if (chance.Next(2) == 0)
                attributes[name] = long.TryParse(value, CultureInfo.InvariantCulture, out var number) || value == ""
                    ? new AttributeData { Key = name, LongVal = number + chance.Next(-1, 2) }
                    : new AttributeData { Key = name, ValType = EValueType.String, StrVal = value };
        }
        return attributes;
    }

    private int PickRarest(string tag, IReadOnlyList<LineOption> options)
    {
        var rarest = options.MinBy(option => picks.GetValueOrDefault((tag, option.ChoiceLetter)))!;
        var key = (tag, rarest.ChoiceLetter);
        picks[key] = picks.GetValueOrDefault(key) + 1;
        return options.TakeWhile(option => option != rarest).Count();
    }

    private static void Collect(LineComponent? node, HashSet<int> lines)
    {
        if (node is LineGroup group)
            group.LineChildrenLogic.ForEach(child => Collect(child, lines));
        else if (node is not null)
            lines.Add(node.TextLineCount);
    }

    // "Courage >= 3" and "HasItem key".
    [GeneratedRegex(@"(\w+)\s*[<>=]=?\s*(\w+)|(?<=HasItem\s+)(\w+)")]
    private static partial Regex Tests();
}
