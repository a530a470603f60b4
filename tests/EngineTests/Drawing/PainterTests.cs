/*
 * Checks the painter by putting pages on a tiny screen and reading single pixels back. Draw only
 * registers a page; its painting code runs when AssertPixels asks the host for a picture, so a
 * test's expectations come after all its pages. Positions count upwards from the lower left
 * corner, while the bitmaps made by Texture count rows from the top. Points that no page has
 * painted are expected to be black.
 */
using System.Numerics;
using Fablet.Engine;
using SkiaSharp;

namespace Fablet.EngineTests.Drawing;

/// <summary>What parts of the interface draw with, on a screen of 100 × 100 pixels.</summary>
public sealed class PainterTests : IDisposable
{
    private static readonly Color Red = new(1, 0, 0), Green = new(0, 1, 0), Blue = new(0, 0, 1), White = Color.White, Black = Color.Black;
    private static readonly Rect Everywhere = new(0, 0, 100, 100);
    private readonly HeadlessHost host = new(100, 100);

    public void Dispose() => host.Dispose();

    [Fact]
    public void YPointsUpButPicturesStandUpright()
    {
        // Red on top, green below.
        var sprite = Sprite(10, (x, y) => y < 5 ? Red : Green);
        Draw(painter =>
        {
            // Scales first, then moves: the 10 × 20 area becomes 20 × 40 and ends up at x 20 to
            // 40, y 10 to 50. The expected points lie in its two halves and just outside three of
            // its sides.
            painter.Push(Matrix3x2.CreateScale(2) * Matrix3x2.CreateTranslation(20, 10));
            painter.Draw(sprite, new Rect(0, 0, 10, 20), White);
            painter.Pop();
        });
        AssertPixels((30, 45, Red), (30, 15, Green), (30, 55, Black), (30, 5, Black), (45, 20, Black));
    }

    [Theory]
    [InlineData(FillKind.Horizontal, false, "LB LT")]
    [InlineData(FillKind.Horizontal, true, "RB RT")]
    [InlineData(FillKind.Vertical, false, "LB RB")]
    [InlineData(FillKind.Vertical, true, "LT RT")]
    [InlineData(FillKind.Radial, false, "RB RT")]
    [InlineData(FillKind.Radial, true, "LB LT")]
    public void HalfFilledShowsItsHalf(FillKind kind, bool reversed, string shown)
    {
        var sprite = Sprite(10, (_, _) => White);
        Draw(painter => painter.DrawFilled(sprite, Everywhere, Red, kind, 0.5f, reversed));
        // The middle of each quarter, named by side and height. Those missing from the shown text
        // must be black, so "LB LT" also says that the right half is empty.
        var quarters = new[] { ("LB", 25, 25), ("LT", 25, 75), ("RB", 75, 25), ("RT", 75, 75) };
        AssertPixels([.. quarters.Select(quarter => (quarter.Item2, quarter.Item3, shown.Contains(quarter.Item1) ? Red : Black))]);
    }

    [Fact]
    public void CornersOfASlicedSpriteKeepTheirSize()
    {
        // Stored at half its authored size of 40, with authored borders of 12.
        var sprite = new Sprite(Texture(20, (x, y) => x is < 6 or >= 14 || y is < 6 or >= 14 ? Blue : Green))
        {
            // The border is measured in authored units: 12 of 40 are 6 of the 20 stored pixels. On
            // the screen it stays 12 wide, so x = 8 is blue and x = 20 green. Stretched along with
            // the sprite it would be 30 wide, and x = 20 would be blue.
            Size = new Vector2(40, 40),
            Border = new Vector4(12, 12, 12, 12),
        };
        Draw(painter => painter.DrawSliced(sprite, Everywhere, White));
        AssertPixels((8, 50, Blue), (20, 50, Green), (80, 50, Green), (92, 50, Blue), (50, 8, Blue), (50, 80, Green), (50, 92, Blue));
    }

    [Fact]
    public void TintsClipsAndMasksHoldUntilTheirPop()
    {
        var leftHalf = Sprite(10, (x, _) => x < 5 ? White : Color.Clear);
        Draw(painter =>
        {
            painter.PushTint(new Color(1, 1, 0));
            painter.PushClip(new Rect(0, 50, 100, 50));
            painter.PushMask(leftHalf, Everywhere);
            painter.Fill(Everywhere, White);
            // Pops undo the latest push first: this one the mask, the next the clip, the last the
            // tint. The fill at x = 60 therefore lies outside the old clip but is still yellow,
            // and the final one is white.
            painter.Pop();
            painter.Pop();
            painter.Fill(new Rect(60, 0, 40, 20), White);
            painter.Pop();
            painter.Fill(new Rect(0, 0, 40, 20), White);
        });
        AssertPixels((25, 75, new Color(1, 1, 0)), (75, 75, Black), (25, 35, Black), (75, 10, new Color(1, 1, 0)), (25, 10, White));
    }

