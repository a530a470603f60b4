using System.Globalization;
using System.Text.Json;
using System.Text.Json.Serialization;

namespace Fablet.Engine;

/// <summary>
/// Small settings by key, held in memory; the file is replaced whole on <see cref="Save"/>, and when the program closes. Main thread only.
/// "Delete all" is a normal operation: what must outlive it belongs elsewhere.
/// </summary>
public static class Preferences
{
    private static Dictionary<string, string>? values;
    private static bool isUnread, isChanged;

    static Preferences() => GameLoop.OnReset(Reset);

    private static string FilePath => Path.Combine(Storage.PersistentFolder, "preferences.json");

    private static Dictionary<string, string> Values => values ??= Read();

    public static bool Has(string key) => Values.ContainsKey(key);

    public static string GetText(string key, string fallback = "") => Values.GetValueOrDefault(key, fallback);

    public static int GetInt(string key, int fallback = 0) =>
        Values.TryGetValue(key, out var text) && int.TryParse(text, CultureInfo.InvariantCulture, out var value) ? value : fallback;

    public static float GetFloat(string key, float fallback = 0) =>
        Values.TryGetValue(key, out var text) && float.TryParse(text, CultureInfo.InvariantCulture, out var value) ? value : fallback;

    public static void SetText(string key, string value)
    {
        Values[key] = value;
        isChanged = true;
    }

    public static void SetInt(string key, int value) => SetText(key, value.ToString(CultureInfo.InvariantCulture));

    public static void SetFloat(string key, float value) => SetText(key, value.ToString("R", CultureInfo.InvariantCulture));

    public static void Delete(string key) => isChanged |= Values.Remove(key);

    public static void DeleteAll()
    {
        Values.Clear();
        (isUnread, isChanged) = (false, true);
    }

    /// <summary>Durable when it returns true. False: the file could not be written, which is logged, and the values stay in memory.</summary>
    public static bool Save()
    {
        try
        {
            if (isUnread)
                AddUnread();
            SafeFile.Replace(FilePath, JsonSerializer.SerializeToUtf8Bytes(Values, PreferencesFormat.Default.DictionaryStringString));
            isChanged = false;
            return true;
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            Log.Error($"[Preferences] Could not save {FilePath}: {exception.Message}");
            return false;
        }
    }

    /// <summary>What nobody has saved by now.</summary>
    internal static void SaveChanges()
    {
        if (isChanged)
            Save();
    }

    /// <summary>The file could not be opened when it was first asked for: what stands in it must not be lost by saving.</summary>
    private static void AddUnread()
    {
        if (File.Exists(FilePath))
            foreach (var (key, value) in Parse(File.ReadAllBytes(FilePath)))
                Values.TryAdd(key, value);
        isUnread = false;
    }

    private static Dictionary<string, string> Read()
    {
        if (!File.Exists(FilePath))
            return [];
        try
        {
            return Parse(File.ReadAllBytes(FilePath));
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            Log.Error($"[Preferences] Could not read {FilePath}: {exception.Message}");
            isUnread = true;
            return [];
        }
    }

    private static Dictionary<string, string> Parse(byte[] bytes)
    {
        try
        {
            return JsonSerializer.Deserialize(bytes, PreferencesFormat.Default.DictionaryStringString) ?? [];
        }
        catch (JsonException exception)
        {
            Log.Error($"[Preferences] {FilePath} is damaged and was moved aside: {exception.Message}");
            SafeFile.MoveAside(FilePath);
            return [];
        }
    }

    private static void Reset()
    {
        values = null;
        isUnread = isChanged = false;
    }
}

/// <summary>Written by the compiler, since the game reads its preferences before anything shows.</summary>
[JsonSerializable(typeof(Dictionary<string, string>))]
internal sealed partial class PreferencesFormat : JsonSerializerContext;
