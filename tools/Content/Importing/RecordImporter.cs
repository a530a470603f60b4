using System.Text.Json;

namespace Fablet.Content;

/// <summary>Single records are JSON. Their class is the file's name, that of their kind (".config", ".cfg"), or what "class" says.</summary>
internal static class RecordImporter
{
    private static readonly JsonDocumentOptions Tolerant = new() { CommentHandling = JsonCommentHandling.Skip, AllowTrailingCommas = true };

    public static JsonDocument Parse(byte[] bytes) => JsonDocument.Parse(bytes, Tolerant);

    public static string ClassOf(SourceFile source, JsonElement json) =>
        json.ValueKind == JsonValueKind.Object && json.TryGetProperty("class", out var named) && named.ValueKind == JsonValueKind.String ? named.GetString()!
        : source.Name.EndsWith(".config") ? "StoryConfig"
        : source.Name.EndsWith(".cfg") ? "CharacterComponents"
        : source.Name;

    /// <summary>The record without remarks, blanks and the class, as the game reads it.</summary>
    public static byte[] Compact(JsonElement json)
    {
        using var stream = new MemoryStream();
        using (var writer = new Utf8JsonWriter(stream))
        {
            writer.WriteStartObject();
            foreach (var entry in json.EnumerateObject())
                if (entry.Name != "class" && !entry.Name.StartsWith("//"))
                    entry.WriteTo(writer);
            writer.WriteEndObject();
        }
        return stream.ToArray();
    }
}