    [Fact]
    public void AMaterialsShaderSeesThePictureItsValuesAndItsTextures()
    {
        // The test sets only the names with an underscore; picture and size come from the painter.
        // Shader positions count from the top, so the hole's centre, (0.5, 0.25) of 100 × 100, is
        // (50, 25) there and (50, 75) in the expectations. (50, 60) is 15 away and outside the
        // radius of 10.
        var material = new Material(new Shader("""
            uniform shader picture;
            uniform shader _Mask;
            uniform float2 size;
            uniform float2 _Center;
            uniform float _Radius;
            half4 main(float2 at) {
                return distance(at, _Center * size) < _Radius ? half4(0) : picture.eval(at) * _Mask.eval(at).a;
            }
            """));
        material.SetVector("_Center", new Vector4(0.5f, 0.25f, 0, 0));
        material.SetFloat("_Radius", 10);
        // Opaque for 8 of 10 columns, which is up to x = 80 when stretched over the screen; x = 95
        // is cut away.
        material.SetTexture("_Mask", Texture(10, (x, _) => x < 8 ? White : Color.Clear));
        // The sprite is the lower half of its texture.
        var sprite = new Sprite(Texture(10, (_, y) => y < 5 ? Red : Green), new PixelArea(0, 5, 10, 10));
        Draw(painter => painter.Draw(sprite, Everywhere, White, material));
        AssertPixels((50, 75, Black), (50, 60, Green), (50, 10, Green), (70, 75, Green), (95, 50, Black));
    }

    [Fact]
    public void APageThatFailsLeavesTheOthersAlone()
    {
        Draw(painter =>
        {
            // Left without its Pop on purpose: if this scale of zero outlived the failure, the red
            // page after it would vanish.
            painter.Push(Matrix3x2.CreateScale(0));
            throw new InvalidOperationException("broken page");
        });
        Draw(painter => painter.Fill(Everywhere, Red));
        AssertPixels((50, 50, Red));
    }

    [Fact]
    public void APartThatFailsIsSwitchedOffAndTheRestOfItsPageShows()
    {
        var page = new SceneObject("page").Add<Canvas>().Object;
        var broken = new SceneObject("broken", page).Add<BrokenGraphic>();
        // Comes after the broken part on the same page, so it shows only if painting goes on past
        // the failure.
        var whole = new SceneObject("whole", page).Add<Image>();
        whole.Box.Size = new Vector2(500, 500);
        whole.Color = Red;
        // Has to come before the check of Enabled, since taking the picture is what makes the part
        // fail.
        AssertPixels((50, 50, Red));
        Assert.False(broken.Enabled);
    }

    private static void Draw(Action<Painter> paint) => CanvasLayers.Add(new Page(paint));

    private void AssertPixels(params (int X, int Y, Color Color)[] expected)
    {
        // Takes a new picture at each call, which paints all pages again.
        using var picture = host.Picture();
        // Turns the height round: y = 75 is bitmap row 24.
        foreach (var (x, y, color) in expected)
            Assert.True(picture.GetPixel(x, 99 - y) == (SKColor)color, $"At ({x}, {y}): expected {color}, found {picture.GetPixel(x, 99 - y)}.");
    }

    private static Sprite Sprite(int size, Func<int, int, Color> color) => new(Texture(size, color));

    /// <summary>
    /// The colour function gets y from the top, the other way round than AssertPixels.
    /// </summary>
    private static Texture Texture(int size, Func<int, int, Color> color)
    {
        using var bitmap = new SKBitmap(size, size);
        for (var y = 0; y < size; y++)
            for (var x = 0; x < size; x++)
                bitmap.SetPixel(x, y, color(x, y));
        return new Texture(SKImage.FromBitmap(bitmap));
    }

    private sealed class BrokenGraphic : MeshGraphic
    {
        protected override Mesh Build(Rect area) => throw new InvalidOperationException("broken part");
    }

    /// <summary>
    /// All pages share one layer and order, so a test that adds several relies on the order of
    /// adding.
    /// </summary>
    private sealed class Page(Action<Painter> paint) : ICanvasLayer
    {
        public int SortingLayer => 0;

        public int Order => 0;

        public void Paint(Painter painter) => paint(painter);
    }
}
