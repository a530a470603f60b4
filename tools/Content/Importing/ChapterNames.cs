using System.Text.RegularExpressions;
using Fablet.Engine;
using Fablet.Grammar;
using Quorvel.Config;

namespace Fablet.Content;

/// <summary>
/// Names in a chapter that lead nowhere: a face or a coat that isn't drawn, an effect that isn't there, a price in money that nobody has, a
/// value that no chapter sets, a tag that remembers two things as one. The game would go on without a word.
/// </summary>
/// <param name="others">Everything else that can be loaded.</param>
/// <param name="values">What the chapters remember of their readers.</param>
/// <param name="settled">Of these, what some chapter sets or asks for. The others are only added to.</param>
internal sealed partial class ChapterNames(string code, IReadOnlyDictionary<string, List<Asset>> others, IReadOnlySet<string> values, IReadOnlySet<string> settled)
{
    /// <summary>Texts that begin so are about a character.</summary>
    private static readonly string[] CharacterTexts = ["FirstName", "LastName", CommandConstants.CUSTOM_NAME, CommandConstants.GENDER_KEY];

    /// <summary>They have no figure, or not by this name.</summary>
    private static readonly string[] Voices = [CommandConstants.MC, "Narrator", "Tutorial"];

    private static readonly string[] KindsOfTags = ["Tag", "Choice", "If", "Condition", "Attr", "Item", "Idea", "Pic", "Game", "Loop"];

    /// <summary>Those who only speak are listed there.</summary>
    private readonly string settings = others.GetValueOrDefault($"Stories/StoryConfig/{code}.config")?[0].Source.Text ?? "";

    /// <summary>Of each figure, what its pieces are called.</summary>
    private readonly ILookup<string, string> figures = others.Keys
        .Where(path => path.StartsWith($"Stories/Sprites/{code}/{code}_") || path.StartsWith($"Stories/CharacterConfig/{code}/{code}_"))
        .Select(path => path.Split('/')).ToLookup(path => path[3].Split('.')[0][(code.Length + 1)..], static path => path[^1]);

    /// <summary>Told once, not at each of their lines.</summary>
    private readonly HashSet<string> strangers = [];

    /// <summary>By who speaks with them.</summary>
    private ILookup<string, string> bodies = Array.Empty<string>().ToLookup(static name => name);

    /// <summary>All that some chapter sets or adds to.</summary>
    public static IReadOnlySet<string> ValuesOf(IEnumerable<SourceFile> chapters) =>
        chapters.SelectMany(static chapter => SetValue().Matches(chapter.Text)).Select(static match => match.Groups[1].Value).ToHashSet();

    /// <summary>All that some chapter sets or asks for.</summary>
    public static IReadOnlySet<string> SettledValuesOf(IEnumerable<SourceFile> chapters) => chapters.SelectMany(static chapter => ValuesAsked(chapter.Text)
        .Concat(Owned().Matches(chapter.Text).Select(static match => match.Groups[1].Value))
        .Concat(SetValue().Matches(chapter.Text).Where(static match => !AddedValue().IsMatch(match.Value)).Select(static match => match.Groups[1].Value))
        .Concat(Folded().Matches(chapter.Text).SelectMany(static match => match.Groups[1].Captures).Select(static value => value.Value))).ToHashSet();

    /// <summary>All that the texts and conditions of a chapter ask for.</summary>
    public static IEnumerable<string> ValuesAsked(string script) =>
        Placeholder().Matches(script).Concat(Compared().Matches(script)).Select(static match => match.Groups[1].Value);

