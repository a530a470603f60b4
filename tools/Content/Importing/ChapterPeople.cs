using System.Text.RegularExpressions;
using Fablet.Grammar;
using Quorvel.Config;

namespace Fablet.Content;

/// <summary>Who appears in a chapter: their figures, faces and clothes, and the pictures that telephones have of them.</summary>
internal sealed partial class ChapterPeople(StoryFiles files, string script, ReaderValues values)
{
    /// <summary>Texts that begin so are about somebody.</summary>
    private static readonly string[] Texts = ["FirstName", "LastName", CommandConstants.CUSTOM_NAME, CommandConstants.GENDER_KEY];

    /// <summary>They have no figure, or not by this name.</summary>
    private static readonly string[] Voices = [CommandConstants.MC, CommandConstants.NARRATOR, CommandConstants.TUTORIAL];

    private static readonly string[] Genders = [CommandConstants.MALE, CommandConstants.FEMALE];

    /// <summary>Of each figure, what its pieces are called.</summary>
    private readonly ILookup<string, string> figures = files.Below($"Stories/Sprites/{files.Code}/{files.Code}_").Concat(files.Below(ClothesOf(files.Code, "")))
        .Select(static path => path.Split('/')).ToLookup(path => path[3].Split('.')[0][(files.Code.Length + 1)..], static path => path[^1]);

    /// <summary>By who speaks with them.</summary>
    private readonly ILookup<string, string> bodies = Body().Matches(script).ToLookup(static change => change.Groups[1].Value, static change => change.Groups[2].Value);

    private readonly Dictionary<string, Drawing> drawings = [];

    /// <summary>Told once, not at each of their lines.</summary>
    private readonly HashSet<string> strangers = [];

    /// <summary>A chat that names nobody is with the first who writes in it.</summary>
    private bool isChatWithNextWriter;

    /// <summary>Whose looks are on offer, which part of them, and where an accessory is worn.</summary>
    private (string Wearer, string Part, string Place) offer = ("", "", "");

    /// <summary>Whether a text such as "FirstName_Leo" is about somebody.</summary>
    public static bool IsAbout(string text) => Array.Exists(Texts, start => text.StartsWith(start, StringComparison.Ordinal));

    /// <returns>A speaker or a face that isn't drawn.</returns>
    public IEnumerable<(Capture Place, string Advice)> FaultsOfSpeech(string line)
    {
        if (Speech().Match(line) is not { Success: true } speech)
            yield break;
        var (speaker, face) = (speech.Groups[1], speech.Groups[3]);
        var name = InOneWord(speaker);
        if (isChatWithNextWriter && !Voices.Contains(name))
        {
            isChatWithNextWriter = false;
            foreach (var faceless in FaultsOfCaller(speaker, name))
                yield return faceless;
        }
        if (name != speaker.Value && !speech.Value.Contains('['))
        {
            if (strangers.Add(name))
                yield return (speaker, $"Readers would see the name {name}. What is told begins with \"Narrator:\"; a name of several words stands in brackets, as in \"Anna[The old one]: …\".");
        }
        else if (face.Success && WrongFace(name, face.Value) is { } advice)
            yield return (face, advice);
        else if (!speech.Groups[2].Value.Contains("Invisible") && IsUnknown(name) && strangers.Add(name))
            yield return (speaker, $"{NoFigure(name)} For a voice from somewhere write \"{name}{{DisplayMode Invisible}}: …\".");
    }

