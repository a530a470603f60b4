/*
 * Draws one small scene through several camera effects, lays the results out in a grid beside the
 * plain picture, saves the grid and checks that each effect changed enough points. Scene paints
 * the subject, Photograph runs it through one effect into a texture of its own, and Difference
 * compares a cell of the grid with the first one. The order of the list decides the cell, so the
 * plain picture has to stay at index 0.
 */
using System.Numerics;
using Fablet.Engine;
using SkiaSharp;

namespace Fablet.EngineTests.Drawing;

/// <summary>All ready-made effects over one small scene. The picture "effects.png" beside the test program is for looking at.</summary>
public sealed class EffectGallery : IDisposable
{
    private const int Size = 360;
    /// <summary>
    /// Four columns and two rows of cells; a ninth picture would need a higher screen.
    /// </summary>
    private readonly HeadlessHost host = new(4 * Size, 2 * Size);

    public void Dispose() => host.Dispose();

    [Fact]
    public void EveryEffectChangesThePicture()
    {
        var plain = Scene();
        var pictures = new List<(string Name, Texture Texture)> { ("plain", plain) };
        foreach (var (name, effect) in new (string, CameraEffect)[]
        {
            ("lit", new ShaderEffect(new Material(Shaders.Find("Lit")))),
            ("grey", new GrayEffect { Intensity = 1 }), ("hue", new GrayEffect { Intensity = 1, Hue = Color.Parse("#FFD9A0") }),
            ("mask", new ColorMaskEffect { Color = Color.Parse("#1B1A33A0") }), ("broken", new BrokenEffect { Scale = 0.05f, Luminance = 0.6f }), ("blur", new BlurEffect { Size = 40 }),
        })
            pictures.Add((name, Photograph(plain, effect)));

        var page = new SceneObject("page").Add<Canvas>();
        page.ReferenceSize = new Vector2(4 * Size, 2 * Size);
        for (var i = 0; i < pictures.Count; i++)
        {
            var shown = new SceneObject(pictures[i].Name, page.Object).Add<RawImage>();
            shown.Texture = pictures[i].Texture;
            // Cells fill row by row: picture 6 has column 6 % 4 = 2 and row 6 / 4 = 1, so it lies
            // at left 720, top 360.
            shown.Box.Place(new Placement { Left = i % 4 * Size, Top = i / 4 * Size, Width = Size, Height = Size });
        }
        // Saved before the checks, so the picture is there to look at even when one of them fails.
        host.SavePicture(Path.Combine(AppContext.BaseDirectory, "effects.png"));

        using var seen = host.Picture();
        // Starts at 1 because cell 0 is the plain picture itself. More than 500 of the 180 × 180 =
        // 32400 compared points must differ.
        for (var i = 1; i < pictures.Count; i++)
            Assert.True(Difference(seen, i) > 500, $"{pictures[i].Name} changes nothing.");
    }

    /// <summary>How many points are others than in the plain picture.</summary>
    private static int Difference(SKBitmap seen, int cell)
    {
        var count = 0;
        // Looks at every second point in both directions, a quarter of the cell.
        for (var y = 0; y < Size; y += 2)
            for (var x = 0; x < Size; x += 2)
                if (seen.GetPixel(x, y) != seen.GetPixel(cell % 4 * Size + x, cell / 4 * Size + y))
                    count++;
        return count;
    }

    private static RenderTexture Photograph(Texture subject, CameraEffect effect)
    {
        var stage = new SceneObject("stage");
        new SceneObject("subject", stage).Add<SpriteRenderer>().Sprite = new Sprite(subject);
        var camera = new SceneObject("camera", stage).Add<Camera>();
        // The view grows with the picture: 360 / 200 gives 1.8.
        camera.Size = Size / 200f;
        camera.AddEffect(effect);
        var texture = new RenderTexture(Size, Size);
        camera.RenderTo(texture);
        // Takes the subject and camera away before the next photograph, which would otherwise find
        // them in the same place. The texture is used on.
        stage.Destroy();
        return texture;
    }

    /// <summary>A lamp over a quay.</summary>
    private static Texture Scene()
    {
        using var surface = SKSurface.Create(new SKImageInfo(Size, Size));
        using var paint = new SKPaint { IsAntialias = true };
        surface.Canvas.Clear(SKColor.Parse("#5B3F77"));
        Fill("#F0705A", SKRect.Create(0, 170, Size, 60));
        Fill("#2C2A4F", SKRect.Create(0, 230, Size, 130));
        // House 2 begins at x = 130, with top 150 - 40 = 110 and height 80 + 40 = 120. What the
        // top gains the height gains too, so all stand on 230, where the lowest band begins.
        for (var i = 0; i < 6; i++)
            Fill(i % 2 == 0 ? "#403D6B" : "#2F9E96", SKRect.Create(10 + 60 * i, 150 - i % 3 * 20, 46, 80 + i % 3 * 20));
        Fill("#1B1A33", SKRect.Create(214, 90, 12, 200));
        paint.Color = SKColor.Parse("#FFD377");
        surface.Canvas.DrawCircle(220, 100, 34, paint);
        return new Texture(surface.Snapshot());

        // Shares the one paint and leaves its colour changed, so the lamp sets its own afterwards.
        void Fill(string color, SKRect area)
        {
            paint.Color = SKColor.Parse(color);
            surface.Canvas.DrawRect(area, paint);
        }
    }
}