    /// <returns>Place and advice.</returns>
    public IEnumerable<ScriptFault> Check(string script)
    {
        bodies = Body().Matches(script).ToLookup(static change => change.Groups[1].Value, static change => change.Groups[2].Value);
        var tags = new HashSet<string>();
        var (line, isPage, piece) = (0, false, "");
        var (wearer, part, place) = ("", "", "");
        foreach (var text in script.Split('\n'))
        {
            line++;
            if (Page().Match(text) is { Success: true } page)
                isPage = page.Groups[1].Value == "Add";
            foreach (var (name, advice) in isPage ? FaultsOfText(text) : FaultsOf(text).Concat(FaultsOfText(text)))
                yield return new ScriptFault(line, name.Index + 1, advice);
            if (isPage)
                continue;
            if (Piece().Match(text) is { Success: true } border)
                piece = border.Groups[1].Value;
            if (Wardrobe().Match(text) is { Success: true } wardrobe)
                (wearer, part, place) = (wardrobe.Groups["who"] is { Success: true } who ? who.Value : wearer, wardrobe.Groups["part"].Value, wardrobe.Groups["place"].Value);
            else if (part != "" && Offered().Match(text).Groups[1] is { Success: true } offered)
                foreach (Match look in LookPart().Matches(text, offered.Index))
                    if (WrongOffer(wearer, part, place, look) is { } undrawn)
                        yield return new ScriptFault(line, look.Groups[2].Index + 1, undrawn);
            if (Tag().Match(text) is not { Success: true } tag)
                continue;
            var words = tag.Groups[1].Value.Split('_');
            var first = words[0];
            if (words.Length > 1 && words[1] != code && others.ContainsKey($"Stories/StoryConfig/{words[1]}.config"))
                yield return new ScriptFault(line, tag.Groups[1].Index + 1, $"This tag belongs to {words[1]}. Here it is \"#{string.Join('_', [first, code, .. words[2..]])}\".");
            if (!KindsOfTags.Contains(first) && Spelling.Closest(first, KindsOfTags) is { } kind)
                yield return new ScriptFault(line, tag.Groups[1].Index + 1, $"There are no tags \"#{first}_…\". Did you mean \"#{kind}{tag.Groups[1].Value[first.Length..]}\"?");
            if (!tags.Add(tag.Groups[1].Value))
                yield return new ScriptFault(line, tag.Groups[1].Index + 1, $"The tag {tag.Groups[1].Value} stands here for the second time: the reader's first pick or gift would count for both.");
            if (first == "Tag" && piece != "" && OpenedPiece().Matches(script).Count(opening => opening.Groups[1].Value == piece) > 1)
                yield return new ScriptFault(line, tag.Groups[1].Index + 1, $"{piece} is read in several places, and this tag would lead readers back to the first. Write one below each \"*OpenInsertOption {piece}\" instead.");
        }
    }

    /// <summary>What may be meant.</summary>
    public IEnumerable<ScriptFault> Doubts(string script) => NewValues(script).Concat(ScreensLost(script)).Concat(
        from line in script.Split('\n').Index()
        from doubt in TextTags.DoubtsOf(line.Item).Concat(LikeOthers(line.Item)).Concat(Surprises(line.Item))
        select new ScriptFault(line.Index + 1, doubt.Place.Index + 1, doubt.Advice));

    /// <summary>Who has a name, a gender or another body needs no figure.</summary>
    private IEnumerable<(Capture Place, string Advice)> LikeOthers(string text) =>
        from person in Person().Matches(text)
        let name = person.Groups["name"]
        where figures.Count > 0 && OwnPiecesOf(name.Value).Count == 0 && !NeedsNoPieces(name.Value)
        let meant = Spelling.Closest(name.Value, figures.Select(static figure => figure.Key).Where(HasPieces).Append(CommandConstants.MC))
        where meant is not null
        select ((Capture)name, $"Is {name.Value} somebody else than {meant}?");

    /// <summary>What readers see, or don't, whatever the line looks like.</summary>
    private static IEnumerable<(Capture Place, string Advice)> Surprises(string text)
    {
        if (PopupTitle().Match(text).Groups[1] is { Success: true } title)
            yield return (title, "Only an achievement shows its title: \"Type Achievement\".");
        if (NoticePart().Match(text).Groups[1] is { Success: true } part)
            yield return (part, "Readers get a notice only with a picture: \"ShowIcon heart\".");
        if (SpokenRemark().Match(text) is { Success: true } remark)
            yield return (remark, "Readers will see this, too: a remark stands on a line of its own.");
    }

    /// <summary>Values that are only added to and look like others: a later chapter may ask for them.</summary>
    private IEnumerable<ScriptFault> NewValues(string script) =>
        from line in script.Split('\n').Index()
        let added = AddedValue().Match(line.Item).Groups[1]
        where added.Success && !settled.Contains(added.Value)
        let meant = Spelling.Closest(added.Value, settled)
        where meant is not null
        select new ScriptFault(line.Index + 1, added.Index + 1,
            $"No chapter sets {added.Value} or asks for it. Did you mean {meant}? A new value begins with \"*SetAttribute {added.Value} 0\".");

