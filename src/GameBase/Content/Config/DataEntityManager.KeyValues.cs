namespace Quorvel.Config;

// Single settings: numbers and texts that designers tune.
public sealed partial class DataEntityManager
{
    private const int SecondsPerHour = 3600;

    private Dictionary<string, EntityKeyValue.Data> keyValues = [];

    public int NORMAL_TICKET_GROW_MAX => GetKVInt("NormalTicketGrowMax");
    public int VIP_TICKET_GROW_MAX => GetKVInt("VIPTicketGrowMax");

    /// <summary>Seconds until the next ticket has grown.</summary>
    public long NORMAL_TICKET_GROW_TIME => (long)(GetKVFloat("NormalTicketTime") * SecondsPerHour);

    /// <summary>Seconds until the next ticket has grown.</summary>
    public long VIP_TICKET_GROW_TIME => (long)(GetKVFloat("VIPTicketGrowTime") * SecondsPerHour);

    /// <summary>The part of a price that falls away.</summary>
    public float VIP_DIAMOND_DISCOUNT => GetKVFloat("VIPDiamondDiscount");

    public int NORMAL_COIN_CONVERSION_RATE => GetKVInt("NormalCoinConversionRate");
    public int VIP_COIN_CONVERSION_RATE => GetKVInt("VIPCoinConversionRate");
    public string? USER_FEEDBACK_EMAIL => GetKVString("UserFeedbackEmail");
    public int SocialLoginRewardCount => GetKVInt("SocialLoginReward");
    public int SimilarStoriesDisplayCount => GetKVInt("SimilarStoriesDisplayCount");
    public int DissimilarStoriesDisplayCount => GetKVInt("DissimilarStoriesDisplayCount");
    public string? LinkPrivacyPolicy => GetKVString("LinkPrivacyPolicy");
    public string? LinkTermsOfService => GetKVString("LinkTermsOfService");

    /// <summary>Larger downloads ask first when they are paid by the megabyte.</summary>
    public float NonWifiDownloadSize => GetKVFloat("NonWifiDownloadSize");

    public string? SecretBoxProductId => GetKVString("SecretBoxProductId");

    public List<int>? GetDiscoverBlocks() => GetKVIntArray("LobbyBlocks");

    public List<string>? GetStoryBanners() => GetKVStringArray("StoryBanners");

    public List<string>? GetStoryPacks() => GetKVStringArray("StoryPacks");

    public List<string>? GetTopRankStories() => GetKVStringArray("TopRankStories");

    // The default is for keys without a row, and for texts and lists without a column. An empty cell is a value.

    public int GetKVInt(string key, int defaultValue = 0) => GetKVData(key)?.IntVal ?? defaultValue;

    public bool GetKVBool(string key, bool defaultValue = false) => GetKVData(key)?.BoolVal ?? defaultValue;

    public float GetKVFloat(string key, float defaultValue = 0) => GetKVData(key)?.FloatVal ?? defaultValue;

    public string? GetKVString(string key, string? defaultValue = null) => GetKVData(key)?.StringVal ?? defaultValue;

    public List<int>? GetKVIntArray(string key, List<int>? defaultValue = null) => GetKVData(key)?.IntArrayVal ?? defaultValue;

    public List<bool>? GetKVBoolArray(string key, List<bool>? defaultValue = null) => GetKVData(key)?.BoolArrayVal ?? defaultValue;

    public List<string>? GetKVStringArray(string key, List<string>? defaultValue = null) => GetKVData(key)?.StringArrayVal ?? defaultValue;

    public List<float>? GetKVFloatArray(string key, List<float>? defaultValue = null) => GetKVData(key)?.FloatArrayVal ?? defaultValue;

    /// <summary>Null, not the default, for a key without a row.</summary>
    public List<int>? TryGetKVIntArray(string key, List<int>? defaultValue = null) =>
        TryGetKVData(key) is { } row ? row.IntArrayVal ?? defaultValue : null;

    private EntityKeyValue.Data? GetKVData(string key)
    {
        if (string.IsNullOrEmpty(key))
            Log.Error("Find KVData with empty key!!!");
        return TryGetKVData(key);
    }

    private EntityKeyValue.Data? TryGetKVData(string key) => string.IsNullOrEmpty(key) ? null : keyValues.GetValueOrDefault(key);
}
