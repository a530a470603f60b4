using System.Numerics;
using System.Text.Json;

namespace Fablet.Content;

/// <summary>
/// The catalogue of a figure: its file gives the defaults and outfits, everything else follows from the names and places of its pieces
/// ("W_face_smile", "dress_sweater", "hair_default_back").
/// </summary>
internal static class FigureImporter
{
    // From the back to the front.
    private static readonly string[] Order = ["hair_back", "wholebody", "body", "shoes", "trousers", "dress", "suit", "coat", "face", "hair", "acc", "item"];

    private static readonly (string Kind, string Field)[] Options =
    [
        ("face", "emotionArray"), ("body", "postureArray"), ("hair", "hairArray"), ("coat", "coatArray"), ("trousers", "trousersArray"),
        ("suit", "suitArray"), ("dress", "dressArray"), ("shoes", "shoesArray"), ("item", "itemArray"), ("acc", "accessoryArray"),
    ];

    /// <param name="authored">The file as <see cref="RecordImporter.Compact"/> leaves it.</param>
    /// <param name="pieces">Names of the pieces with their places in units, from the middle of their common canvas.</param>
    public static byte[] Complete(JsonElement authored, IEnumerable<(string Name, Vector2 Place)> pieces)
    {
        var own = authored.TryGetProperty("order", out var patterns) ? patterns.EnumerateArray().Select(static pattern => pattern.GetString()!).ToList() : null;
        int OrderOf(string name) => own is null ? UsualOrderOf(name) : OrderIn(own, name);
        var sorted = pieces.OrderBy(piece => OrderOf(piece.Name)).ThenBy(static piece => piece.Name, StringComparer.Ordinal).ToList();
        using var stream = new MemoryStream();
        using (var writer = new Utf8JsonWriter(stream))
        {
            writer.WriteStartObject();
            foreach (var entry in authored.EnumerateObject())
                entry.WriteTo(writer);

            Write("spriteNames", sorted.Select(static piece => piece.Name));
            writer.WriteStartArray("localPositions");
            foreach (var (_, place) in sorted)
                writer.WriteStringValue(FormattableString.Invariant($"{place.X:0.####} {place.Y:0.####} 0"));
            writer.WriteEndArray();
            writer.WriteStartArray("sortingOrders");
            foreach (var (name, _) in sorted)
                writer.WriteNumberValue(OrderOf(name));
            writer.WriteEndArray();

            Write("raceArray", sorted.Where(static piece => IsOfRace(piece.Name)).Select(static piece => piece.Name[..1]).Distinct());
            foreach (var (kind, field) in Options)
                Write(field, sorted.Select(static piece => piece.Name).Where(name => KindOf(name) == kind).Select(name => OptionOf(name, kind)).Distinct());
            writer.WriteEndObject();

            void Write(string field, IEnumerable<string> texts)
            {
                if (authored.TryGetProperty(field, out _))
                    return;
                writer.WriteStartArray(field);
                foreach (var text in texts)
                    writer.WriteStringValue(text);
                writer.WriteEndArray();
            }
        }
        return stream.ToArray();
    }

    /// <summary>All that the usual look and the outfits name.</summary>
    /// <returns>How the fields end that name it, and what the names of its pieces begin with.</returns>
    public static IEnumerable<(string Field, string Option, string Piece)> PiecesOf(CharacterComponents figure)
    {
        var usual = new OutfitComposite
        {
            Coat = figure.defaultCoat, Trousers = figure.defaultTrousers, Suit = figure.defaultSuit, Dress = figure.defaultDress,
            Shoes = figure.defaultShoes, Item = figure.defaultItem, Posture = figure.defaultPosture,
        };
        List<(string Field, string Kind, string Option)> named =
        [
            ("Emotion", $"{figure.defaultRace}_face", figure.defaultEmotion), ("Hair", "hair", figure.defaultHair),
            .. figure.defaultAccessoryArray.Select(static accessory => ("AccessoryArray", "acc", accessory)),
        ];
        foreach (var worn in figure.outfits.Prepend(usual))
            named.AddRange([("Coat", "coat", worn.Coat), ("Trousers", "trousers", worn.Trousers), ("Suit", "suit", worn.Suit), ("Dress", "dress", worn.Dress),
                ("Shoes", "shoes", worn.Shoes), ("Item", "item", worn.Item), ("Posture", $"{figure.defaultRace}_body", worn.Posture)]);
        return named.Where(static part => part.Option.Length > 0).Select(static part => (part.Field, part.Option, $"{part.Kind}_{part.Option}")).Distinct();
    }

    private static bool IsOfRace(string name) => name.Length > 2 && char.IsUpper(name[0]) && name[1] == '_';

    private static string KindOf(string name) => (IsOfRace(name) ? name[2..] : name).Split('_')[0];

    /// <summary>Of a figure that says its own: a full name counts before a pattern with a star, and the last pattern that fits.</summary>
    private static int OrderIn(List<string> patterns, string name) => patterns.IndexOf(name) is >= 0 and var exact ? exact
        : patterns.FindLastIndex(pattern => System.IO.Enumeration.FileSystemName.MatchesSimpleExpression(pattern, name, ignoreCase: false));

    private static int UsualOrderOf(string name) => name.EndsWith("_back") && KindOf(name) == "hair" ? 0 : Math.Max(1, Array.IndexOf(Order, KindOf(name)));

    /// <summary>An accessory's option is its part and name, everything else has one word; what follows tells the pieces of one option apart.</summary>
    private static string OptionOf(string name, string kind)
    {
        var words = name.Split('_').SkipWhile(word => word != kind).Skip(1).ToArray();
        return string.Join('_', words.Take(kind == "acc" ? 2 : 1));
    }
}