    /// <summary>After a call within a chat the story goes on in the room.</summary>
    private static IEnumerable<ScriptFault> ScreensLost(string script)
    {
        var open = new Stack<(int Line, string Beginning)>();
        ScriptFault? lost = null;
        foreach (var (index, line) in script.Split('\n').Index())
            if (OwnScreen().Match(line) is { Success: true } screen)
            {
                lost = null;
                if (screen.Groups[1].Value is "Add" or "Start")
                    open.Push((index + 1, screen.Value));
                else if (open.TryPop(out _) && open.TryPeek(out var around))
                    lost = new ScriptFault(index + 1, 1, $"\"{around.Beginning}\" of line {around.Line} ends here, too: what follows is read in the room. Begin it again below.");
            }
            else if (lost is { } doubt && Speech().IsMatch(line))
            {
                yield return doubt;
                lost = null;
            }
    }

    private IEnumerable<(Capture Name, string Advice)> FaultsOf(string text)
    {
        if (Speech().Match(text) is { Success: true } speech)
        {
            if (speech.Groups[3].Success && WrongFace(speech.Groups[1].Value, speech.Groups[3].Value) is { } advice)
                yield return (speech.Groups[3], advice);
            else if (!speech.Groups[2].Value.Contains("Invisible") && IsUnknown(speech.Groups[1].Value) && strangers.Add(speech.Groups[1].Value))
                yield return (speech.Groups[1], $"{NoFigure(speech.Groups[1].Value)} For a voice from somewhere write \"{speech.Groups[1].Value}{{DisplayMode Invisible}}: …\".");
        }
        if (TranslatedName().Match(text) is { Success: true } name && WrongName(name.Groups[1].Value) is { } nameless)
            yield return (name.Groups[1], nameless);
        foreach (var shown in text is ['*' or '#', ..] ? Figure().Matches(text).AsEnumerable() : [])
            if (shown.Groups["name"] is var figure && IsUnknown(figure.Value) && strangers.Add(figure.Value))
                yield return (figure, NoFigure(figure.Value));
            else if (shown.Groups["face"] is { Success: true } face && WrongFace(figure.Value, face.Value) is { } faceless)
                yield return (face, faceless);
        if (Caller().Match(text) is { Success: true } caller)
        {
            var face = caller.Groups[2].Success ? caller.Groups[2] : caller.Groups[1];
            string[] faces = text.StartsWith($"*{CommandConstants.ADD_PHONE_CALL} ", StringComparison.Ordinal) ? [face.Value, CommandConstants.MC] : [face.Value];
            foreach (var picture in faces.Select(name => ResourcesRoute.ChatAvatarSprite(code, name)).Where(picture => !IsThere(picture)))
                yield return (face, $"There is no {picture}.svg: an empty circle would call or write.");
        }
        foreach (Match price in Price().Matches(text))
            if (price.Groups[1].Value != CommandConstants.DIAMOND)
                yield return (price.Groups[1], $"There is no money called {price.Groups[1].Value}: the option would be free. Readers pay with Diamond.");
        if (Look().Match(text) is { Success: true } look)
            foreach (Match part in LookPart().Matches(text, look.Groups[2].Index))
                if (WrongPart(look.Groups[1].Value, part.Groups[1].Value, part.Groups[2].Value.TrimEnd()) is { } fault)
                    yield return (part.Groups[2], fault);
        // Most lines are what somebody says.
        if (text is ['*' or '#', ..] or [_, '.', ..])
            foreach (var missing in NamedFiles.Missing(text, code, IsThere)
                .Concat(NamedFiles.UnknownStates(text, code, others)).Concat(NamedFiles.UnknownItems(text, others)))
                yield return missing;
        if (Search().Match(text) is { Success: true } search && WrongSearch(search.Groups[1].Value) is { } lacking)
            yield return (search, lacking);
        if (Open().Match(text) is { Success: true } open)
            yield return (open, "This bracket has no end: readers would see it as text, and it would do nothing.");
        foreach (var value in Folded().Match(text).Groups[1].Captures.AsEnumerable())
            if (!values.Contains(value.Value))
                yield return (value, $"No chapter sets or adds to {value.Value}.{Faults.Meant(value.Value, values)}");
        if (Condition().IsMatch(text))
        {
            foreach (Match value in Compared().Matches(text))
                if (!values.Contains(value.Groups[1].Value))
                    yield return (value.Groups[1], $"No chapter sets or adds to {value.Groups[1].Value}.{Faults.Meant(value.Groups[1].Value, values)}");
            foreach (Match clothes in Worn().Matches(text))
                if (WrongPart(CommandConstants.MC, "Outfit", clothes.Groups[1].Value) is { } unknown)
                    yield return (clothes.Groups[1], unknown);
            foreach (Match trait in Trait().Matches(text))
            {
                string[] known = trait.Groups[1].Value == CommandConstants.RACE ? CommandConstants.RACE_LETTRT : [CommandConstants.MALE, CommandConstants.FEMALE];
                if (!known.Contains(trait.Groups[2].Value))
                    yield return (trait.Groups[2], $"No {trait.Groups[1].Value.ToLowerInvariant()} is called {trait.Groups[2].Value}, only {string.Join(", ", known)}.");
            }
            foreach (Match thing in Owned().Matches(text))
                if (!values.Contains(thing.Groups[1].Value))
                    yield return (thing.Groups[1], $"No reader ever gets {thing.Groups[1].Value}: \"*GainItem {thing.Groups[1].Value}\" would give it.{Faults.Meant(thing.Groups[1].Value, values)}");
        }
        foreach (Match thing in StoryThing().Matches(text))
            if (thing.Groups["name"] is var item && !settings.Contains($"\"{item.Value}\""))
                yield return (item, $"Stories/StoryConfig/{code}.config.json has no thing called {item.Value}.");
    }