    /// <summary>Wants the statements in their order.</summary>
    public IEnumerable<(Capture Place, string Advice)> FaultsOf(string statement)
    {
        foreach (Match shown in Figure().Matches(statement))
            if (shown.Groups["name"] is var figure && IsUnknown(figure.Value) && strangers.Add(figure.Value))
                yield return (figure, NoFigure(figure.Value));
            else if (shown.Groups["face"] is { Success: true } face && WrongFace(figure.Value, face.Value) is { } faceless)
                yield return (face, faceless);
        if (Caller().Match(statement) is { Success: true } caller)
        {
            var (name, picture) = (caller.Groups[1], caller.Groups[2]);
            foreach (var faceless in picture.Success ? FaultsOfCaller(picture, InOneWord(name), picture.Value) : FaultsOfCaller(name, InOneWord(name)))
                yield return faceless;
            if (statement.StartsWith($"*{CommandConstants.ADD_PHONE_CALL} ", StringComparison.Ordinal))
                foreach (var faceless in FaultsOfCaller(name, CommandConstants.MC))
                    yield return faceless;
        }
        if (Chat().Match(statement) is { Success: true } chat)
            isChatWithNextWriter = chat.Groups[1].Success;
        if (Look().Match(statement) is { Success: true } look)
            foreach (Match part in LookPart().Matches(statement, look.Groups[2].Index))
                if (WrongPart(look.Groups[1].Value, part.Groups[1].Value, part.Groups[2].Value.TrimEnd()) is { } fault)
                    yield return (part.Groups[2], fault);
        foreach (var undrawn in FaultsOfOffer(statement).Concat(FaultsOfCondition(statement)))
            yield return undrawn;
    }

    /// <summary>Who has a name, a gender or another body needs no figure.</summary>
    public IEnumerable<(Capture Place, string Advice)> DoubtsOf(string line) =>
        from person in Person().Matches(line)
        let name = person.Groups["name"]
        where figures.Count > 0 && !OwnPiecesOf(name.Value).Any() && !NeedsNoPieces(name.Value)
        let meant = Spelling.Closest(name.Value, Drawn().Append(CommandConstants.MC).Concat(values.IsNamed(name.Value) ? [] : values.Named))
        where meant is not null
        select ((Capture)name, $"Is {name.Value} somebody else than {meant}?");

    /// <param name="name">Who calls, writes or posts.</param>
    /// <param name="picture">The name of another one that stands there for them.</param>
    private IEnumerable<(Capture Place, string Advice)> FaultsOfCaller(Capture place, string name, string? picture = null)
    {
        var path = ResourcesRoute.ChatAvatarSprite(files.Code, picture ?? name);
        if (!files.HasAnyOf(path))
            yield return (place, $"There is no {path}.svg: an empty circle would call or write.");
        else if (picture is null && figures.Count > 0 && !DrawingOf(name).HasClothes && !NeedsNoPieces(name) && strangers.Add(name))
            yield return (place, $"{NoFigure(name)} Who only calls or writes stands in \"_ignoreCheckCharacter\" of "
                + $"Stories/StoryConfig/{files.Code}.config.json: else an empty circle would.");
    }

    private IEnumerable<(Capture Place, string Advice)> FaultsOfOffer(string statement)
    {
        if (Wardrobe().Match(statement) is { Success: true } wardrobe)
        {
            offer = (wardrobe.Groups["who"] is { Success: true } who ? who.Value : offer.Wearer, wardrobe.Groups["part"].Value, wardrobe.Groups["place"].Value);
            if (offer is { Part: "Accessory", Place: "" })
                yield return (wardrobe, "None of this would be worn: \"*StartAccessoryChoice (neck Big)\" says where.");
        }
        else if (offer.Part != "" && Offered().Match(statement).Groups[1] is { Success: true } offered)
            foreach (Match look in LookPart().Matches(statement, offered.Index))
                if (PassedBy(look.Groups[1].Value) is { } meant)
                    yield return (look.Groups[1], $"\"{look.Groups[1].Value}\" dresses nobody here. Did you mean \"{meant} {look.Groups[2].Value.TrimEnd()}\"?");
                else if (WrongOffer(look.Groups[1].Value, look.Groups[2].Value.TrimEnd()) is { } undrawn)
                    yield return (look.Groups[2], undrawn);
    }

