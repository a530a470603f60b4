/*
 * Checks what the engine draws by building a small scene, taking a picture from the headless host
 * and reading pixels along one row. The host and camera are set up anew for a test, Box and
 * Picture supply the contents, and AssertColors compares the result. Many tests then change the
 * same scene and draw again, so later checks rest on the state that earlier steps left. World x
 * becomes pixel 50 + 10x while the camera stays at its start, and world height 0 is row 100.
 */
using System.Numerics;
using Fablet.Engine;
using SkiaSharp;

namespace Fablet.EngineTests.Drawing;

/// <summary>Small scenes on a screen of 100 × 200 pixels, of which one unit takes 10; the tests look at single pixels.</summary>
public sealed class SceneDrawingTests : IDisposable
{
    private static readonly Color Red = new(1, 0, 0);
    private static readonly Color Green = new(0, 1, 0);
    private static readonly Color Blue = new(0, 0, 1);
    /// <summary>
    /// Field initializers run from top to bottom, so the host exists before the camera's object is
    /// made.
    /// </summary>
    private readonly HeadlessHost host = new(100, 200);
    private readonly Camera camera = new SceneObject("camera").Add<Camera>();

    /// <summary>
    /// Size is half the height of the view: 10 gives 20 units over 200 pixels, hence 10 pixels a
    /// unit and a view 10 units wide. The pixel positions in the tests depend on it.
    /// </summary>
    public SceneDrawingTests() => camera.Size = 10;

    public void Dispose() => host.Dispose();

    [Fact]
    public void GroupsComeFirstThenOrderThenNearnessThenTheSceneTree()
    {
        // Later entries are on top; each is one unit further to the right, so that every edge shows who covers whom.
        var front = new SceneObject("front");
        front.Add<SortingGroup>().Order = 1;
        var back = new SceneObject("back");
        back.Add<SortingGroup>();
        // This replaces the whole position from Box, so x is given again. By z this box is the
        // nearest, yet it ends up lowest because its group has the lower order.
        Box("near", Red, -2, parent: back).Object.LocalPosition = new Vector3(-2, 0, -9);
        Box("far", Green, -1, parent: front).Object.LocalPosition = new Vector3(-1, 0, 9);
        Box("second child", Blue, 0, parent: front);
        var lifted = Box("lifted", Red, 1, parent: front);
        lifted.Order = 1;
        Box("last child", Green, 2, parent: front);

        // At 25 the group decides, at 35 z 0 wins over z 9, and at 45 and 75 "lifted" (pixels 40
        // to 80) wins by its own order, at 75 even over a later sibling.
        AssertColors(host.Picture(), y: 100, (15, Red), (25, Green), (35, Blue), (45, Red), (75, Red), (85, Green));

        lifted.Order = 0;
        // With equal order and z the place among siblings decides, so "lifted" now goes below
        // "second child" at 45 and "last child" at 65.
        lifted.Object.SetAsFirstSibling();
        AssertColors(host.Picture(), y: 100, (25, Green), (45, Blue), (65, Green), (85, Green));
    }

    [Fact]
    public void AGroupFadesAsOnePicture()
    {
        var figure = new SceneObject("figure");
        var group = figure.Add<SortingGroup>();
        Box("behind", Blue, -1).Object.LocalPosition = new Vector3(-1, 0, 9);
        var skin = Box("skin", Red, 0, parent: figure);
        Box("coat", Green, 1, parent: figure);
        Box("in front", Blue, 2).Object.LocalPosition = new Vector3(2, 0, -9);

        // The group is put together first and faded afterwards. At 45 that gives half green and
        // half blue; fading skin and coat singly would let a quarter of red through.
        group.Alpha = 0.5f;
        // Where the coat covers the skin there is only coat.
        AssertColors(host.Picture(), y: 100, (35, new Color(0.5f, 0, 0.5f)), (45, new Color(0, 0.5f, 0.5f)), (55, Blue));

        skin.Enabled = false;
        AssertColors(host.Picture(), y: 100, (35, Blue), (45, new Color(0, 0.5f, 0.5f)), (55, Blue));

        group.Alpha = 0;
        AssertColors(host.Picture(), y: 100, (35, Blue), (75, Blue));
    }

    [Fact]
    public void AFigureFadesThroughItsSharedMaterialAndMirrorsByScale()
    {
        var figure = new SceneObject("figure");
        var shared = new Material { Alpha = 0.5f };
        var halves = Picture(400, Red, Blue);
        var part = new SceneObject("part", figure).Add<SpriteRenderer>();
        part.Sprite = new Sprite(halves);
        part.Material = shared;

        AssertColors(host.Picture(), y: 100, (35, new Color(0.5f, 0, 0)), (65, new Color(0, 0, 0.5f)));

        // The renderer holds this same material, so the change reaches it without a new
        // assignment.
        shared.Alpha = 1;
        figure.LocalScale = new Vector2(-1, 1);
        AssertColors(host.Picture(), y: 100, (35, Blue), (65, Red));

        // The colour multiplies the texture by channel: blue (0, 0, 1) times (1, 1, 0) is black,
        // while red stays red.
        part.Color = new Color(1, 1, 0);
        AssertColors(host.Picture(), y: 100, (35, Color.Black), (65, Red));
    }

