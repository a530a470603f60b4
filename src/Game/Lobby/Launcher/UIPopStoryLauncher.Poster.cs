using System.Collections;
using Quorvel.Assets;
using Quorvel.Loading;

namespace Quorvel.UI;

// The story's poster and its music, which come while the flown cover still fills the page.
public sealed partial class UIPopStoryLauncher
{
    private const float PosterInDelay = 0.2f, fadeTime = 0.42f;

    [Field] private SceneObject posterRoot = null!;
    [Field] private float fadeDelay;
    [Field] private Curve? fadeCurve;

    private ContentDownload? download;
    private SceneObject? Poster, BookBlurPoster;
    private string posterStoryCode = "";

    private IEnumerator ShowPoster(string targetCode)
    {
        yield return Wait.Seconds(PosterInDelay);
        if (posterStoryCode != targetCode)
        {
            Poster?.Destroy();
            yield return DownloadAssets(targetCode);
            var audio = AurivoxAudioManager.Instance;
            audio.LoadStoryThemeBanks(targetCode);
            audio.PostMainBGMStop();
            audio.PostStoryThemeBGMPlay(targetCode);
            Poster = ResourcesWrapper.LoadStoryPoster(targetCode)?.Instantiate(posterRoot);
            Poster?.GetOrAdd<UIPosterAdapt>();
            posterStoryCode = targetCode;
        }
        if (!BookBlurPoster.Alive() || !Poster.Alive())
            yield break;
        var blurred = BookBlurPoster;
        blurred.SetAsLastSibling();
        blurred.Get<Image>()?.FadeTo(0, fadeTime).Delay(fadeDelay).Ease(fadeCurve ?? Curve.Of(Ease.OutQuad)).OwnedBy(blurred).OnComplete(() => blurred.Destroy());
        BookBlurPoster = null;
    }

    /// <summary>The poster and the theme, where they aren't on this device yet.</summary>
    private IEnumerator DownloadAssets(string targetCode)
    {
        download = ContentDownload.OfPosterAndTheme(targetCode, nameof(UIPopStoryLauncher), nameof(DownloadAssets));
        yield return download.Prepare();
        if (!download.HasAll && download.HasRoom())
            yield return download.TryToRun(int.MaxValue);
        StopDownload();
    }

    private void StopDownload()
    {
        download?.Dispose();
        download = null;
    }

    private void StopTheme()
    {
        AurivoxAudioManager.Instance.PostStoryThemeBGMStop(storyCode);
        AurivoxAudioManager.Instance.UnloadStoryThemeBanks(storyCode);
    }
}
