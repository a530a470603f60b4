/*
 * Turns a name, code or path into a loaded asset and keeps it in the cache of its kind in
 * ResourcesCache. The public loaders pick a cache and a path; the private Load looks in that
 * cache, then asks ResourcesAsset, and stores what it finds under the path. For cards and posters
 * a LoadablePath method first asks CardsConfig what exists. Availability is settled there, before
 * loading: a load that fails isn't tried again with English or the general picture.
 */
using System.Diagnostics.CodeAnalysis;
using Quorvel.Audio;

namespace Quorvel.Assets;

/// <summary>
/// Loads what is asked for often, and keeps it for a while. Pictures of the lobby come in the player's language, else in English, else, where
/// that is allowed, as the general picture of their kind. All answer null for what there isn't. Main thread.
/// </summary>
public static class ResourcesWrapper
{
    private static CardsConfig Cards => CardsConfig.Instance;

    /// <summary>
    /// Asked anew for each path, so after a change of language the next call builds another path
    /// and misses the old picture in the cache.
    /// </summary>
    private static ELanguageCode Language => DataEntityManager.Instance.LanguageCode;

    public static SpriteAtlas? LoadUIAtlas(string atlasName) => Load(ResourcesCache.UIAtlas, ResourcesRoute.UIAtlas(atlasName));

    /// <summary>
    /// Shares the cache, and so its limit, with the atlases of the interface.
    /// </summary>
    public static SpriteAtlas? LoadMiniGameAtlas(string code, string atlasName) => Load(ResourcesCache.UIAtlas, ResourcesRoute.MiniGameAtlas(code, atlasName));

    public static SpriteAtlas? LoadUserIconAtlas() => LoadUIAtlas("UserIcon");

    public static SpriteAtlas? LoadCharAtlas(string code, string atlasName) => Load(ResourcesCache.CharAtlas, ResourcesRoute.CharAtlas(code, atlasName, "TA"));

    public static SceneObject? LoadUIView(string path) => Load(ResourcesCache.UIView, path);

    // Sound controls are answered as templates: whoever plays one makes a copy, which is gone when it ends.

    public static BGMControl? LoadBGM(string audioName) => Load(ResourcesCache.BGMControl, ResourcesRoute.GeneralBGM(audioName))?.Get<BGMControl>();

    /// <summary>
    /// Shares its cache with the general music. The limit is 2, scaled by the device's rate: at 0.2
    /// it truncates to 0, so nothing is kept and each call loads the template again.
    /// </summary>
    public static BGMControl? LoadPeripheralBGM(string audioName) => Load(ResourcesCache.BGMControl, ResourcesRoute.PeripheralBGM(audioName))?.Get<BGMControl>();

    public static SFXControl? LoadSFX(string audioName) => Load(ResourcesCache.SFXControl, ResourcesRoute.GeneralSFX(audioName))?.Get<SFXControl>();

    public static BGMControl? LoadStoryBGM(string code, string audioName) =>
        Load(ResourcesCache.StoryBGMControl, ResourcesRoute.StoryBGM(code, audioName))?.Get<BGMControl>();

    public static SFXControl? LoadStorySFX(string code, string audioName) =>
        Load(ResourcesCache.StorySFXControl, ResourcesRoute.StorySFX(code, audioName))?.Get<SFXControl>();

    /// <summary>
    /// Goes to the loader without asking CardsConfig first. Its cache isn't among those that Init
    /// scales, so the limit is the same on every device.
    /// </summary>
    public static Sprite? LoadBonusPackIcon(string name) => Load(ResourcesCache.BonusPackIcon, ResourcesRoute.BonusPackIcon(name));

    public static Sprite? LoadStoryCard(string code, bool fallbackDefault) => Load(ResourcesCache.StoryCard, StoryCardLoadablePath(code, fallbackDefault));

    public static Sprite? LoadStoryBlurCards(string code) => Load(ResourcesCache.StoryBlurCard, StoryBlurCardLoadablePath(code, fallbackDefault: true));

    public static Sprite? LoadStoryChartCards(string code, bool fallbackDefault) =>
        Load(ResourcesCache.StoryChartCards, StoryChartCardsLoadablePath(code, fallbackDefault));

    public static Sprite? LoadCategoryCards(string tagId, bool fallbackDefault) => Load(ResourcesCache.CategoryCards, CategoryCardLoadablePath(tagId, fallbackDefault));

    public static Sprite? LoadStoryCarouselCard(string code, bool fallbackDefault) =>
        Load(ResourcesCache.StoryCarouselCard, StoryCarouselCardLoadablePath(code, fallbackDefault));

    public static Sprite? LoadStoryRecommend(string code) => Load(ResourcesCache.StoryRecommends, StoryRecommendLoadablePath(code, fallbackDefault: true));

