using System.Text.RegularExpressions;
using Fablet.Grammar;
using Quorvel.Config;

namespace Fablet.Content;

/// <summary>
/// Names in a chapter that lead nowhere: a face or a coat that isn't drawn, an effect that isn't there, a price in money that nobody has, a
/// value that no chapter sets, a tag that remembers two things as one. The game would go on without a word.
/// </summary>
/// <param name="script">Without remarks.</param>
internal sealed partial class ChapterNames(StoryFiles files, string script, ReaderValues values)
{
    private readonly List<ChapterLine> lines = [.. ChapterLine.Of(script)];
    private readonly ChapterPeople people = new(files, script, values);
    private readonly ChapterTags tags = new(files, script);

    public IEnumerable<ScriptFault> FindFaults() =>
        from line in lines
        from fault in FaultsOf(line).Concat(TextTags.FaultsOf(line.Text, files.Has)).Concat(values.FaultsOfText(line.Text))
        select line.At(fault.Place, fault.Advice);

    /// <summary>What may be meant.</summary>
    public IEnumerable<ScriptFault> FindDoubts() => ReadOtherwise.LostScreens(lines).Concat(ReadOtherwise.UnseenQuestions(lines))
        .Concat(ReadOtherwise.LinesAboveLooks(lines)).Concat(ReadOtherwise.LinesWithoutView(lines)).Concat(PageText.LostTitles(lines)).Concat(
        from line in lines
        from doubt in (line.IsPage ? PageText.DoubtsOf(line.Text)
                : ReadOtherwise.DoubtsOf(line.Text).Concat(DoubtsOfTutorial(line.Text)).Concat(DoubtsOfClue(line.Text)).Concat(DoubtsOfThing(line.Text)).Concat(ChapterTags.DoubtsOf(line.Text)))
            .Concat(TextTags.DoubtsOf(line.Text)).Concat(people.DoubtsOf(line.Text)).Concat(values.DoubtsOf(line.Text))
        select line.At(doubt.Place, doubt.Advice));

    private IEnumerable<(Capture Place, string Advice)> FaultsOf(ChapterLine line) =>
        line.IsPage ? []
        : line.IsStatement ? FaultsOfStatement(line.Text).Concat(NamedFiles.FaultsOf(line.Text, files)).Concat(people.FaultsOf(line.Text))
            .Concat(values.FaultsOf(line.Text)).Concat(tags.FaultsOf(line.Text)).Concat(FaultsOfTitle(line.Text))
        : people.FaultsOfSpeech(line.Text).Concat(FaultsOfTitle(line.Text));

    private IEnumerable<(Capture Place, string Advice)> FaultsOfStatement(string statement)
    {
        foreach (Match price in Price().Matches(statement))
            if (price.Groups[1].Value != CommandConstants.DIAMOND)
                yield return (price.Groups[1], $"There is no money called {price.Groups[1].Value}: the option would be free. Readers pay with Diamond.");
        if (Search().Match(statement) is { Success: true } search && WrongSearch(search.Groups[1].Value) is { } lacking)
            yield return (search, lacking);
        if (Open().Match(statement) is { Success: true } open)
            yield return (open, "This bracket has no end: readers would see it as text, and it would do nothing.");
        if (Joined().Match(statement) is { Success: true } joined)
            yield return (joined, $"{joined.Value} would belong to the condition before it. Between them stands a \"|\", as in \"(LockWhen Keys < 1|Tip It is locked.)\".");
        foreach (Match thing in StoryThing().Matches(statement))
            if (thing.Groups["name"] is var item && !HasThing(item.Value))
                yield return (item, $"Stories/StoryConfig/{files.Code}.config.json has no thing called {item.Value}.");
    }

    private bool HasThing(string name) => SettingsOf(name).Length > 0;

    /// <summary>Empty when there is no such thing, nor an attribute beside options.</summary>
    private string SettingsOf(string thing) => Regex.Match(files.Settings, $$"""\{[^{}]*"_(?:id|Type)"\s*:\s*"{{Regex.Escape(thing)}}"[^{}]*""").Value;

    private IEnumerable<(Capture Place, string Advice)> DoubtsOfTutorial(string line)
    {
        if (Tutorial().Match(line) is { Success: true } tutorial && !BottomMenu().IsMatch(files.Settings))
            yield return (tutorial, $"Readers pass this by: it explains the bottom menu, and the story has none. \"_ShowBottomMenu\": true in Stories/StoryConfig/{files.Code}.config.json gives it one.");
    }

    private IEnumerable<(Capture Place, string Advice)> DoubtsOfClue(string statement)
    {
        var clue = Clue().Match(statement).Groups["name"];
        if (clue.Success && HasThing(clue.Value) && !files.Below(ResourcesRoute.IdeaBoard(files.Code, "")).Any(board => files.TextOf(board).Contains($"Id=\"{clue.Value}\"")))
            yield return (clue, $"Readers won't find it on their board: nothing in Stories/Prefab/{files.Code}/ has a cell with Id=\"{clue.Value}\".");
    }

