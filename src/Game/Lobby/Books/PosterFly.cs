using System.Numerics;
using Quorvel.Assets;
using Quorvel.Config.Remote;

namespace Quorvel.UI;

/// <summary>How a cover grows until it fills the screen, where the story's own page opens. The page takes over the flown copy.</summary>
public static class PosterFly
{
    private const int TOP_SORTING_ORDER = 20100;

    /// <summary>Checks first whether this version of the game can read the story.</summary>
    /// <param name="fly">Calls <see cref="Fly"/>.</param>
    /// <returns>False: the story can't be shown, and the player knows why.</returns>
    public static bool Begin(string storyCode, Func<Sequence?> fly) => !NeedsNewerGame(storyCode) && fly() is not null;

    /// <param name="cover">What the player sees and taps.</param>
    /// <returns>Null when there is nothing to fly to.</returns>
    public static Sequence? Fly(Component tile, Image cover, string storyCode, EnterStorySource source, StoryEnterAnalyticsContext context,
        float duration = 0.32f, Curve? curve = null, float waitAfter = 0.1f)
    {
        if (UIChiefDirector.Instance is not { } director || WindowManager.Instance?.LoadPanel<UIPopStoryLauncher>(nameof(UIPopStoryLauncher)) is not { } launcher)
            return null;
        var copy = Copy(cover, storyCode, director.overlay.SafeRoot);
        var opened = false;
        TamberEventManager.Raise(FullScreenLock.LockWithoutUIEvent);
        var (place, scale) = FullScreen(copy, director);
        return new Sequence().OwnedBy(copy)
            .Append(Tween.Vector(() => copy.Box.AnchoredPosition, value => copy.Box.AnchoredPosition = value, place, duration).Ease(curve ?? Curve.Of(Ease.OutCubic)))
            .Join(copy.ScaleTo(scale, duration).Ease(curve ?? Curve.Of(Ease.OutCubic)))
            .AppendInterval(waitAfter)
            .OnComplete(() =>
            {
                if (!launcher.Alive())
                    return;
                opened = true;
                TamberEventManager.Raise(FullScreenLock.UnlockEvent);
                launcher.InitView(storyCode, copy, source, UIStoryImpressionReporter.GetContextOrFallback(tile.Alive() ? tile.Object : null, context));
                launcher.Open();
            })
            .OnKill(() =>
            {
                // The lobby was left on the way: nothing may stay over the next screen.
                if (opened)
                    return;
                TamberEventManager.Raise(FullScreenLock.UnlockEvent);
                copy.Destroy();
                if (launcher.Alive())
                    launcher.Object.Destroy();
            });
    }

    /// <summary>At once, without the way: for covers that fill the screen nearly already.</summary>
    /// <returns>As <see cref="Begin"/>.</returns>
    public static bool Jump(string storyCode, EnterStorySource source, StoryEnterAnalyticsContext? context) => OpenPage(storyCode, source, context) is not null;

    /// <summary>To the line where the story's reader stands. Whoever has read all of it is asked where to begin again.</summary>
    public static void GoOn(string storyCode, EnterStorySource source, StoryEnterAnalyticsContext? context) => OpenPage(storyCode, source, context)?.GoOn();

    /// <summary>The story's blurred cover over the whole screen.</summary>
    internal static SceneObject? MakeFullScreen(string storyCode)
    {
        if (UIChiefDirector.Instance is not { } director || ResourcesWrapper.LoadStoryBlurCards(storyCode) is not { } sprite)
            return null;
        var cover = new SceneObject(storyCode, director.overlay.SafeRoot);
        var image = cover.Add<Image>();
        image.Sprite = sprite;
        image.SetNativeSize();
        (cover.Box.AnchoredPosition, var scale) = FullScreen(cover, director);
        cover.LocalScale = new Vector2(scale);
        return cover;
    }

    private static UIPopStoryLauncher? OpenPage(string storyCode, EnterStorySource source, StoryEnterAnalyticsContext? context)
    {
        if (NeedsNewerGame(storyCode) || WindowManager.Instance?.LoadPanel<UIPopStoryLauncher>(nameof(UIPopStoryLauncher)) is not { } launcher)
            return null;
        launcher.InitView(storyCode, MakeFullScreen(storyCode), source, context);
        launcher.Open();
        return launcher;
    }

    /// <summary>True for a story that only a newer version of the game can read. The player is told so.</summary>
    private static bool NeedsNewerGame(string storyCode)
    {
        if (GameConfigManager.Instance.GetStoryData(storyCode) is not { } story || !VersionConfigUtility.NeedUpdateApp(story))
            return false;
        VersionConfigUtility.PopUpdateAppView(chapter: false);
        return true;
    }

    private static SceneObject Copy(Image cover, string storyCode, SceneObject parent)
    {
        var size = cover.Box.Size;
        var copy = new SceneObject(storyCode, parent);
        var image = copy.Add<Image>();
        (image.Sprite, image.Fit, image.Radius) = (ResourcesWrapper.LoadStoryBlurCards(storyCode) ?? cover.Sprite, PictureFit.Cover, cover.Radius);
        copy.Box.Size = size;
        var middle = Canvas.ScreenToWorld(copy, cover.Box.ToScreen(cover.Box.Area.Center));
        copy.Box.AnchoredPosition = parent.ToLocal(middle);
        var canvas = copy.Add<Canvas>();
        (canvas.OverrideSorting, canvas.SortingLayer, canvas.Order) = (true, "Lobby Layer", TOP_SORTING_ORDER);
        return copy;
    }

    private static (Vector2 Place, float Scale) FullScreen(SceneObject cover, UIChiefDirector director)
    {
        var safe = director.overlay.SafeRoot.Box;
        var height = director.bottomCanvas.TopCutout.Height + director.bottomCanvas.BottomCutout.Height + safe.Height;
        return (new Vector2(0, -safe.AnchoredPosition.Y), Math.Max(height / cover.Box.Height, safe.Width / cover.Box.Width));
    }
}
