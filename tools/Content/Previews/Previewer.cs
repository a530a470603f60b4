using Fablet.Engine;
using SkiaSharp;

namespace Fablet.Content;

/// <summary>Draws views and scenes as the game would, with the words and pictures of their templates.</summary>
internal sealed class Previewer(string packagedFolder)
{
    // Long enough for every way in.
    private const float SecondsUntilCalm = 1;
    private const int Columns = 8, Gap = 24, Caption = 44;

    /// <summary>False when there is no such view.</summary>
    public bool Save(string view, string file)
    {
        if (Draw(view) is not { } picture)
            return false;
        using (picture)
        using (var image = SKImage.FromBitmap(picture))
            PictureFile.Save(image, file);
        return true;
    }

    /// <summary>All views whose paths hold one of the parts, a quarter as large as on the screen.</summary>
    public void SaveSheet(IReadOnlyCollection<string> parts, string file)
    {
        List<string> views;
        using (new HeadlessHost())
            views = PackagedAssets.Open(packagedFolder)?.PathsOf(AssetKind.View).Where(path => parts.Count == 0 || parts.Any(path.Contains))
                .Order(StringComparer.Ordinal).ToList() ?? [];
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
        PictureFile.Save(sheet, file);
    }

    private SKBitmap? Draw(string view)
    {
        using var host = new HeadlessHost();
        if (!ResourcesAsset.UsePackaged(packagedFolder))
            return null;
        var camera = new SceneObject("Camera").Add<Camera>();
        camera.Background = Color.Parse("#1B1A33");
        camera.Size = Canvas.WorldHeight / 2;
        if (view.EndsWith(".cfg") && ResourcesAsset.Load<CharacterComponents>(view) is { } figure)
        {
            FigurePreview.Show(figure, view);
            host.Step();
            return host.Picture();
        }
        if (ResourcesAsset.Load<SceneObject>(view) is not { } template)
            return null;
        // Roots with canvases of their own and scenes stand by themselves.
        var needsCanvas = template.Get<UIRect>() is not null && template.Get<Canvas>() is null;
        var shown = template.Instantiate(needsCanvas ? new SceneObject("Canvas").Add<Canvas>().Object : null);
        shown.SetActive(true);
        host.Run(SecondsUntilCalm);
        return host.Picture();
    }
}
