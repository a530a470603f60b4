using System.Diagnostics.CodeAnalysis;
using Tamberly.Beaconry.ServerClient;

namespace Tamberly.Beaconry.FirebaseOrvane;

/// <summary>Reads a message's envelope, within limits of its own.</summary>
internal static class FirebaseOrvaneJson
{
    public const int MaximumJsonLength = 65_536;
    public const int MaximumDepth = 32;

    public static bool TryParseObject(string? text, [NotNullWhen(true)] out Dictionary<string, object?>? root)
    {
        root = null;
        if (string.IsNullOrWhiteSpace(text) || text.Length > MaximumJsonLength)
            return false;
        try
        {
            // What stands in the root object counts as depth 0 here.
            root = PushJson.Parse(text, MaximumDepth + 1) as Dictionary<string, object?>;
            return root is not null;
        }
        catch (Exception fault) when (fault is FormatException or ArgumentException)
        {
            return false;
        }
    }

    public static string? GetString(Dictionary<string, object?>? map, string name) => map?.GetValueOrDefault(name) as string;

    public static bool GetBoolean(Dictionary<string, object?>? map, string name, bool fallback) =>
        map?.GetValueOrDefault(name) is bool value ? value : fallback;

    public static Dictionary<string, object?>? GetObject(Dictionary<string, object?>? map, string name) =>
        map?.GetValueOrDefault(name) as Dictionary<string, object?>;
}
