using Quorvel.Config;

namespace Fablet.Content;

/// <summary>How the people of a chapter are drawn.</summary>
internal sealed class Figures(StoryFiles files, Chapter chapter, ReaderValues values)
{
    /// <summary>They have no figure, or not by this name.</summary>
    private static readonly string[] Voices = [CommandConstants.MC, CommandConstants.NARRATOR, CommandConstants.TUTORIAL];

    /// <summary>Of each figure, what its pieces are called.</summary>
    private readonly ILookup<string, string> figures = files.Below($"Stories/Sprites/{files.Code}/{files.Code}_").Concat(files.Below(ClothesOf(files.Code, "")))
        .Select(static path => path.Split('/')).ToLookup(path => path[3].Split('.')[0][(files.Code.Length + 1)..], static path => path[^1]);

    /// <summary>By who speaks with them.</summary>
    private readonly ILookup<string, string> bodies = chapter.Statements.Where(static statement => statement is { Command: "*ChangeBody", Words.Count: > 1 })
        .ToLookup(static change => change.Words[0].Text, static change => change.Words[1].Text);

    private readonly Dictionary<string, Drawing> drawings = [];
    private readonly HashSet<string> strangers = [];

    /// <summary>As the game knows somebody.</summary>
    public static string InOneWord(Word name) => string.Concat(name.Text.Split());

    public static bool IsVoice(string name) => Voices.Contains(name);

    /// <summary>False from the second time on: who isn't drawn is told once, not at each of their lines.</summary>
    public bool IsNew(string stranger) => strangers.Add(stranger);

    /// <summary>Where nobody is drawn yet, nobody is missing.</summary>
    public bool IsDrawn(string name) => figures.Count == 0 || DrawingOf(name).IsWhole;

    public bool IsUnknown(string name) => !IsDrawn(name) && !NeedsNoPieces(name);

    /// <summary>Whether there is nothing of them at all, not even a file that says what they wear.</summary>
    public bool IsNowhere(string name) => figures.Count > 0 && !OwnPiecesOf(name).Any() && !NeedsNoPieces(name);

    /// <summary>Whether a telephone has nobody to show.</summary>
    public bool IsFaceless(string name) => figures.Count > 0 && !DrawingOf(name).HasClothes && !NeedsNoPieces(name);

    /// <summary>All that have a figure.</summary>
    public IEnumerable<string> Drawn() => figures.Select(static figure => figure.Key).Where(name => DrawingOf(name).HasPieces);

    public string NoFigure(string name) => DrawingOf(name).HasPieces ? $"There is no {ClothesOf(files.Code, name)}.cfg.json, which says what {name} wears."
        : $"There is no figure for {name} in Stories/Sprites/{files.Code}/{files.Code}_{name}.{Faults.Meant(name, Drawn().Concat(Voices))}";

    /// <returns>Null for a face that is drawn.</returns>
    public string? WrongFace(string name, string face)
    {
        var drawing = DrawingOf(name);
        if (!drawing.IsWhole)
        {
            // Who is never seen may smile all the same.
            var isNeverSeen = drawing.HasClothes && (name == CommandConstants.MC || IsListed(name));
            return isNeverSeen || IsAnimated(name) || !IsNew(name) ? null : NoFigure(name);
        }
        return drawing.Faces.Length == 0 || drawing.Faces.Contains(face) ? null : $"{name} has no face called {face}, only {string.Join(", ", drawing.Faces)}.";
    }

    /// <param name="part">Such as "Hair".</param>
    /// <returns>Null for what is drawn.</returns>
    public string? WrongPart(string character, string part, string name)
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
            "Accessory" => name.Split(' ') is not [var place, var file] || IsDrawnAs($"acc_{place.ToLowerInvariant()}_{file}"),
            _ => files.Below(ClothesOf(files.Code, character)).Any(clothes => files.TextOf(clothes).Contains($"\"{name}\"")),
        };
        return isThere ? null : $"{character} has no {part.ToLowerInvariant()} called {name}.";

        bool IsDrawnAs(string start) => pieces.Exists(piece => piece == start || piece.StartsWith(start + "_", StringComparison.Ordinal));
    }

    /// <summary>Of a pet that readers pick, whose figures have names such as Petowl.</summary>
    public string[] KindsOf(string pet) => figures.Contains(pet) ? []
        : [.. figures.Select(static figure => figure.Key).Where(name => name.StartsWith(pet, StringComparison.Ordinal) && name[pet.Length] != '_')
            .Select(name => name[pet.Length..].Split('_')[0]).Distinct().Order()];

    /// <summary>How the paths begin that say what somebody wears.</summary>
    private static string ClothesOf(string code, string character) => $"Stories/CharacterConfig/{code}/{code}_{character}";

    /// <summary>For what is taken off: it would stay on.</summary>
    private static string? WrongPlace(string character, string place, List<string> pieces)
    {
        var places = pieces.Where(static piece => piece.StartsWith("acc_", StringComparison.Ordinal)).Select(static piece => piece.Split('_')[1]).ToHashSet();
        return !places.Contains(place.ToLowerInvariant()) && Spelling.Closest(place, places) is { } meant ? $"{character} wears nothing at {place}. Did you mean {meant}?" : null;
    }

    private bool IsListed(string name) => files.Settings.Contains($"\"{name}\"");

    private bool NeedsNoPieces(string name) => IsVoice(name) || IsListed(name) || IsAnimated(name);

    /// <summary>Made as a whole; its faces are states, and its name can go on with what the story gave it.</summary>
    private bool IsAnimated(string name) => ResourcesRoute.StatefulCharacter(files.Code, name) is var path && (files.Has(path) || files.Below(path + "_").Any());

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
