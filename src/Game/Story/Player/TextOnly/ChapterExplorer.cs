using Quorvel.UserData;

/// <summary>What a chapter does to its readers, whatever they pick.</summary>
/// <param name="Readings">How often it was played.</param>
/// <param name="UnreachedLines">Lines that no reader can come to. One that might is not among them.</param>
/// <param name="EndlessLine">The line at which a reading stopped for good; 0 when every one reached the chapter's end.</param>
public sealed record ChapterReport(int Readings, IReadOnlyList<int> UnreachedLines, int EndlessLine);

/// <summary>
/// Plays a chapter without a screen until every option of every choice has been taken. Where conditions stand on the way, the reader
/// brings from earlier chapters what they ask for.
/// </summary>
public sealed class ChapterExplorer(TextStoryDisplay display)
{
    private const int MaxReadings = 500;

    /// <summary>What is offered depends on several choices together, so a few more readings than there are options pay.</summary>
    private const int ReadingsWithoutNews = 5;

    private readonly Dictionary<(string Tag, string? Letter), int> picks = [];
    private readonly HashSet<int> reached = [];
    private int readings;

    /// <param name="brought">What the chapters before have set, whatever to.</param>
    public ChapterReport Explore(string storyCode, int chapterIndex, string script, IReadOnlySet<string>? brought = null)
    {
        picks.Clear();
        reached.Clear();
        readings = 0;
        var endless = 0;
        display.Pick = PickRarest;
        for (var withoutNews = 0; withoutNews < ReadingsWithoutNews && readings < MaxReadings;)
        {
            var known = (reached.Count, picks.Count);
            if (!Read([]))
                return Stopped();
            withoutNews = known == (reached.Count, picks.Count) ? withoutNews + 1 : 0;
        }

        var ways = new ChapterWays(ANTLRManager.GetRootLineGroupStory()!, isFirstChapter: chapterIndex == 1);
        var unreached = ways.Lines.Except(reached).Order().ToList();
        var impossible = unreached.FindAll(line => ways.IsOpen(line) || ways.Solve(line) is null);
        var possible = unreached.Except(impossible).ToList();
        if (chapterIndex == 1)
        {
            // Nothing comes from before: who has taken every way has seen all there is.
            if (possible.Count > 0 && !ways.AsksForMoreThanAttributes && ReadAllWays())
                impossible = [.. unreached.Except(reached)];
        }
        else
            for (var known = -1; known < reached.Count && readings < MaxReadings;)
            {
                known = reached.Count;
                foreach (var line in possible)
                    if (!reached.Contains(line) && !Read(ways.Solve(line)!))
                        return Stopped();
            }
        return endless > 0 ? Stopped() : new ChapterReport(readings, impossible, EndlessLine: 0);

        ChapterReport Stopped() => new(readings, [], endless);

        bool Read(Dictionary<string, StoryFact> facts)
        {
            readings++;
            display.Transcript.Clear();
            display.Worn.Clear();
            var director = StoryDirector.Instance;
            (director.StoryCode, director.ChapterIndex) = (storyCode, chapterIndex);
            PlayerDataManager.Instance.Init(new PlayerModel());
            director.SDM.InitCurStoryChapter(storyCode, chapterIndex);
            if (facts.Count > 0 || brought?.Count > 0)
                Bring(facts, brought ?? new HashSet<string>(), PlayerDataManager.Instance.GetStoryDetail(storyCode)!);
            director.RunChapter(script, line => reached.Add(line.TextLineCount));
            if (!director.IsEnding())
                endless = director.ScriptInterpreter.CurLineComp?.TextLineCount ?? 1;
            return endless == 0;
        }

        // False when there are too many.
        bool ReadAllWays()
        {
            var way = new List<(int Options, int Picked)>();
            while (readings < MaxReadings)
            {
                var step = 0;
                display.Pick = (_, options) =>
                {
                    if (step == way.Count)
                        way.Add((options.Count, 0));
                    return way[step++].Picked;
                };
                if (!Read([]))
                    return false;
                while (way.Count > 0 && way[^1].Picked == way[^1].Options - 1)
                    way.RemoveAt(way.Count - 1);
                if (way.Count == 0)
                    return true;
                way[^1] = way[^1] with { Picked = way[^1].Picked + 1 };
            }
            return false;
        }
    }

    private void Bring(Dictionary<string, StoryFact> facts, IReadOnlySet<string> values, DetailStoryData story)
    {
        if (!story.Chapters.TryGetValue(1, out var before))
            story.Chapters[1] = before = new ChapterData { Index = 1 };
        foreach (var name in values.Where(name => !facts.ContainsKey(name)))
            before.Attributes[name] = new AttributeData { Key = name };
        foreach (var (name, fact) in facts)
            switch (name.Split(' '))
            {
                case [CommandConstants.IS_WEARING, var clothes] when fact.IsThere:
                    display.Worn.Add(clothes);
                    break;
                case [CommandConstants.HAS_INVENTORY or CommandConstants.HAS_IDEABOARD, var item]:
                    story.StoryItems[item] = new StoryItem { ItemId = item, ItemProgress = fact.IsThere ? 1 : 0 };
                    break;
                case [CommandConstants.INVENTORY_COUNT]:
                    for (var i = 1; i <= fact.Number; i++)
                        story.StoryItems[$"item {i}"] = new StoryItem { ItemId = $"item {i}", ItemProgress = 1 };
                    break;
                case [CommandConstants.GENDER, var character]:
                    story.GenderChoices[character] = new GenderChoice { Name = character, Gender = fact.Text ?? "" };
                    break;
                case [_] when fact.IsThere:
                    before.Attributes[name] = string.IsNullOrEmpty(fact.Text)
                        ? new AttributeData { Key = name, LongVal = fact.Number }
                        : new AttributeData { Key = name, ValType = EValueType.String, StrVal = fact.Text };
                    break;
            }
    }

    private int PickRarest(string tag, IReadOnlyList<LineOption> options)
    {
        var rarest = options.MinBy(option => picks.GetValueOrDefault((tag, option.ChoiceLetter)))!;
        var key = (tag, rarest.ChoiceLetter);
        picks[key] = picks.GetValueOrDefault(key) + 1;
        return options.TakeWhile(option => option != rarest).Count();
    }
}
