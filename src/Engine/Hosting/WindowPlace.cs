using System.Text.Json;
using System.Text.Json.Serialization;

namespace Fablet.Engine;

/// <summary>Where the window stood last time. It has a file of its own, since wiping the preferences must not move the window.</summary>
internal sealed record WindowPlace(int X, int Y, int Width, int Height)
{
    private static string FilePath => Path.Combine(Storage.PersistentFolder, "window.json");

    /// <summary>Null when there is none or it can't be read: the window then takes its usual place.</summary>
    public static WindowPlace? Load()
    {
        try
        {
            return File.Exists(FilePath) ? JsonSerializer.Deserialize(File.ReadAllBytes(FilePath), WindowPlaceFormat.Default.WindowPlace) : null;
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException or JsonException)
        {
            Log.Warning($"[WindowPlace] {FilePath} can't be read, the window takes its usual place: {exception.Message}");
            return null;
        }
    }

    public void Save()
    {
        try
        {
            SafeFile.Replace(FilePath, JsonSerializer.SerializeToUtf8Bytes(this, WindowPlaceFormat.Default.WindowPlace));
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"[WindowPlace] The window's place was not kept: {exception.Message}");
        }
    }
}

/// <summary>Written by the compiler: finding the members out while the window opens would cost more than opening it.</summary>
[JsonSerializable(typeof(WindowPlace))]
internal sealed partial class WindowPlaceFormat : JsonSerializerContext;