    private IEnumerable<(Capture Place, string Advice)> DoubtsOfThing(string statement)
    {
        if (GivenThing().Match(statement) is not { Success: true } given || !HasThing(given.Groups["name"].Value))
            yield break;
        var (name, step) = (given.Groups["name"], given.Groups["step"].Value);
        var table = $"Localization{files.Code}/Localization_{files.Code}0";
        var texts = files.TableOf(table).Rows.Select(static row => row.Cells[0]).ToHashSet();
        foreach (var text in (string[])[$"{name.Value}_{step}", $"{name.Value}_Des_{step}"])
            if (!texts.Contains(text))
                yield return (name, $"Config/{table}.csv has no text {text}: readers would see that.");
        var pictures = PicturesOf(name.Value).ToList();
        if (pictures.Count == 0)
            yield return (name, $"It has no picture: \"_iconList\": [\"{name.Value}\"] in Stories/StoryConfig/{files.Code}.config.json names one of Stories/Sprites/{files.Code}/InventoryItem/.");
        foreach (var picture in pictures.Select(picture => ResourcesRoute.InventoryItemSprite(files.Code, picture)).Where(picture => !files.Has(picture)).Distinct())
            yield return (name, $"There is no {picture}.svg.");
    }

    /// <summary>One for each step of a thing.</summary>
    private IEnumerable<string> PicturesOf(string thing) => PictureList().Match(SettingsOf(thing)).Groups["name"].Captures.Select(static name => name.Value);

    private IEnumerable<(Capture Place, string Advice)> FaultsOfTitle(string line)
    {
        if (TranslatedName().Match(line).Groups[1] is not { Success: true } name)
            yield break;
        var texts = files.TableOf("LocalizationOthers/Localization_Others").Rows.Select(static row => row.Cells[0]).ToHashSet();
        if (!texts.Contains(name.Value))
            yield return (name, $"Config/LocalizationOthers/Localization_Others.csv has no name {name.Value}: readers would see that.{Faults.Meant(name.Value, texts)}");
    }

    private string? WrongSearch(string game)
    {
        var table = files.TableOf("MiniGame/SearchGame");
        var columns = table.Columns.ToList();
        if (table.Rows.FirstOrDefault(row => $"SearchGame_{row.Cells[0]}" == game).Cells is not { } row)
            return $"No search is called {game}: readers would pass by it. SearchGame_2 is row 2 of Config/MiniGame/SearchGame.csv.";
        var room = Cell("PrefabName");
        if (!files.Has($"MiniGame/{files.Code}/{room}"))
            return $"There is no MiniGame/{files.Code}/{room}.xml, the room of row {row[0]} in Config/MiniGame/SearchGame.csv.";
        var pictures = Cell("AnalysisTextures").Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(picture => ResourcesRoute.MiniGameSprite(files.Code, picture));
        return pictures.FirstOrDefault(picture => !files.Has(picture)) is { } missing ? $"There is no {missing}.svg to look at closely." : null;

        string Cell(string column) => columns.IndexOf(column) is >= 0 and var place ? row[place].Trim() : "";
    }

    /// <summary>Behind who speaks or sends a picture: a name that languages have different words for.</summary>
    [GeneratedRegex(@"^(?:\*Send\w+\s+)?[\w.-]+\s*(?:\{[^}]*\})?\s*\[(NAME_[^\]]*)\]")]
    private static partial Regex TranslatedName();

    [GeneratedRegex(@"^\*Open(?:Inventory|IdeaBoard)TutorialStep\d")]
    private static partial Regex Tutorial();

    [GeneratedRegex(@"^\*(?:AddIdeaBoardItem\s+(?<name>[\w.-]+)|OpenIdeaBoard\b.*\bUnlockWhen\s+(?<name>\w+)_[A-Z])")]
    private static partial Regex Clue();

    [GeneratedRegex(@"^\*Add(?:Inventory|IdeaBoard)Item\s+(?<name>[\w.-]+)\s+(?<step>\d+)")]
    private static partial Regex GivenThing();

    [GeneratedRegex(@"""_iconList""\s*:\s*\[(?:\s*""(?<name>[^""]*)""\s*,?)*")]
    private static partial Regex PictureList();

    [GeneratedRegex(@"""_ShowBottomMenu""\s*:\s*true")]
    private static partial Regex BottomMenu();

    [GeneratedRegex(@"^\*StartPlayMiniGame\s+(\S+)")]
    private static partial Regex Search();

    [GeneratedRegex(@"(?<=^[A-N]\..*)\((?:Cost|HideWhen|LockWhen|ItemFile|File) [^)]*$")]
    private static partial Regex Open();

    /// <summary>The next parameter of an option, behind a condition that nothing ends.</summary>
    [GeneratedRegex(@"(?<=^[A-N]\..*[(|]\s*(?:HideWhen|LockWhen)\s[^()|]*\s)(?:Cost|HideWhen|LockWhen|Tip|ItemFile|File|ShowIcon)(?=\s)")]
    private static partial Regex Joined();

    /// <summary>In the brackets of an option or a command; somebody may also say such a thing.</summary>
    [GeneratedRegex(@"(?<=\((?:[^()]*\|)?\s*)Cost\s+(\w+)\s+\d")]
    private static partial Regex Price();

    /// <summary>What the inventory or the idea board holds is described in the story's settings, as are the attributes beside options.</summary>
    [GeneratedRegex(@"(?:^\*(?:(?:Add|Remove)InventoryItem|AddIdeaBoardItem|OpenInventory)\s+|^\*StartChoice.*[(|]\s*Item\s+|^[A-N]\..*[(|]\s*ShowIcon\s+|\bHas(?:Inventory|IdeaBoard)\s+)(?<name>[\w.-]+)"
        + @"|^\*OpenIdeaBoard\b.*\bUnlockWhen\s+(?<name>\w+)_[A-Z]\w*")]
    private static partial Regex StoryThing();
}