    /// <summary>Of whatever readers see.</summary>
    private IEnumerable<(Capture Name, string Advice)> FaultsOfText(string text)
    {
        foreach (var fault in TextTags.FaultsOf(text, others.ContainsKey))
            yield return fault;
        foreach (Match placeholder in Placeholder().Matches(text))
            if (!Array.Exists(CharacterTexts, placeholder.Groups[1].Value.StartsWith) && !values.Contains(placeholder.Groups[1].Value))
                yield return (placeholder.Groups[1], $"Nothing is called {placeholder.Groups[1].Value}: the text would have a gap here.");
    }

    private string? WrongSearch(string game)
    {
        var table = TableOf("MiniGame/SearchGame");
        var columns = table.Columns.ToList();
        if (table.Rows.FirstOrDefault(row => $"SearchGame_{row.Cells[0]}" == game).Cells is not { } row)
            return $"No search is called {game}: readers would pass by it. SearchGame_2 is row 2 of Config/MiniGame/SearchGame.csv.";
        var room = Cell("PrefabName");
        if (!others.ContainsKey($"MiniGame/{code}/{room}"))
            return $"There is no MiniGame/{code}/{room}.xml, the room of row {row[0]} in Config/MiniGame/SearchGame.csv.";
        var pictures = Cell("AnalysisTextures").Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(picture => ResourcesRoute.MiniGameSprite(code, picture));
        return pictures.FirstOrDefault(picture => !others.ContainsKey(picture)) is { } missing ? $"There is no {missing}.svg to look at closely." : null;

        string Cell(string column) => columns.IndexOf(column) is >= 0 and var place ? row[place].Trim() : "";
    }

    private string? WrongName(string id)
    {
        var texts = TableOf("LocalizationOthers/Localization_Others").Rows.Select(static row => row.Cells[0]).ToList();
        return texts.Contains(id) ? null
            : $"Config/LocalizationOthers/Localization_Others.csv has no name {id}: readers would see that.{Faults.Meant(id, texts)}";
    }

    private TableData TableOf(string name) =>
        others.GetValueOrDefault($"Config/{name}")?[0] is { } asset ? TableData.Read(asset.Bytes) : new TableData("", [], []);

    private bool IsUnknown(string speaker) =>
        figures.Count > 0 && !IsDrawn(speaker) && !NeedsNoPieces(speaker);

    private bool NeedsNoPieces(string speaker) => Voices.Contains(speaker) || IsAnimated(speaker) || settings.Contains($"\"{speaker}\"");

    /// <summary>Made as a whole; its faces are states.</summary>
    private bool IsAnimated(string speaker) => IsThere(ResourcesRoute.StatefulCharacter(code, speaker));

    /// <summary>To be drawn takes pieces, and the file that says what somebody wears.</summary>
    private bool IsDrawn(string speaker) => HasPieces(speaker) && PiecesOf(speaker).Exists(IsLook);