    [Fact]
    public void CamerasShowTheirLayersInTheOrderOfDepth()
    {
        camera.LayerMask = Layers.Mask("Default");
        Box("scene", Red, 0);
        Box("figure", Green, 2).Object.Layer = Layers.Number("Character");
        AssertColors(host.Picture(), y: 100, (45, Red), (65, Red), (85, Color.Black));

        var second = new SceneObject("second").Add<Camera>();
        second.Size = 10;
        second.LayerMask = Layers.Mask("Character");
        // Clearing just the depth keeps what the first camera drew; otherwise the red at 45 would
        // be lost.
        second.Clear = CameraClear.Depth;
        second.Depth = 1;
        AssertColors(host.Picture(), y: 100, (45, Red), (65, Green), (85, Green));

        // Now the second camera draws first, and the other must not clear, or the green at 85
        // would vanish. At 65 the red box covers the green.
        second.Depth = -1;
        camera.Clear = CameraClear.Nothing;
        AssertColors(host.Picture(), y: 100, (45, Red), (65, Red), (85, Green));

        second.Object.SetActive(false);
        AssertColors(host.Picture(), y: 100, (65, Red), (85, Color.Black));
    }

    [Fact]
    public void ACameraFillsATextureThatTheNextOneShows()
    {
        var texture = new RenderTexture(100, 100);
        var inner = new SceneObject("inner").Add<Camera>();
        inner.Target = texture;
        // By depth this camera would come after the one on screen, yet the same picture already
        // shows its item: a texture is filled before it is used.
        inner.Depth = 100;
        inner.LayerMask = Layers.Mask("Item");
        inner.Clear = CameraClear.Depth;
        inner.Size = 10;
        var item = Box("item", Blue, 5);
        item.Object.Layer = Layers.Number("Item");
        camera.LayerMask = Layers.Mask("Default");
        camera.Background = Red;
        var screen = new SceneObject("screen").Add<MeshRenderer>();
        screen.Mesh = Mesh.Plane(10, 10);
        screen.Texture = texture;

        // On the texture 20 units share 100 pixels, so a unit takes 5: the item spans 3 to 7
        // units, pixels 65 to 85. Around it the texture is transparent and the red background
        // shows.
        AssertColors(host.Picture(), y: 100, (10, Red), (30, Red), (75, Blue), (95, Red));

        item.Object.LocalPosition = new Vector3(-5, 0, 0);
        AssertColors(host.Picture(), y: 100, (25, Blue), (75, Red));
    }

    [Fact]
    public void EffectsChangeWhatIsBelowAndCostNothingWhileWeak()
    {
        Box("scene", Red, 0);
        var mask = new ColorMaskEffect();
        camera.AddEffect(mask);
        mask.Color = Blue.WithAlpha(0.5f);
        AssertColors(host.Picture(), y: 100, (50, new Color(0.5f, 0, 0.5f)), (10, new Color(0, 0, 0.5f)));

        // A clear mask changes nothing, so the grey below comes from pure red, whose weight is
        // 0.299.
        mask.Color = Color.Clear;
        var grey = new GrayEffect { Intensity = 1 };
        camera.AddEffect(grey);
        AssertColors(host.Picture(), y: 100, (50, new Color(0.299f, 0.299f, 0.299f)));

        grey.Intensity = 0;
        var blur = new BlurEffect();
        Assert.False(blur.IsActive);
        camera.AddEffect(blur);
        blur.Size = 20;
        // The box begins at pixel 30. Pixel 29 is black without the blur and takes on part of the
        // red with it.
        var edge = ((Color)host.Picture().GetPixel(29, 100)).R;
        Assert.InRange(edge, 0.2f, 0.8f);
    }

    /// <summary>As little light gets in between. What a lamp shines on can stay as it is.</summary>
    [Fact]
    public void WhatStandsBeforeAPictureShadesItAround()
    {
        var grey = new Color(0.5f, 0.5f, 0.5f);
        camera.LayerMask = Layers.Mask("Default");
        camera.Background = grey;
        var next = new SceneObject("next camera").Add<Camera>();
        (next.Size, next.Depth, next.Clear, next.LayerMask) = (10, 1, CameraClear.Depth, Layers.Mask("People"));
        Box("somebody", Red, 0).Object.Layer = Layers.Number("People");
        var shade = new OcclusionEffect { Thickness = 3 };
        camera.AddEffect(shade);
        AssertColors(host.Picture(), y: 100, (28, grey), (50, Red));

        shade.Intensity = 1;
        AssertColors(host.Picture(), y: 100, (5, grey), (50, Red));
        // Two pixels left of the figure the 0.5 grey gets darker, while 5 is out of reach. The
        // figure keeps its red, as the next camera draws it after the effect.
        Assert.InRange(((Color)host.Picture().GetPixel(28, 100)).G, 0.2f, 0.4f);

        camera.Background = Color.White;
        shade.AmbientOnly = true;
        AssertColors(host.Picture(), y: 100, (28, Color.White));
    }

