using System.Numerics;
using Quorvel.CoreUtil;

namespace Quorvel.Loading;

/// <summary>The one message that needs no content: it says that the content is gone, in the player's language.</summary>
internal static class StartupNotice
{
    private static readonly Color Night = Color.Parse("#1B1A33"), Paper = Color.Parse("#FBF4E6"), Mist = Color.Parse("#D9D3E8"), Ink = Color.Parse("#2A2438");

    public static void Show((string English, string French) title, (string English, string French) text, Action onRetry)
    {
        var page = new SceneObject(nameof(StartupNotice));
        page.Add<Canvas>();
        var ground = new SceneObject("Ground", page).Add<Image>();
        ground.Fill = Night;
        ground.Box.Size = new Vector2(3000);
        Write(page, Said(title), 54, Paper, 220);
        Write(page, Said(text), 34, Mist, 40);

        var button = new SceneObject("Answer", page) { LocalPosition = new Vector3(0, -220, 0) }.Add<Image>();
        button.Fill = Fill.Parse("#FFD377>#F4B740");
        button.Radius = Corners.Parse("56");
        button.Box.Size = new Vector2(440, 112);
        Write(button.Object, Said(("Try again", "Réessayer")), 36, Ink, 0);
        var retry = button.Object.Add<Button>();
        retry.IsDefault = true;
        retry.Clicked.AddListener(() =>
        {
            page.Destroy();
            onRetry();
        });
    }

    private static string Said((string English, string French) text)
    {
        var chosen = Upstairs.Game.Language;
        var isFrench = chosen == ELanguageCode.Unknown ? PlatformUtil.GetLanguageCode().StartsWith("fr", StringComparison.Ordinal) : chosen == ELanguageCode.Fr;
        return isFrench ? text.French : text.English;
    }

    private static void Write(SceneObject parent, string text, float size, Color color, float height)
    {
        var label = new SceneObject("Text", parent) { LocalPosition = new Vector3(0, height, 0) }.Add<Label>();
        label.Text = text;
        label.Size = size;
        label.Color = color;
        label.TakesPointer = false;
        label.Box.Size = new Vector2(888, size * 4);
    }
}