    private bool HasPieces(string speaker) => PiecesOf(speaker).Exists(static piece => !IsLook(piece));

    private static bool IsLook(string piece) => piece.EndsWith(".cfg", StringComparison.Ordinal);

    private string NoFigure(string speaker) => HasPieces(speaker) ? $"There is no Stories/CharacterConfig/{code}/{code}_{speaker}.cfg.json, which says what {speaker} wears."
        : $"There is no figure for {speaker} in Stories/Sprites/{code}/{code}_{speaker}.{Faults.Meant(speaker, figures.Select(static figure => figure.Key).Where(HasPieces))}";

    private string? WrongFace(string speaker, string face)
    {
        var pieces = PiecesOf(speaker);
        if (!IsDrawn(speaker))
        {
            if (IsAnimated(speaker))
                return null;
            // Who is never seen may smile all the same.
            var isNeverSeen = pieces.Exists(IsLook) && (speaker == CommandConstants.MC || settings.Contains($"\"{speaker}\""));
            return isNeverSeen || !strangers.Add(speaker) ? null : NoFigure(speaker);
        }
        string[] faces = [.. pieces.Where(static piece => piece.Contains("_face_")).Select(static piece => piece.Split('_')[^1]).Distinct()];
        return face.Contains(' ') || faces.Length == 0 || faces.Contains(face) ? null : $"{speaker} has no face called {face}, only {string.Join(", ", faces.Order())}.";
    }

    /// <param name="part">What the block offers, and where an accessory is worn.</param>
    private string? WrongOffer(string wearer, string part, string place, Match look)
    {
        var (kind, name) = (look.Groups[1].Value, look.Groups[2].Value.TrimEnd());
        if (kind != "File")
            return WrongPart(wearer, kind, name);
        return part switch
        {
            "Pet" => figures.Count == 0 || IsDrawn(wearer + name) ? null : NoFigure(wearer + name),
            "Accessory" => WrongPart(wearer, part, $"{place} {name}"),
            "WholeBody" or "Multi" => null,
            _ => WrongPart(wearer, part, name),
        };
    }

    private string? WrongPart(string character, string part, string name)
    {
        if (name.EndsWith("None", StringComparison.Ordinal) || PiecesOf(character) is not { Count: > 0 } pieces)
            return null;
        var isThere = part switch
        {
            // A short one may be a single piece.
            "Hair" => IsDrawnAs($"hair_{name}"),
            // Who is never seen may smile all the same.
            "Face" or "Emotion" when !pieces.Exists(static piece => piece.Contains("_face_")) => true,
            "Face" => pieces.Exists(piece => piece.StartsWith($"{name}_face_", StringComparison.Ordinal)),
            "Emotion" => pieces.Exists(piece => piece.EndsWith($"_face_{name}", StringComparison.Ordinal)),
            "Attach" => pieces.Exists(piece => piece.StartsWith($"item_{name}", StringComparison.Ordinal)),
            "Accessory" => name.Split(' ', StringSplitOptions.RemoveEmptyEntries) is not [var place, var file] || IsDrawnAs($"acc_{place.ToLowerInvariant()}_{file}"),
            _ => others.Any(other => other.Key.StartsWith($"Stories/CharacterConfig/{code}/{code}_{character}") && other.Value[0].Source.Text.Contains($"\"{name}\"")),
        };
        return isThere ? null : $"{character} has no {part.ToLowerInvariant()} called {name}.";

        bool IsDrawnAs(string start) => pieces.Exists(piece => piece == start || piece.StartsWith(start + "_", StringComparison.Ordinal));
    }

    /// <summary>With those of the bodies that somebody has in this chapter.</summary>
    private List<string> PiecesOf(string character) => [.. OwnPiecesOf(character), .. bodies[character].SelectMany(OwnPiecesOf)];

    /// <summary>Some figures have a name that goes on with what the reader chose: MC_F, and Petowl where a pet is on offer.</summary>
    private List<string> OwnPiecesOf(string character)
    {
        var start = values.Contains(character) ? character : character + "_";
        return [.. figures.Where(figure => figure.Key == character || figure.Key.StartsWith(start, StringComparison.Ordinal)).SelectMany(static pieces => pieces)];
    }