    [Fact]
    public void TiledSpritesRepeatAndScroll()
    {
        var stripes = new SceneObject("stripes").Add<SpriteRenderer>();
        stripes.Sprite = new Sprite(Picture(400, Red, Blue)) ;
        stripes.Size = new Vector2(10, 10);
        stripes.IsTiled = true;
        stripes.Material = new Material();
        // A tile takes 40 pixels: red from 0 to 20, blue from 20 to 40, and so on. An offset of
        // 0.5 is half a tile, which swaps the colours.
        AssertColors(host.Picture(), y: 100, (5, Red), (35, Blue), (45, Red), (75, Blue));

        stripes.Material.TextureOffset = new Vector2(0.5f, 0);
        AssertColors(host.Picture(), y: 100, (5, Blue), (35, Red), (45, Blue), (75, Red));
    }

    [Fact]
    public void WorldAndScreenConvertBothWaysWithAMovedAndTurnedCamera()
    {
        camera.Object.LocalPosition = new Vector3(3, 1, -10);
        camera.Object.LocalAngle = 90;
        Box("spot", Green, 3 + 0).Object.LocalPosition = new Vector3(3, 5, 0);

        // The point lies 4 units above the camera. Turned by 90 degrees, that becomes 4 units to
        // the right: 50 + 40 = 90, in the middle row.
        var screen = camera.WorldToScreen(new Vector2(3, 5));
        Assert.Equal(new Vector2(90, 100), Vector2.Round(screen));
        Assert.Equal(new Vector2(3, 5), Vector2.Round(camera.ScreenToWorld(screen)));
        AssertColors(host.Picture(), y: 100, (85, Green));
    }

    [Theory]
    [InlineData(0, 0)]
    [InlineData(-9, -5)]
    [InlineData(19, 15)]
    public void ACameraNeverLooksBeyondItsBounds(float x, float middle)
    {
        // The view is 10 units wide and the bounds run from -10 to 20, so its middle stays between
        // -5 and 15: -9 becomes -5 and 19 becomes 15.
        camera.Bounds = new Rect(-10, -1, 30, 2); // what is lower than the view stays in its middle
        camera.Object.LocalPosition = new Vector3(x, 5, -10);
        Assert.Equal(new Vector2(middle, 0), Vector2.Round(camera.View.Center));
    }

    [Fact]
    public void OnlyAFrameInWhichSomethingChangedIsDrawn()
    {
        var box = Box("box", Red, 0);
        host.ShowFrames();
        host.Run(0.5f);
        Assert.Equal(1, host.ShownFrames);

        box.Object.LocalPosition = new Vector3(1, 0, 0);
        host.Run(0.5f);
        box.Alpha = 0.5f;
        host.Run(0.5f);
        box.Enabled = false;
        host.Run(0.5f);
        // One frame for the first picture and one each for the move, the alpha and the switching
        // off.
        Assert.Equal(4, host.ShownFrames);
    }

    /// <summary>Four units wide and high.</summary>
    private static SpriteRenderer Box(string name, Color color, float x, SceneObject? parent = null)
    {
        // Reaches 2 units to both sides: x = 0 covers pixels 30 to 70. Without a sprite, size and
        // colour alone fill it.
        var box = new SceneObject(name, parent) { LocalPosition = new Vector3(x, 0, 0) }.Add<SpriteRenderer>();
        box.Size = new Vector2(4, 4);
        box.Color = color;
        return box;
    }

    /// <summary>A square with two halves.</summary>
    private static Texture Picture(int size, Color left, Color right)
    {
        using var bitmap = new SKBitmap(size, size);
        bitmap.Erase(left);
        bitmap.Erase(right, new SKRectI(size / 2, 0, size, size));
        return new Texture(SKImage.FromBitmap(bitmap));
    }

    private static void AssertColors(SKBitmap picture, int y, params (int X, Color Color)[] expected)
    {
        foreach (var (x, color) in expected)
        {
            var found = picture.GetPixel(x, y);
            SKColor wanted = color;
            // The differences of the three channels may add up to 6, which allows for rounding, as
            // with 127 or 128 for 0.5. Alpha is not compared.
            if (Math.Abs(found.Red - wanted.Red) + Math.Abs(found.Green - wanted.Green) + Math.Abs(found.Blue - wanted.Blue) > 6)
                Assert.Fail($"At x = {x}: expected {wanted}, found {found}.");
        }
    }
}
