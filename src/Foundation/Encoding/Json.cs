using System.Text.Json;

namespace Quorvel.MiniJSON;

public static class Json
{
    /// <summary>
    /// A tree of dictionaries, lists, texts, truth values, 64-bit integers and doubles (numbers with a point or an exponent).
    /// Null for null and for a text that is no JSON, with a log line.
    /// </summary>
    public static object? Deserialize(string? json)
    {
        if (json is null)
            return null;
        try
        {
            using var document = JsonDocument.Parse(json);
            return Read(document.RootElement);
        }
        // Half a surrogate pair only shows when the text is taken out.
        catch (Exception exception) when (exception is JsonException or InvalidOperationException)
        {
            LogUtil.Warning($"[Json] Not readable: {exception.Message}");
            return null;
        }
    }

    private static object? Read(JsonElement element) => element.ValueKind switch
    {
        JsonValueKind.Object => ReadObject(element),
        JsonValueKind.Array => element.EnumerateArray().Select(Read).ToList(),
        JsonValueKind.String => element.GetString(),
        JsonValueKind.Number => element.TryGetInt64(out var whole) ? (object)whole : element.GetDouble(),
        JsonValueKind.True => true,
        JsonValueKind.False => false,
        _ => null,
    };

    private static Dictionary<string, object?> ReadObject(JsonElement element)
    {
        var members = new Dictionary<string, object?>();
        foreach (var member in element.EnumerateObject())
            members[member.Name] = Read(member.Value);
        return members;
    }
}
