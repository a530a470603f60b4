using Quorvel.Scene;

namespace Quorvel.Assets;

/// <summary>What is kept of the assets, by kind, as much as the device bears. Scenes clear it when they change. Main thread.</summary>
public static class ResourcesCache
{
    private const float WeakRate = 0.2f, StrongRate = 2;
    private static readonly TimeSpan CollectionDelay = TimeSpan.FromSeconds(0.1);

    public static readonly CacheBundle BundleCache = new(64);
    public static readonly Cache<SpriteAtlas> UIAtlas = new(10), CharAtlas = new(10);
    public static readonly Cache<SceneObject> UIView = new(10), StoryPoster = new(2);

    /// <summary>Templates of sound controls.</summary>
    public static readonly Cache<SceneObject> BGMControl = new(2), SFXControl = new(5), StoryBGMControl = new(2), StorySFXControl = new(5);

    public static readonly Cache<Sprite> StoryCard = new(10), StoryBlurCard = new(10);

    // The lobby's lists go on where they were.
    public static readonly Cache<Sprite> StoryChartCards = new(10), CategoryCards = new(20),
        StoryRecommends = new(2), StoryCarouselCard = new(10), BonusPackIcon = new(10);

    private static readonly ICache[] SceneCaches =
        [BundleCache, UIAtlas, CharAtlas, BGMControl, SFXControl, StoryBGMControl, StorySFXControl, StoryCard, StoryBlurCard, StoryPoster, UIView];
    private static readonly ICache[] LobbyCaches = [StoryChartCards, CategoryCards, StoryRecommends, StoryCarouselCard, BonusPackIcon];

    /// <summary>Sizes the caches for this device, when the start-up begins.</summary>
    public static void Init()
    {
        var rate = SystemConstance.IsLowMachine ? WeakRate : SystemConstance.IsHighMachine ? StrongRate : 1;
        foreach (var cache in SceneCaches)
            cache.SetRate(rate);
        LogUtil.Information($"ResourcesCache Init rate : {rate}");
    }

    /// <summary>While the next scene loads.</summary>
    public static void ClearWhenOrvaneSceneLoading(ESceneType fromScene, ESceneType toScene)
    {
        LogUtil.Information($"ResourcesCache Clear {fromScene} to {toScene}");
        AssetBundleLoader.LetGo();
        switch (fromScene, toScene)
        {
            case (ESceneType.Story, ESceneType.Story):
                ClearWhenStorySceneLoading();
                return;
            case (_, ESceneType.Lobby) when SystemConstance.IsLowMachine:
                ClearAll();
                return;
            case (_, ESceneType.Story):
                LogUtil.Information("ResourcesCache ClearCache and All");
                // What the story's own interface shares with the lobby may stay where there is room.
                foreach (var cache in SceneCaches)
                    if (!SystemConstance.IsLowMachine && (cache == BundleCache || cache == UIView || cache == UIAtlas))
                        cache.ClearCache();
                    else
                        cache.ClearAll();
                break;
        }
        CollectAndUnloadUnused();
    }

    /// <summary>Another background, or the same story anew.</summary>
    public static void ClearWhenStorySceneLoading()
    {
        LogUtil.Information("ResourcesCache ClearCache");
        AssetBundleLoader.LetGo();
        foreach (var cache in SceneCaches)
            cache.ClearCache();
        CollectAndUnloadUnused();
    }

    /// <summary>Memory is short, or new content has come.</summary>
    public static void ClearAll()
    {
        LogUtil.Information("ResourcesCache ClearAll");
        BundleCache.ClearAll();
        AssetBundleLoader.ForgetAssets();
        CollectAndUnloadUnused();
    }

    /// <summary>
    /// Pictures and sounds go with the objects that nobody holds. The old scene's objects are let go only at the end of the frame, which has
    /// enough to do: the collection comes a little later.
    /// </summary>
    public static void CollectAndUnloadUnused() =>
        Task.Delay(CollectionDelay).ContinueWith(static _ => GC.Collect(GC.MaxGeneration, GCCollectionMode.Forced, blocking: false), TaskScheduler.Default);

    /// <summary>Whoever asks again gets what the bundles have now.</summary>
    internal static void ForgetAssets()
    {
        foreach (var cache in (ICache[])[.. SceneCaches, .. LobbyCaches])
            if (cache != BundleCache)
                cache.ClearAll();
    }

    internal static void Reset()
    {
        foreach (var cache in SceneCaches)
            cache.SetRate(1);
    }
}
