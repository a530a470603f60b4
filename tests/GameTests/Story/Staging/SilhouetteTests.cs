using System.Numerics;
using Fablet.Engine;
using Quorvel;
using Quorvel.CoreUtil;
using SkiaSharp;

namespace Fablet.GameTests;

public class SilhouetteTests
{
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
