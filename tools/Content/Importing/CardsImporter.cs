using System.Text.Json;
using System.Text.Json.Nodes;

namespace Fablet.Content;

/// <summary>Which pictures stories and tags have in the lobby: those that lie in Cards/. What the record says of a story itself stays.</summary>
internal static class CardsImporter
{
    private const string Folder = "Cards/";

    /// <param name="authored">The record as <see cref="RecordImporter.Compact"/> leaves it.</param>
    /// <param name="paths">Of everything that can be loaded.</param>
    public static byte[] Complete(byte[] authored, IEnumerable<string> paths)
    {
        var record = JsonNode.Parse(authored)!.AsObject();
        var (cards, categories) = (ListIn("Cards"), ListIn("Categories"));
        var (knownCodes, knownTags) = (NamesIn(cards, "Code"), NamesIn(categories, "CateId"));
        var made = new Dictionary<string, JsonObject>();
        foreach (var path in paths.Where(static path => path.StartsWith(Folder, StringComparison.Ordinal)).Order(StringComparer.Ordinal))
            switch (path.Split('/'))
            {
                // What posters are made of lies beside them.
                case [_, "Default", ..] or [_, _, "Pictures", _]:
                    break;
                case [_, "Category", var tag] when !knownTags.Contains(tag):
                    categories.Add(Available("CateId", tag));
                    break;
                // "S001_1" is another draft of the picture. How many there are says the record.
                case [_, var kind, var code] when !code.Contains('_') && !knownCodes.Contains(code):
                    CardOf(code)[kind + "Status"] = Available();
                    break;
                case [_, var kind, var language, var code] when !code.Contains('_') && !knownCodes.Contains(code):
                    if (CardOf(code)[$"Localized{kind}Statuses"] is not JsonArray translations)
                        CardOf(code)[$"Localized{kind}Statuses"] = translations = [];
                    translations.Add(Available("LangId", language));
                    break;
            }
        return JsonSerializer.SerializeToUtf8Bytes(record);

        JsonArray ListIn(string name)
        {
            if (record[name] is not JsonArray list)
                record[name] = list = [];
            return list;
        }

        JsonObject CardOf(string code)
        {
            if (!made.TryGetValue(code, out var card))
                cards.Add(made[code] = card = new JsonObject { ["Code"] = code });
            return card;
        }
    }

    private static HashSet<string?> NamesIn(JsonArray list, string key) => [.. list.Select(entry => (string?)entry?[key])];

    private static JsonObject Available(string? key = null, string name = "")
    {
        var status = new JsonObject { ["Status"] = "Available" };
        if (key is not null)
            status[key] = name;
        return status;
    }
}