    private IEnumerable<(Capture Place, string Advice)> FaultsOfCondition(string statement)
    {
        if (!ReaderValues.Condition().IsMatch(statement))
            yield break;
        foreach (Match clothes in Worn().Matches(statement))
            if (WrongPart(CommandConstants.MC, "Outfit", clothes.Groups[1].Value) is { } unknown)
                yield return (clothes.Groups[1], unknown);
        foreach (Match match in ReaderValues.ComparedWord().Matches(statement))
            if (match.Groups["name"].Value is var pet && match.Groups["word"] is var kind && KindsOf(pet) is { Length: > 0 } kinds && !kinds.Contains(kind.Value))
                yield return (kind, $"{pet} is never {kind.Value}, only {string.Join(", ", kinds)}.");
        foreach (Match match in Trait().Matches(statement))
        {
            var (question, trait) = (match.Groups[1].Value, match.Groups[2]);
            var traits = question == CommandConstants.RACE ? CommandConstants.RACE_LETTRT : Genders;
            if (!traits.Contains(trait.Value))
                yield return (trait, $"No {question.ToLowerInvariant()} is called {trait.Value}, only {string.Join(", ", traits)}.");
        }
    }

    /// <summary>As the game knows somebody.</summary>
    private static string InOneWord(Capture name) => string.Concat(name.Value.Split());

    /// <summary>How the paths begin that say what somebody wears.</summary>
    private static string ClothesOf(string code, string character) => $"Stories/CharacterConfig/{code}/{code}_{character}";

    private bool IsUnknown(string name) => figures.Count > 0 && !DrawingOf(name).IsWhole && !NeedsNoPieces(name);

    private bool NeedsNoPieces(string name) => Voices.Contains(name) || IsListed(name) || IsAnimated(name);

    private bool IsListed(string name) => files.Settings.Contains($"\"{name}\"");

    /// <summary>Made as a whole; its faces are states, and its name can go on with what the story gave it.</summary>
    private bool IsAnimated(string name) => ResourcesRoute.StatefulCharacter(files.Code, name) is var path && (files.Has(path) || files.Below(path + "_").Any());

    private IEnumerable<string> Drawn() => figures.Select(static figure => figure.Key).Where(name => DrawingOf(name).HasPieces);

    private string NoFigure(string name) => DrawingOf(name).HasPieces ? $"There is no {ClothesOf(files.Code, name)}.cfg.json, which says what {name} wears."
        : $"There is no figure for {name} in Stories/Sprites/{files.Code}/{files.Code}_{name}.{Faults.Meant(name, Drawn().Concat(Voices))}";

    private string? WrongFace(string name, string face)
    {
        var drawing = DrawingOf(name);
        if (!drawing.IsWhole)
        {
            // Who is never seen may smile all the same.
            var isNeverSeen = drawing.HasClothes && (name == CommandConstants.MC || IsListed(name));
            return isNeverSeen || IsAnimated(name) || !strangers.Add(name) ? null : NoFigure(name);
        }
        return face.Contains(' ') || drawing.Faces.Length == 0 || drawing.Faces.Contains(face) ? null
            : $"{name} has no face called {face}, only {string.Join(", ", drawing.Faces)}.";
    }

    /// <returns>Null, or what a choice of this part asks for in place of the word that it passes by.</returns>
    private string? PassedBy(string kind) => offer.Part is "WholeBody" or "Multi" ? kind == "File" ? "Outfit" : null : kind == offer.Part ? "File" : null;

    private string? WrongOffer(string kind, string name)
    {
        if (kind != "File")
            return WrongPart(offer.Wearer, kind, name);
        return offer.Part switch
        {
            "Pet" => figures.Count == 0 || DrawingOf(offer.Wearer + name).IsWhole ? null : NoFigure(offer.Wearer + name),
            "Accessory" => WrongPart(offer.Wearer, offer.Part, $"{offer.Place} {name}"),
            "WholeBody" or "Multi" => null,
            _ => WrongPart(offer.Wearer, offer.Part, name),
        };
    }

