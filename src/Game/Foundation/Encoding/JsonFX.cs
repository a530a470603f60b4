using System.Text.Json;

namespace VantorUtils;

/// <summary>Typed objects as JSON: public fields and properties by their exact names.</summary>
public static class JsonFX
{
    private static readonly JsonSerializerOptions Options = new() { IncludeFields = true };
    private static readonly JsonSerializerOptions Pretty = new(Options) { WriteIndented = true, IndentSize = 4 };

    public static string Serialize<T>(T value, bool pretty = false) => JsonSerializer.Serialize(value, pretty ? Pretty : Options);

    /// <summary>A text that is no JSON of that type throws a <see cref="JsonException"/>.</summary>
    public static T? Deserialize<T>(string value) => JsonSerializer.Deserialize<T>(value, Options);
}
