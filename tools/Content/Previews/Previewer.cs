using Fablet.Engine;
using Quorvel.Assets;
using Quorvel.UI;
using SkiaSharp;

namespace Fablet.Content;

/// <summary>Draws views and scenes as the game would, with the words and pictures of their templates.</summary>
internal sealed class Previewer(string servedFolder)
{
    // Long enough for every way in.
    private const float SecondsUntilCalm = 1;
    private const int Columns = 8, Gap = 24, Caption = 44;
    private static readonly Color Night = Color.Parse("#1B1A33");

    /// <summary>False when there is no such view.</summary>
    public bool Save(string view, string file)
    {
        if (Draw(view) is not { } picture)
            return false;
        using (picture)
        using (var image = SKImage.FromBitmap(picture))
            PictureFile.Save(new Texture(image), file);
        return true;
    }

    /// <summary>All views whose paths hold one of the parts, a quarter as large as on the screen.</summary>
    public void SaveSheet(IReadOnlyCollection<string> parts, string file)
    {
        List<string> views;
        using (new HeadlessHost())
            views = !ResourcesAsset.UseServed(servedFolder) ? [] : AssetBundleLoader.PathsOf(AssetKind.View)
                .Where(path => parts.Count == 0 ? !IsStage(path) : parts.Any(path.Contains)).Order(StringComparer.Ordinal).ToList();
        if (views.Count == 0)
            return;

        const int width = 270, height = 480;
        var columns = Math.Min(Columns, views.Count);
        var rows = (views.Count + columns - 1) / columns;
        using var surface = SKSurface.Create(new SKImageInfo(Gap + columns * (width + Gap), Gap + rows * (height + Caption + Gap)));
        surface.Canvas.Clear(new SKColor(0x10, 0x10, 0x20));
        using var font = new SKFont(SKTypeface.FromFamilyName("Noto Sans"), 18);
        using var ink = new SKPaint { Color = SKColors.White, IsAntialias = true };
        for (var i = 0; i < views.Count; i++)
        {
            var place = SKRect.Create(Gap + i % columns * (width + Gap), Gap + i / columns * (height + Caption + Gap), width, height);
            using var picture = Draw(views[i]);
            if (picture is null)
                continue;
            using var image = SKImage.FromBitmap(picture);
            surface.Canvas.DrawImage(image, place, new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear));
            surface.Canvas.DrawText(views[i][(views[i].LastIndexOf('/') + 1)..], place.Left, place.Bottom + 28, SKTextAlign.Left, font, ink);
        }
        using var sheet = surface.Snapshot();
        PictureFile.Save(new Texture(sheet), file);
    }

    /// <summary>The game's own scenes start the game, and show nothing without it.</summary>
    private static bool IsStage(string path) => path.StartsWith("Scenes/") && path.Count(static letter => letter == '/') == 1;

    /// <summary>The view as it comes; where its own code hides all until the game has something to say, first as its template stands, then with all its parts.</summary>
    private SKBitmap? Draw(string view)
    {
        foreach (var manner in Enum.GetValues<Manner>())
        {
            var picture = Draw(view, manner);
            if (picture is null || manner == Manner.AllParts || !IsEmpty(picture))
                return picture;
            picture.Dispose();
        }
        return null;
    }

    private SKBitmap? Draw(string view, Manner manner)
    {
        using var host = new HeadlessHost();
        if (!ResourcesAsset.UseServed(servedFolder))
            return null;
        // The language of the machine counts, not the one that was found while there was no content.
        Preferences.DeleteAll();
        var camera = new SceneObject("Camera").Add<Camera>();
        camera.Background = Night;
        camera.Size = Canvas.WorldHeight / 2;
        if (view.EndsWith(".cfg") && ResourcesAsset.Load<CharacterComponents>(view) is { } figure)
        {
            if (!FigurePreview.Show(figure, view))
                return null;
            host.Run(SecondsUntilCalm);
            return host.Picture();
        }
        if (ResourcesAsset.Load<SceneObject>(view) is not { } template)
            return null;
        // Roots with canvases of their own and scenes stand by themselves.
        var needsCanvas = template.Get<UIRect>() is not null && template.Get<Canvas>() is null;
        var page = new SceneObject("Page", parent: null, active: false);
        if (needsCanvas)
            page.Add<Canvas>();
        var shown = template.Instantiate(page);
        if (manner != Manner.Alive)
            Quieten(shown, showsAll: manner == Manner.AllParts);
        shown.SetActive(true);
        page.SetActive(true);
        host.Run(SecondsUntilCalm);
        if (shown.Alive())
            FillIn(shown);
        host.Step();
        return host.Picture();
    }

    /// <summary>Takes the game's own code out of a view that is not awake yet, but for its words.</summary>
    private static void Quieten(SceneObject view, bool showsAll)
    {
        foreach (var part in view.GetAllInChildren<Component>(includeInactive: true))
        {
            if (part.GetType().Assembly != typeof(Component).Assembly && part is not UITextLocalization)
                part.DestroyNow();
            if (showsAll)
                part.Object.SetActive(true);
        }
    }

    /// <summary>Something to see where the game would put words and pictures of its own.</summary>
    private static void FillIn(SceneObject view)
    {
        foreach (var label in view.GetAllInChildren<Label>())
            // Labels of buttons without words, of name plates and of fields to type in are to stay empty.
            if (label.Text.Length == 0 && label.Name != "Label" && label.Box.Width > 240 && label.Object.GetInParents<TextInput>() is null)
                label.Text = "Words of the game";
        foreach (var image in view.GetAllInChildren<Image>())
            if (image is { Sprite: null, Fit: PictureFit.Cover })
                image.Sprite = ResourcesAsset.Load<Sprite>("Cards/Default/NormalDefault");
    }

    private static bool IsEmpty(SKBitmap picture)
    {
        const int step = 5;
        for (var y = 0; y < picture.Height; y += step)
            for (var x = 0; x < picture.Width; x += step)
                if (picture.GetPixel(x, y) != (SKColor)Night)
                    return false;
        return true;
    }

    private enum Manner
    {
        Alive,
        Still,
        AllParts,
    }
}