    private string? WrongPart(string character, string part, string name)
    {
        if (DrawingOf(character).Pieces is not { Count: > 0 } pieces)
            return null;
        if (name.EndsWith("None", StringComparison.Ordinal))
            return part == "Accessory" ? WrongPlace(character, name.Split(' ')[0], pieces) : null;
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
            _ => files.Below(ClothesOf(files.Code, character)).Any(clothes => files.TextOf(clothes).Contains($"\"{name}\"")),
        };
        return isThere ? null : $"{character} has no {part.ToLowerInvariant()} called {name}.";

        bool IsDrawnAs(string start) => pieces.Exists(piece => piece == start || piece.StartsWith(start + "_", StringComparison.Ordinal));
    }

    /// <summary>For what is taken off: it would stay on.</summary>
    private static string? WrongPlace(string character, string place, List<string> pieces)
    {
        var places = pieces.Where(static piece => piece.StartsWith("acc_", StringComparison.Ordinal)).Select(static piece => piece.Split('_')[1]).ToHashSet();
        return !places.Contains(place.ToLowerInvariant()) && Spelling.Closest(place, places) is { } meant ? $"{character} wears nothing at {place}. Did you mean {meant}?" : null;
    }

    /// <summary>For a pet that readers pick: its figures have names such as Petowl.</summary>
    private string[] KindsOf(string pet) => !values.IsChosen(pet) || figures.Contains(pet) ? []
        : [.. figures.Select(static figure => figure.Key).Where(name => name.StartsWith(pet, StringComparison.Ordinal) && name[pet.Length] != '_')
            .Select(name => name[pet.Length..].Split('_')[0]).Distinct().Order()];

    /// <summary>With the bodies that somebody has in this chapter.</summary>
    private Drawing DrawingOf(string name)
    {
        if (!drawings.TryGetValue(name, out var drawing))
            drawings[name] = drawing = new Drawing([.. OwnPiecesOf(name), .. bodies[name].SelectMany(OwnPiecesOf)]);
        return drawing;
    }

    /// <summary>Some figures have a name that goes on with what the reader chose: MC_F, and Petowl where a pet is on offer.</summary>
    private IEnumerable<string> OwnPiecesOf(string name)
    {
        var start = values.Has(name) ? name : name + "_";
        return figures.Where(figure => figure.Key == name || figure.Key.StartsWith(start, StringComparison.Ordinal)).SelectMany(static pieces => pieces);
    }

    /// <summary>A speaker, how they stand there, and their face. A letter alone is that of an option.</summary>
    [GeneratedRegex(@"^(?![A-N]\s*:)([A-Za-z][\w.-]*(?:\s+[A-Za-z][\w.-]*)*)\s*(\{[^}]*\})?\s*(?:\[[^\]]*\])?\s*(?:\(([^):|]+)[^):]*\))?\s*(?:\|\s*\w+\s*)?:")]
    public static partial Regex Speech();

    [GeneratedRegex(@"^[ \t]*\*ChangeBody\s+([\w.-]+)\s+([\w.-]+)", RegexOptions.Multiline)]
    private static partial Regex Body();

    /// <summary>Who is dressed, shown, lends their body or sends a picture.</summary>
    [GeneratedRegex(@"^\*(?:ChangeBody\s+\S+|ChangeAppearance|StartShowAppearance|StartLookChoice|SendPicture|SendVideo)\s+(?<name>[\w.-]+)\s*(?:[\[(]|$)|^\*ChangeDefaultEmotion\s+(?<name>[\w.-]+)\s*\((?<face>\w+)\)"
        + @"|^#VideoCall(?:Top|Buttom)\s+\S+\s+(?<name>[\w.-]+)|(?<=^\*(?:AddTV|ChangeTVScene)\b.*[(|]\s*)Char\s+(?<name>[\w.-]+)")]
    private static partial Regex Figure();

    /// <summary>
    /// Who is on the phone, and the picture that stands there for them. Callers that nobody knows have one of the telephone, others one that the
    /// type names.
    /// </summary>
    [GeneratedRegex(@"^(?:#VideoCallTop\s+[\w.-]+\s+|\*AddPhoneCall\s+(?>(?:(?:In|Out|On)(?![\w.-])\s*)?)|\*Add(?:Tweet|Comment)\s+(?=[^:]+:)|\*AddChat\b[^(]*\(\s*(?!(?:Name|Type)\b))"
        + @"([\w.-]+(?:\s+[\w.-]+)*?)(?=\s*(?:[(:)]|$)|\s+(?:Left|Middle|Right))(?![^:]*Type\s+(?:Unknown|Custom_))(?:[^:]*\bAvatarName\s+([\w.-]+))?")]
    private static partial Regex Caller();

    /// <summary>Where a chat begins or ends. The group: it names nobody, and has no picture of its own.</summary>
    [GeneratedRegex(@"^\*(?:AddChat\b((?!.*\bType\s+(?:Unknown|Custom_))[^(]*(?:\(\s*(?:Name|Type)\b.*)?$)?|RemoveChat\b)")]
    private static partial Regex Chat();

    [GeneratedRegex(@"^\*(?:ChangeAppearance|StartShowAppearance)\s+([\w.-]+)\s*\(([^)]*)\)")]
    private static partial Regex Look();

    [GeneratedRegex(@"(?<=[(|])\s*(Face|Hair|Outfit|Accessory|Emotion|Attach|File)\s+([^|)]+)")]
    private static partial Regex LookPart();

    /// <summary>Whose looks are on offer, and which part of them.</summary>
    [GeneratedRegex(@"^\*(?:StartLookChoice\s+(?<who>[\w.-]+)|Start(?<part>Face|Hair|Outfit|WholeBody|Multi|Pet)Choice\b|Start(?<part>Accessory)Choice\b(?:[^(]*\(\s*(?<place>\w+))?|End\w+Choice\b)")]
    private static partial Regex Wardrobe();

    /// <summary>What stands in the brackets of an option.</summary>
    [GeneratedRegex(@"^[A-N]\.[^(]*\(([^()]*)\)")]
    private static partial Regex Offered();

    [GeneratedRegex(@"\bIsWearing ([\w.-]+)")]
    private static partial Regex Worn();

    [GeneratedRegex(@"\b(Gender|Race)\s+[^=()]+==\s*(\w+)")]
    private static partial Regex Trait();

    [GeneratedRegex(@"^\*(?:NameInput\s*\(\s*|(?:StartNameInput|StartGenderChoice|ChangeBody|AddComputerSearch)\s+)(?<name>[\w.-]+)|\b(?:Gender|Race)\s+(?<name>[\w.-]+)\s*=="
        + @"|[{<](?:FirstName|LastName|CustomName)_(?<name>[\w.-]+)|\{GenderKey_(?<name>[^_}]+)_")]
    private static partial Regex Person();

    /// <summary>Whoever shows takes pieces, and the file that says what they wear.</summary>
    private sealed class Drawing(List<string> pieces)
    {
        public List<string> Pieces => pieces;

        public bool HasClothes { get; } = pieces.Exists(IsClothes);

        public bool HasPieces { get; } = pieces.Exists(static piece => !IsClothes(piece));

        public bool IsWhole => HasClothes && HasPieces;

        public string[] Faces { get; } = [.. pieces.Where(static piece => piece.Contains("_face_")).Select(static piece => piece.Split('_')[^1]).Distinct().Order()];

        private static bool IsClothes(string piece) => piece.EndsWith(".cfg", StringComparison.Ordinal);
    }
}