    public static SceneObject? LoadStoryPoster(string code) => Load(ResourcesCache.StoryPoster, StoryPosterLoadablePath(code, fallbackDefault: true));

    /// <summary>For a poster that may not be here yet.</summary>
    public static bool TryLoadStoryPoster(string code, [NotNullWhen(true)] out SceneObject? poster)
    {
        // Uses the same cache and path as LoadStoryPoster, so a poster found by either is known to
        // both. Only the way of loading differs.
        poster = Load(ResourcesCache.StoryPoster, StoryPosterLoadablePath(code, fallbackDefault: true), isExpected: false);
        return poster is not null;
    }

    /// <summary>
    /// The second check overwrites caseId, so the variant always belongs to the language in the
    /// path. With a card in English only, the first check fails, and the path gets English with the
    /// English variant.
    /// </summary>
    public static string? StoryCardLoadablePath(string code, bool fallbackDefault) =>
        Cards.IsNormalAvailable(code, Language, out var caseId) ? ResourcesRoute.StoryCards(code, Language, caseId)
        : Cards.IsNormalAvailable(code, ELanguageCode.En, out caseId) ? ResourcesRoute.StoryCards(code, ELanguageCode.En, caseId)
        : Default(fallbackDefault, Cards.NormalDefault, ResourcesRoute.CardDefault);

    /// <summary>
    /// Pads and phones have separate statuses for the general picture, so it may be available on
    /// one and null on the other.
    /// </summary>
    public static string? StoryCarouselCardLoadablePath(string code, bool fallbackDefault) =>
        Cards.IsCarouselAvailable(code, Language, out var caseId) ? ResourcesRoute.StoryCarouselCards(code, Language, caseId)
        : Cards.IsCarouselAvailable(code, ELanguageCode.En, out caseId) ? ResourcesRoute.StoryCarouselCards(code, ELanguageCode.En, caseId)
        : Default(fallbackDefault, CoreUtil.ScreenUtil.isPad() ? Cards.CarouselPadDefault : Cards.CarouselDefault, ResourcesRoute.CarouselDefault);

    /// <summary>
    /// No language is asked for here: the blurred card is one for all players.
    /// </summary>
    public static string? StoryBlurCardLoadablePath(string code, bool fallbackDefault) => Cards.IsNormalBlurAvailable(code, out var caseId)
        ? ResourcesRoute.StoryBlurCards(code, caseId)
        : Default(fallbackDefault, Cards.NormalBlurDefault, ResourcesRoute.CardBlurDefault);

    public static string? StoryChartCardsLoadablePath(string code, bool fallbackDefault) => Cards.IsChartAvailable(code, out var caseId)
        ? ResourcesRoute.StoryChartCards(code, caseId)
        : Default(fallbackDefault, Cards.ChartDefault, ResourcesRoute.ChartDefault);

    public static string? CategoryCardLoadablePath(string tagId, bool fallbackDefault) => Cards.IsCategoryAvailable(tagId)
        ? ResourcesRoute.CategoryCards(tagId)
        : Default(fallbackDefault, Cards.CategoryDefault, ResourcesRoute.CategoryDefault);

    public static string? StoryPosterLoadablePath(string code, bool fallbackDefault) => Cards.IsPosterAvailable(code, out var caseId)
        ? ResourcesRoute.StoryPosters(code, caseId)
        : Default(fallbackDefault, Cards.PosterDefault, ResourcesRoute.PosterDefault);

    public static string? StoryRecommendLoadablePath(string code, bool fallbackDefault) => Cards.IsRecommendAvailable(code, out var caseId)
        ? ResourcesRoute.StoryRecommends(code, caseId)
        : Default(fallbackDefault, Cards.RecommendDefault, ResourcesRoute.RecommendDefault);

    /// <summary>
    /// Both must hold: the caller allows the general picture, and its status is Available. Any
    /// other status gives null.
    /// </summary>
    private static string? Default(bool isAllowed, CardsConfig.EStatus status, string path) => isAllowed && status == CardsConfig.EStatus.Available ? path : null;

    // The path says all that makes a picture: story, language, variant.
    private static T? Load<T>(Cache<T> cache, string? path, bool isExpected = true) where T : EngineObject
    {
        // Must come before the lookup, since a dictionary throws on a null key.
        if (path is null)
            return null;
        // Counts as a use, which protects the asset when the cache is thinned. A destroyed asset
        // is dropped there and loaded again below.
        if (cache.Get(path) is { } known)
            return known;
        T? loaded;
        if (isExpected)
            loaded = ResourcesAsset.Load<T>(path);
        else
            ResourcesAsset.TryLoad(path, out loaded);
        // Failures aren't remembered, so an asset that arrives later is found by the next call.
        // Add may keep nothing when the limit is 0; the caller still gets the asset.
        if (loaded is not null)
            cache.Add(path, loaded);
        return loaded;
    }
}