    /// <summary>These, too, may go on with what the reader chose.</summary>
    private bool IsThere(string path) => others.ContainsKey(path) || others.Keys.Any(other => other.StartsWith(path + "_", StringComparison.Ordinal));

    /// <summary>A speaker, how they stand there, and their face.</summary>
    [GeneratedRegex(@"^([A-Za-z]\w*)\s*(\{[^}]*\})?\s*(?:\[[^\]]*\])?\s*(?:\(([^):|]+)[^):]*\))?\s*(?:\|\s*\w+\s*)?:")]
    private static partial Regex Speech();

    /// <summary>Behind who speaks or sends a picture: a name that languages have different words for.</summary>
    [GeneratedRegex(@"^(?:\*Send\w+ )?\w+\s*(?:\{[^}]*\})?\s*\[(NAME_[^\]]*)\]")]
    private static partial Regex TranslatedName();

    /// <summary>Letters and articles are texts, whatever their lines look like.</summary>
    [GeneratedRegex(@"^\*(Add|Remove)(?:Letter|Article)\b")]
    private static partial Regex Page();

    [GeneratedRegex(@"^\*ChangeBody\s+([\w-]+)\s+([\w-]+)", RegexOptions.Multiline)]
    private static partial Regex Body();

    /// <summary>Who is dressed, shown or lends their body.</summary>
    [GeneratedRegex(@"^\*(?:ChangeBody\s+\S+|ChangeAppearance|StartShowAppearance|StartLookChoice)\s+(?<name>[\w-]+)\s*(?:\(|$)|^\*ChangeDefaultEmotion\s+(?<name>[\w-]+)\s*\((?<face>\w+)\)"
        + @"|^#VideoCall(?:Top|Buttom)\s+\S+\s+(?<name>[\w-]+)|(?<=^\*(?:AddTV|ChangeTVScene)\b.*[(|]\s*)Char\s+(?<name>[\w-]+)")]
    private static partial Regex Figure();

    [GeneratedRegex(@"^\*StartPlayMiniGame (\S+)")]
    private static partial Regex Search();

    [GeneratedRegex(@"(?<=^[A-N]\..*)\((?:Cost|HideWhen|LockWhen|ItemFile|File) [^)]*$")]
    private static partial Regex Open();

    /// <summary>Who is on the phone, and the picture that stands there for them. Callers that nobody knows have one of the telephone, others one that the type names.</summary>
    [GeneratedRegex(@"^(?:#VideoCallTop\s+[\w.-]+\s+|\*AddPhoneCall\s+(?>(?:(?:In|Out|On)(?![\w.-])\s*)?)|\*Add(?:Tweet|Comment)\s+|\*AddChat\b[^(]*\(\s*(?!(?:Name|Type)\b))"
        + @"([\w.-]+)(?![^:]*Type\s+(?:Unknown|Custom_))(?:[^:]*\bAvatarName\s+([\w.-]+))?")]
    private static partial Regex Caller();

    /// <summary>In the brackets of an option or a command; somebody may also say such a thing.</summary>
    [GeneratedRegex(@"(?<=^(?:[A-N]\.|\*).*\((?:[^()]*\|)?\s*)Cost (\w+) \d")]
    private static partial Regex Price();

    [GeneratedRegex(@"^\*(?:ChangeAppearance|StartShowAppearance)\s+(\w+)\s*\(([^)]*)\)")]
    private static partial Regex Look();

    [GeneratedRegex(@"(?<=[(|])\s*(Face|Hair|Outfit|Accessory|Emotion|Attach|File)\s+([^|)]+)")]
    private static partial Regex LookPart();

    /// <summary>Whose looks are on offer, and which part of them.</summary>
    [GeneratedRegex(@"^\*(?:StartLookChoice\s+(?<who>[\w-]+)|Start(?<part>Face|Hair|Outfit|WholeBody|Multi|Pet)Choice\b|Start(?<part>Accessory)Choice\b[^(]*\(\s*(?<place>\w+)|End\w+Choice\b)")]
    private static partial Regex Wardrobe();

    /// <summary>What stands in the brackets of an option.</summary>
    [GeneratedRegex(@"^[A-N]\.[^(]*\(([^()]*)\)")]
    private static partial Regex Offered();

    [GeneratedRegex(@"\$\{([^}]*)\}")]
    private static partial Regex Placeholder();

