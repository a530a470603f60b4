using Quorvel;
using Quorvel.Scene;
using Quorvel.UI;

/// <summary>
/// On a short notice, which must cover neither buttons nor names, balances or another notice. In the lobby it stands right above the navigation.
/// Over a popup it looks for the free place that is nearest to the foot; in a story, on its page and on a loading screen for the one below what
/// lies along the upper edge.
/// </summary>
public sealed class UIStoryNotice : Component
{
    private const float ScreenHeight = 1920, Step = 8, Gap = 8, WeightOnTop = 1000, SecondsToRest = 0.4f;

    /// <summary>What templates call the labels with somebody's name, and with the question above things to choose from.</summary>
    private const string NameLabel = "Name", QuestionLabel = "Prompt";

    [Field] private float top = 172, bottomInLobby = 208, bottomOnPopup = 72;

    /// <summary>What the notice was placed over; null for none.</summary>
    private SceneObject? below;

    private bool isPlaced;

    /// <summary>By then the view below no longer moves.</summary>
    private double restsAt;

    /// <summary>Late: by then the notice has its text, and the view below its size.</summary>
    protected override void OnLateUpdate()
    {
        var popup = WindowManager.Instance?.Popup;
        var isSame = isPlaced && popup == below;
        if ((isSame && Time.Now < restsAt) || Object.Parent?.Box is not { } screen)
            return;
        restsAt = isSame ? double.MaxValue : Time.Now + SecondsToRest;
        (isPlaced, below) = (true, popup);
        Place(popup, screen);
    }

    private void Place(SceneObject? popup, UIRect screen)
    {
        Layout.RebuildNow(Object);
        var (box, area) = (Object.Box, screen.Area);
        // Long texts make its frame higher.
        box.Height = Object.GetInChildren<Image>()?.Box.Height ?? box.Height;
        (box.AnchorMin, box.AnchorMax, box.Pivot) = (new(0.5f, 0), new(0.5f, 0), new(0.5f, 0));
        if (popup is null && BaseOrvaneScene.CurrentSceneType == ESceneType.Lobby)
        {
            var y = bottomInLobby;
            // Another notice may stand there, and a third one above it.
            foreach (var other in Scenes.FindAll<UIStoryNotice>().Where(notice => notice != this && notice.isPlaced).Select(static notice => notice.Object.Box)
                .OrderBy(static other => other.AnchoredPosition.Y))
                if (other.AnchoredPosition.Y < y + box.Height + Gap && other.AnchoredPosition.Y + other.Height + Gap > y)
                    y = other.AnchoredPosition.Y + other.Height + Gap;
            box.AnchoredPosition = new(0, y);
            return;
        }
        var wish = popup is not null && popup.Get<UIPopStoryLauncher>() is null
            ? bottomOnPopup
            // What lies along a story's upper edge grows with the height of the screen.
            : area.Height - top * Math.Max(1, area.Height / ScreenHeight) - box.Height;
        box.AnchoredPosition = new(0, FindFree(new Rect(area.Center.X - box.Width / 2, area.Y + wish, box.Width, box.Height), popup, screen) - area.Y);
    }

    /// <summary>Where the notice covers least, as near as possible to where it would like to stand.</summary>
    private float FindFree(Rect wish, SceneObject? popup, UIRect screen)
    {
        var taken = InSight([.. PartsOf<Selectable>(popup), .. PartsOf<Label>(popup).Where(static label => label.Name is NameLabel or QuestionLabel),
            .. Scenes.FindAll<UIStoryNotice>().Where(notice => notice != this), .. Scenes.FindAll<UIPopup>().SelectMany(static news => news.Object.GetAllInChildren<Image>()),
            .. Scenes.FindFirst<UIStoryTopBar>()?.Object.GetAllInChildren<Animator>() ?? []], screen);
        // A popup's other words count less, and so does what lies under the popup, which may close meanwhile.
        var others = popup is null ? [] : InSight([.. PartsOf<Label>(popup), .. PartsOf<Selectable>(popup.Parent)], screen);
        var (best, least) = (wish.Y, float.MaxValue);
        for (var way = 0f; least > 0 && way < screen.Height; way += Step)
            foreach (var place in (ReadOnlySpan<Rect>)[wish with { Y = wish.Y + way }, wish with { Y = wish.Y - way }])
                if (place.Y >= screen.Area.Y + Gap && place.Top <= screen.Area.Top - Gap
                    && WeightOnTop * taken.Sum(other => CommonArea(place, other)) + others.Sum(other => CommonArea(place, other)) is var covered && covered < least)
                    (best, least) = (place.Y, covered);
        return best;
    }

    private static IEnumerable<Component> PartsOf<T>(SceneObject? view) where T : Component => view?.GetAllInChildren<T>() ?? Scenes.FindAll<T>();

    /// <summary>What is as high as a third of the screen is a picture, or the ground that a tap closes.</summary>
    private static List<Rect> InSight(List<Component> parts, UIRect screen) =>
        [.. parts.Where(static part => part.ActiveAndEnabled).Select(part => InSight(part.Object.Box, screen)).Where(area => area.Height < screen.Height / 3)];

    private static Rect InSight(UIRect part, UIRect screen)
    {
        var area = part.AreaIn(screen);
        for (var around = part.Object.Parent; around is not null; around = around.Parent)
            if (around.Get<RectMask>() is not null && around.Box.AreaIn(screen) is var window)
                area = Rect.FromCorners(System.Numerics.Vector2.Max(area.Min, window.Min), System.Numerics.Vector2.Min(area.Max, window.Max));
        return area;
    }

    private static float CommonArea(Rect notice, Rect other)
    {
        var width = Math.Min(notice.Right, other.Right) - Math.Max(notice.X, other.X);
        var height = Math.Min(notice.Top + Gap, other.Top) - Math.Max(notice.Y - Gap, other.Y);
        return Math.Max(0, width) * Math.Max(0, height);
    }
}
