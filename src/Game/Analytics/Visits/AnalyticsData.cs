using System.Text;
using Quorvel;
using Quorvel.Assets;

/// <summary>What all reports of this run have in common: the device, the program, and which stretch of playing they belong to.</summary>
public static class AnalyticsData
{
    private const string mode = "release";

    /// <summary>Goes into the hash of the device's id.</summary>
    private const string encryptionKey = "b3c91d";

    private static uint deviceIdHash;
    private static string? deviceId, sessionID;
    private static Dictionary<string, object?>? conversionDataDict;

    static AnalyticsData() => SimpleSingletons.Add(Reset);

    public static string Mode => mode;

    /// <summary>The store that the program comes from.</summary>
    public static string Channel => "fablet_gp";

    public static string GameVersion { get; private set; } = Build.Version;

    /// <summary>Program and content.</summary>
    public static string ResVersion => $"{Build.VersionStr}.{AssetBundleLoader.ResVersion}";

    public static string ProjectName => "Fablet";

    public static ELanguageCode ChosenLanguage { get; set; } = ELanguageCode.Unknown;

    public static string DeviceId
    {
        get => string.IsNullOrEmpty(deviceId) ? deviceId = Platform.Current.DeviceId : deviceId;
        set => deviceIdHash = CalculateChecksum(deviceId = value);
    }

    public static uint DeviceIdHash => deviceIdHash == 0 ? deviceIdHash = CalculateChecksum(DeviceId) : deviceIdHash;

    /// <summary>Of this run, until the game starts anew.</summary>
    public static string SessionID => sessionID ??= NewId(DeviceUtil.DeviceId);

    /// <summary>Of the reading that goes on; null in the lobby.</summary>
    public static string? StorySessionID { get; private set; }

    public static Dictionary<string, object?>? ConversionDataDict
    {
        get => conversionDataDict;
        set => AnalyticsUtility.UpdateConversionData(conversionDataDict = value);
    }

    public static Dictionary<string, object?>? AttributionDataDict { get; set; }

    public static uint CalculateChecksum(string input)
    {
        var bytes = Encoding.UTF8.GetBytes(input + encryptionKey);
        return HashUtil.CalculateHash(bytes, bytes.Length, 0);
    }

    public static void ResetSession() => sessionID = null;

    /// <summary>A reading begins, also when it is the same story again.</summary>
    public static void SetStorySessionID(string code) => StorySessionID = NewId($"{DeviceUtil.DeviceId}.{code}");

    /// <summary>The reader leaves the story.</summary>
    public static void ResetStorySession() => StorySessionID = null;

    internal static string NewId(string owner) => $"{owner}.{Guid.NewGuid()}";

    private static void Reset()
    {
        (deviceIdHash, deviceId, sessionID, conversionDataDict) = (0, null, null, null);
        (StorySessionID, AttributionDataDict, ChosenLanguage, GameVersion) = (null, null, ELanguageCode.Unknown, Build.Version);
    }
}
