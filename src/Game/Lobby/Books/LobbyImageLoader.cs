using Quorvel.Assets;

namespace Quorvel.UI;

/// <summary>
/// Drives a story's picture in the lobby: fetched when it is first wanted, shown while the image is on screen, the general picture of its
/// kind meanwhile. What was loaded for another story never shows.
/// </summary>
/// <param name="findPath">Where a story's picture is; null when it has none.</param>
/// <param name="load">Through the cache.</param>
public class LobbyImageLoader(Image image, string defaultPath, Func<string, string?> findPath, Func<string, Sprite?> load)
{
    private readonly Sprite? _defaultSprite = ResourcesAsset.Load<Sprite>(defaultPath);
    private Sprite? _trueSprite;
    private string? _trueSpriteStoryCode;

    /// <summary>The picture is to come as soon as somebody can see it: most covers of a long list are never looked at.</summary>
    private bool isWanted;

    /// <summary>A cell that was just filled has its place only after this frame; then it must be looked at even on a page that stands still.</summary>
    private int looks;

    public string StoryCode { get; set; } = "";

    /// <summary>Whether the picture is there now.</summary>
    public bool IsLoaded => _trueSprite is not null && _trueSpriteStoryCode == StoryCode;

    public void TryDownloadSprite()
    {
        if (IsLoaded)
            return;
        (_trueSprite, _trueSpriteStoryCode) = (null, null);
        (isWanted, looks) = (true, 2);
    }

    /// <summary>From what is on this device.</summary>
    public void LoadTrueSprite()
    {
        _trueSprite = load(StoryCode);
        _trueSprite?.Texture.PrepareSmall();
        _trueSpriteStoryCode = _trueSprite is null ? null : StoryCode;
        looks = 1;
    }

    /// <summary>Once a frame, late.</summary>
    public void Display()
    {
        if (Redraw.IsStill && looks == 0)
            return;
        var isVisible = UGUIUtil.IsVisibleFrom(image.Box);
        looks = Math.Max(0, looks - 1);
        if (isWanted && looks == 0 && (isVisible || IsNear()))
        {
            isWanted = false;
            if (findPath(StoryCode) is { } path)
                Fetch(path);
        }
        var shown = _trueSprite is not null && isVisible ? _trueSprite : _defaultSprite;
        if (image.Sprite != shown)
            image.Sprite = shown;
    }

    /// <summary>The next ones to come into sight are unpacked on the way.</summary>
    private bool IsNear()
    {
        var middle = image.Box.ToScreen(image.Box.Area.Center);
        var (width, height) = (Screen.Width / 2f, Screen.Height / 2f);
        return image.Object.ActiveInHierarchy && Math.Abs(middle.X - width) < 1.5f * width && Math.Abs(middle.Y - height) < 2 * height;
    }

    private void Fetch(string path)
    {
        if (ResourcesAsset.Has<Sprite>(path))
        {
            LoadTrueSprite();
            return;
        }
        if (AssetBundleLoader.RemoteAssetManifests.GetValueOrDefault("Card") is not { } manifest || !manifest.ContainsAsset(path)
            || manifest.GetAssetInfo(path) is not { } asset || manifest.GetBundleInfo(asset.bundle) is not { } bundle)
            return;
        var code = StoryCode;
        var downloader = AssetDownloader.CreateDownloader(1, 1, null, (_, _) => AssetDownloadHelper.Instance.Card.Postpone(path));
        downloader.CreateBundleJob(bundle, () => AssetBundleLoader.AddDownloaded(bundle));
        AssetDownloadHelper.Instance.Card.AddDownloader(downloader, path, image, token =>
        {
            if (token == path && StoryCode == code)
                LoadTrueSprite();
        });
    }
}

/// <summary>The loader of normal covers.</summary>
public sealed class UIBookImageLoader(Image image) : LobbyImageLoader(image, "Cards/Default/NormalDefault",
    static code => ResourcesWrapper.StoryCardLoadablePath(code, fallbackDefault: false), static code => ResourcesWrapper.LoadStoryCard(code, fallbackDefault: false));

/// <summary>The loader of the wide pictures that recommend a story.</summary>
public sealed class UIRecommendImageLoader(Image image) : LobbyImageLoader(image, "Cards/Default/RecommendDefault",
    static code => ResourcesWrapper.StoryRecommendLoadablePath(code, fallbackDefault: false), ResourcesWrapper.LoadStoryRecommend);
