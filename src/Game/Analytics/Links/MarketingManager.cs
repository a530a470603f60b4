namespace Quorvel.Analytics;

/// <summary>Remembers the story whose link brought a player here, until the lobby has led there.</summary>
public sealed class MarketingManager : Singleton<MarketingManager>
{
    private const string LogTag = "[MarketingManager]", MarketingStoryFromAppLinkKey = "MarketingStoryFromAppLink";

    /// <summary>Code of the story; empty for none.</summary>
    public static string MarketingStoryFromAppLink => Preferences.GetText(MarketingStoryFromAppLinkKey);

    /// <summary>Once, before the first scene.</summary>
    public static void RegisterStoryMarketingDeeplinkActivatedEvent() => OrvaneDeeplinkReceiver.StoryMarketingDeeplinkActivatedEvent += OnStoryMarketingDeeplinkActivated;

    public static void OnStoryMarketingDeeplinkActivated(Uri link, IReadOnlyDictionary<string, string?> parameters)
    {
        if (parameters.GetValueOrDefault("v") is not { Length: > 0 } storyCode)
        {
            LogUtil.Error($"{LogTag} {nameof(OnStoryMarketingDeeplinkActivated)}. Invalid StoryMarketingDeeplink: {OrvaneDeeplinkReceiver.WithoutQuery(link.OriginalString)}!");
            return;
        }
        Preferences.SetText(MarketingStoryFromAppLinkKey, storyCode);
        Preferences.Save();
    }

    public static void ClearMarketingStoryFromAppLink()
    {
        Preferences.Delete(MarketingStoryFromAppLinkKey);
        Preferences.Save();
    }
}
