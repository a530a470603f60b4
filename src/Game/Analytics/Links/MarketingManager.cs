using System.Collections;
using Quorvel.Config.Remote;
using Quorvel.Loading;
using Quorvel.Scene;
using Quorvel.UI;

namespace Quorvel.Analytics;

/// <summary>
/// Takes players to the story whose link they followed. New ones are led there by the lobby, which asks for <see cref="MarketingStoryFromAppLink"/>;
/// all others find the story's own page open, also when they were reading something else.
/// </summary>
public sealed class MarketingManager : Singleton<MarketingManager>
{
    private const string LogTag = "[MarketingManager]", MarketingStoryFromAppLinkKey = "MarketingStoryFromAppLink";

    private Routine? following;

    /// <summary>Code of the story; empty for none.</summary>
    public static string MarketingStoryFromAppLink => Preferences.GetText(MarketingStoryFromAppLinkKey);

    private static bool IsUnderWay => GameLoading.Instance.Status < ELoadingStatus.End
        || OrvaneSceneDirector.Instance.SceneIsLoading || BaseOrvaneScene.CurrentSceneType == ESceneType.Loading;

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
        Instance.following?.Stop();
        Instance.following = Instance.StartRoutine(Follow(storyCode));
    }

    public static void ClearMarketingStoryFromAppLink()
    {
        Preferences.Delete(MarketingStoryFromAppLinkKey);
        Preferences.Save();
    }

    private static IEnumerator Follow(string storyCode)
    {
        yield return Wait.While(static () => IsUnderWay);
        if (DiscoverSessionManager.IsNewPlayerRecommendationPending())
            yield break;
        ClearMarketingStoryFromAppLink();
        if (!GameConfigManager.Instance.IsStoryAvailable(storyCode))
        {
            LogUtil.Warning($"{LogTag} There is no story {storyCode} to open.");
            yield break;
        }
        if (BaseOrvaneScene.CurrentSceneType == ESceneType.Story)
        {
            // Whoever reads this very story is there already.
            if (StoryDirector.Instance.StoryCode == storyCode)
                yield break;
            AnalyticsData.ResetStorySession();
            yield return OrvaneSceneDirector.Instance.crSwitchTo(ESceneType.Lobby, withLoadingView: false);
            yield return Wait.NextFrame;
        }
        PosterFly.Jump(storyCode, EnterStorySource.deeplink, null);
    }
}