    /// <summary>Lines in which values are compared; elsewhere such signs belong to a text.</summary>
    [GeneratedRegex(@"^\s*(?:\*(?:If|Elseif|ElseIf)\b|[A-N]\..*\()")]
    private static partial Regex Condition();

    /// <summary>In brackets: what an option says may hold such signs, too.</summary>
    [GeneratedRegex(@"(?<!\b(?:Gender|Race) )\b(?!(?:InventoryCount|IdeaBoardCount)\b)([A-Za-z]\w*) (?:[<>]=?|==) (?<=\([^()\n]*)")]
    private static partial Regex Compared();

    [GeneratedRegex(@"^\s*\*(?:(?:Set|Add|Sub)Attribute|StartLookChoice|GainItem|FoldAttributes\b[^\]\n]*\])\s+(\w+)", RegexOptions.Multiline)]
    private static partial Regex SetValue();

    [GeneratedRegex(@"^\s*\*(?:Add|Sub)Attribute\s+(\w+)")]
    private static partial Regex AddedValue();

    /// <summary>The values that are compared with each other.</summary>
    [GeneratedRegex(@"^\s*\*FoldAttributes\b[^\[\n]*\[(?:\s*(\w+)\s*,?)*\]", RegexOptions.Multiline)]
    private static partial Regex Folded();

    [GeneratedRegex(@"^\*(?:NameInput\s*\(\s*|(?:StartNameInput|StartGenderChoice|ChangeBody|AddComputerSearch)\s+)(?<name>\w+)|\b(?:Gender|Race)\s+(?<name>\w+)\s*=="
        + @"|[{<](?:FirstName|LastName|CustomName)_(?<name>\w+)|\{GenderKey_(?<name>[^_}]+)_")]
    private static partial Regex Person();

    [GeneratedRegex(@"^\*AddPopup\b(?!.*\bType\s+Achievement\b).*[(|]\s*(Title)\b")]
    private static partial Regex PopupTitle();

    [GeneratedRegex(@"^\*(?:Add|Sub)Attribute\b(?!.*\bShowIcon\b).*[(|]\s*(Show\w+|DisplayName)\b")]
    private static partial Regex NoticePart();

    /// <summary>Behind what somebody says, or an option. Behind a command nobody sees it.</summary>
    [GeneratedRegex(@"(?<=^\s*(?:[A-N]\.|\w[^:]*:).*\s)//(?=\s)")]
    private static partial Regex SpokenRemark();

    /// <summary>Where something begins or ends that is read on a screen or a page of its own.</summary>
    [GeneratedRegex(@"^\*(Add|Remove|Start|End)(?:Chat|PhoneCall|VideoCall|TV|SocialPlatform|ComputerSearch|Letter|Article|WriteLetter)\b")]
    private static partial Regex OwnScreen();

    [GeneratedRegex(@"\bIsWearing ([\w.-]+)")]
    private static partial Regex Worn();

    [GeneratedRegex(@"\b(Gender|Race)\s+[^=()]+==\s*(\w+)")]
    private static partial Regex Trait();

    [GeneratedRegex(@"\bHasItem (\w+)")]
    private static partial Regex Owned();

    /// <summary>What the inventory or the idea board holds is described in the story's settings, as are the attributes beside options.</summary>
    [GeneratedRegex(@"(?:^\s*\*(?:(?:Add|Remove)InventoryItem|AddIdeaBoardItem|OpenInventory)\s+|^\*StartChoice.*[(|]\s*Item\s+|^[A-N]\..*[(|]\s*ShowIcon\s+|\bHas(?:Inventory|IdeaBoard) )(?<name>\w+)"
        + @"|^\*OpenIdeaBoard\b.*\bUnlockWhen (?<name>\w+)_[A-Z]\w*")]
    private static partial Regex StoryThing();

    /// <summary>Of a choice on a line of its own, or behind what is added once.</summary>
    [GeneratedRegex(@"^(?:\*(?:Add|Sub|Send)\w+ .*)?#([\w.-]+)\s*$")]
    private static partial Regex Tag();

    /// <summary>Where a piece begins, with its name, or ends.</summary>
    [GeneratedRegex(@"^\*(?:StartInsertOption\s+([\w.-]+)|EndInsertOption\b)")]
    private static partial Regex Piece();

    [GeneratedRegex(@"^\*OpenInsertOption\s+([\w.-]+)", RegexOptions.Multiline)]
    private static partial Regex OpenedPiece();
}
