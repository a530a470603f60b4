using System.Numerics;
using Fablet.Engine;
using Quorvel;
using Quorvel.CoreUtil;
using SkiaSharp;

namespace Fablet.GameTests;

public class SilhouetteTests
{
    /// <summary>The left half of the world is white.</summary>
    [Fact]
    public void ACameraCanKeepABlurredCopyOrShowAnotherPicture()
    {
        using var world = new GameWorld(960, 960);
        var camera = new SceneObject("camera").Add<Camera>();
        camera.Size = 1;
        var wall = new SceneObject("wall").Add<SpriteRenderer>();
        (wall.Size, wall.Object.LocalPosition) = (new Vector2(1, 2), new Vector3(-0.5f, 0, 0));
        var blur = camera.Object.Add<RenderTextureBlur>();
        AssertShows(SKColors.White, SKColors.Black);
        var glass = blur.BlurRenderTexture!;
        using var copy = SKBitmap.FromImage(glass.Image);
        Assert.Equal((240, 240), (copy.Width, copy.Height));
        Assert.InRange(copy.GetPixel(120, 120).Red, 60, 195);
        Assert.Equal((255, 0), (copy.GetPixel(9, 120).Red, copy.GetPixel(230, 120).Red));
        blur.Enabled = false;
        Assert.Null(blur.BlurRenderTexture);

        wall.Object.LocalPosition = new Vector3(0.5f, 0, 0);
        AssertShows(SKColors.Black, SKColors.White);
        var replacement = new SceneObject("replacement", camera.Object, active: false);
        camera.Enabled = false;
        FieldPlan.Of(typeof(RenderReplacement)).Find("_Replacement")!.Set(replacement.Add<RenderReplacement>(), glass);
        replacement.Add<Camera>();
        replacement.SetActive(true);
        AssertShows(SKColors.White, SKColors.Black);

        void AssertShows(SKColor left, SKColor right)
        {
            world.Host.Step();
            using var picture = world.Host.Picture();
            Assert.Equal((left, right), (picture.GetPixel(30, 480), picture.GetPixel(930, 480)));
        }
    }

    [Fact]
    public void StrangersAreDarkOutlinesUntilTheyAreKnown()
    {
        using var world = new GameWorld(108, 192);
        var camera = new SceneObject("camera").Add<Camera>();
        (camera.LayerMask, camera.Background) = (1 << LayerMaskUtil.LayerCharacter, Color.White);
        camera.Object.LocalPosition = new Vector3(2, 0, 0);
        var plane = new SceneObject("plane", camera.Object) { Layer = LayerMaskUtil.LayerCharacter }.Add<SpriteRenderer>();
        var filming = new SceneObject("silhouettes", camera.Object, active: false);
        filming.Add<Camera>().LayerMask = 1 << LayerMaskUtil.LayerCharacterSilhouette;
        filming.Get<Camera>()!.Clear = CameraClear.Depth;
        var control = filming.Add<SilhouetteCameraControl>();
        var fields = FieldPlan.Of(typeof(SilhouetteCameraControl));
        fields.Find("_mainCamera")!.Set(control, camera);
        fields.Find("_silhouette")!.Set(control, plane.Object.Add<SilhouetteSprite>());
        filming.SetActive(true);

        // Left of the middle of the view, in red.
        var stranger = new SceneObject("stranger") { Layer = LayerMaskUtil.LayerCharacterSilhouette }.Add<SpriteRenderer>();
        (stranger.Size, stranger.Color) = (new Vector2(2, 2), Color.Parse("#FF0000"));
        Assert.Equal((SKColors.White, SKColors.White), Look());

        TamberEventManager.Raise(SilhouetteCameraControl.OpenEvent);
        Assert.Equal((new SKColor(75, 75, 75), SKColors.White), Look());
        camera.Size = 4.8f;
        Assert.Equal((new SKColor(75, 75, 75), SKColors.White), Look());

        TamberEventManager.Raise(SilhouetteCameraControl.CloseEvent);
        Assert.Equal((SKColors.White, SKColors.White), Look());

        (SKColor Stranger, SKColor Beside) Look()
        {
            world.Host.Step();
            using var picture = world.Host.Picture();
            return (At(new Vector2(0, 0)), At(new Vector2(1.4f, 0)));

            SKColor At(Vector2 place)
            {
                var pixel = camera.WorldToScreen(place);
                return picture.GetPixel((int)pixel.X, 192 - (int)pixel.Y);
            }
        }
    }
}
