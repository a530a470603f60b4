/// <summary>The store that this build was made for.</summary>
public enum StoreDistributionChannel
{
    Unknown,
    AppleAppStore,
}

public static class StoreDistributionChannelUtil
{
    /// <summary>Builds for a desktop come from no store.</summary>
    public static StoreDistributionChannel Current => StoreDistributionChannel.Unknown;

    public static string CurrentApiChannelName => Current.ToString();
}
