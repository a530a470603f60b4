using System.Diagnostics.CodeAnalysis;
using System.Text.Json;

namespace VantorUtils;

/// <summary>Typed objects as JSON: public fields and properties by their exact names.</summary>
public static class JsonFX
{
    private const string Advice = "The game that players start can't find out how T is written. Name T in a JsonSerializerContext and call JsonSerializer with that.";

    private static readonly JsonSerializerOptions Options = new() { IncludeFields = true };
    private static readonly JsonSerializerOptions Pretty = new(Options) { WriteIndented = true, IndentSize = 4 };

    [RequiresDynamicCode(Advice)]
    public static string Serialize<T>(T value, bool pretty = false) => JsonSerializer.Serialize(value, pretty ? Pretty : Options);

    /// <summary>A text that is no JSON of that type throws a <see cref="JsonException"/>.</summary>
    [RequiresDynamicCode(Advice)]
    public static T? Deserialize<T>(string value) => JsonSerializer.Deserialize<T>(value, Options);
}
