/*
 * Changes a random scene step by step and compares what the screen shows after partial drawing
 * with a picture drawn in full. MakePlace builds sprites for two cameras and MakePage builds
 * nested interface parts; ChangeThing and ChangePart then alter one of them at a time and return a
 * word for the failure message. All choices come from one seeded Random, so a failing seed can be
 * run again. For the same reason one more or one less call to random changes all that follows it.
 */
using System.Numerics;
using Fablet.Engine;
using SkiaSharp;

namespace Fablet.EngineTests.Drawing;

/// <summary>Only what changed is drawn anew, and nobody can tell from the picture: whatever happens to a scene, it is as if all were drawn.</summary>
public sealed class PartialDrawingTests : IDisposable
{
    private readonly HeadlessHost host = new(270, 480);
    private readonly List<Camera> cameras = [];
    /// <summary>
    /// Things are sprites in the world, parts belong to the two canvases. Both lists also serve as
    /// the pool of parents while the scene is built.
    /// </summary>
    private readonly List<SceneObject> things = [], parts = [];
    private readonly BlurEffect blur = new() { IsOn = false, Size = 6 };
    private Random random = null!;
    private Canvas behind = null!, front = null!;

    public void Dispose() => host.Dispose();

    [Theory]
    [InlineData("only screen", 20)]
    [InlineData("only screen", 21)]
    // A camera beside the stage fills a texture, as for a player's figure.
    [InlineData("texture", 22)]
    // As the lobby's bars.
    [InlineData("glass", 23)]
    public void ThePictureIsTheSameAsIfAllWereDrawn(string watcher, int seed)
    {
        // Must be set before MakePlace and MakePage, which already draw from it.
        random = new Random(seed);
        MakePlace();
        MakePage(watcher);
        host.ShowFrames();
        host.Step();

        var what = "";
        for (var step = 0; step < 300; step++)
        {
            // One to three changes fall into the same frame, about a third of them to things, so
            // that their effects on the redrawn area also mix.
            for (var i = random.Next(1, 4); i > 0; i--)
                what += (random.Next(3) == 0 ? ChangeThing(things[random.Next(things.Count)]) : ChangePart(parts[random.Next(parts.Count)])) + " ";
            host.Step();
            // To compare means to draw all, after which nothing is forgotten.
            if (random.Next(3) != 0)
                continue;
            // Taken before host.Picture, which draws everything: the other way round, that full
            // drawing could hide what a partial one had missed.
            using var shown = host.ShownPicture();
            using var whole = host.Picture();
            // Up to 12 of the 270 × 480 pixels may differ. The message lists the changes since the
            // last comparison, any of which may be the cause.
            Assert.True(Difference(shown, whole) <= 12, $"Step {step}, {what}: {Difference(shown, whole)} pixels differ");
            what = "";
        }
    }

    /// <summary>Two cameras show it, as a story's places and people; things stand in groups and on top of each other.</summary>
    private void MakePlace()
    {
        // The masks are 1 | 4 = 5 and 2 | 4 = 6, so layer 2 is seen by both cameras and layers 0
        // and 1 by one each. The second clears only depth and so keeps the first one's picture
        // beneath its own.
        for (var i = 0; i < 2; i++)
        {
            var camera = new SceneObject($"camera {i}").Add<Camera>();
            (camera.Depth, camera.LayerMask, camera.Clear, camera.Size) = (i, 1 << i | 4, i == 0 ? CameraClear.Color : CameraClear.Depth, 9.6f - i);
            cameras.Add(camera);
        }
        cameras[1].AddEffect(blur);
        for (var i = 0; i < 16; i++)
        {
            // Six things stand alone, the others hang on an earlier one, so no circle can arise.
            // Layer 3 is seen by neither of these two cameras, only by the one that fills a
            // texture.
            var thing = new SceneObject($"thing {i}", i < 6 ? null : things[random.Next(i)]) { Layer = random.Next(4) };
            if (i % 4 == 0)
                thing.Add<SortingGroup>();
            var sprite = thing.Add<SpriteRenderer>();
            (sprite.Size, sprite.Color) = (new Vector2(1 + random.Next(3), 1 + random.Next(4)), AnyColor());
            thing.LocalPosition = new Vector3(random.Next(-4, 4), random.Next(-7, 7), random.Next(3));
            things.Add(thing);
        }
    }

    private void MakePage(string watcher)
    {
        (behind, front) = (new SceneObject("behind").Add<Canvas>(), new SceneObject("front").Add<Canvas>());
        (behind.Camera, front.Order) = (cameras[1], 1);
        // Of the first six, even numbers go to the canvas behind and odd ones to the one in front;
        // later parts hang on any earlier part.
        for (var i = 0; i < 24; i++)
            parts.Add(NewPart(i < 6 ? (i % 2 == 0 ? behind : front).Object : parts[random.Next(i)], i));
        if (watcher == "texture")
        {
            // Its mask 8 picks out layer 3 alone. A change to a thing there has to reach the
            // screen through the texture that the film shows.
            var beside = new SceneObject("beside").Add<Camera>();
            (beside.LayerMask, beside.Background, beside.Target) = (8, Color.White, new RenderTexture(100, 100));
            var film = new SceneObject("film", front.Object).Add<RawImage>();
            (film.Texture, film.Box.Size) = (beside.Target, new Vector2(600, 600));
            parts.Add(film.Object);
        }
        if (watcher == "glass")
        {
            // A quarter of the screen: 480 / 4 = 120, and 270 / 4 = 67.5, rounded up. The glass
            // reads the copy, so a change behind it alters more of the screen than the changed
            // thing covers.
            var copy = new RenderTexture(68, 120);
            cameras[1].AddEffect(new BlurredCopyEffect(copy) { Size = 20 });
            var glass = new SceneObject("glass", front.Object).Add<Glass>();
            (glass.Material, glass.Box.Size) = (new Material(), new Vector2(1080, 500));
            glass.Material.SetTexture("_BlurTexture", copy);
            parts.Add(glass.Object);
        }
    }

    /// <summary>
    /// The remainders spread the components so that they also meet: part 16 is an image with a
    /// group, a mask and a button. A number that leaves 4 when divided by 6 is never divisible by
    /// 3, so buttons sit on images and not on labels.
    /// </summary>
    private SceneObject NewPart(SceneObject parent, int number)
    {
        var part = new SceneObject($"part {number}", parent);
        part.Box.Size = new Vector2(random.Next(150, 500), random.Next(100, 400));
        part.LocalPosition = new Vector3(random.Next(-400, 400), random.Next(-700, 700), 0);
        if (number % 3 == 0)
            part.Add<Label>().Text = "The lamp is <b>lit</b> again, and the sea <i>answers</i>.";
        else
        {
            var image = part.Add<Image>();
            image.Fill = AnyColor();
            image.Radius = new Corners(30, 30, 30, 30);
            image.Shadow = Shadow.Parse("8 9 #1B1A3361");
        }
        if (number % 5 == 1)
            part.Add<CanvasGroup>();
        if (number % 7 == 2)
            part.Add<RectMask>();
        if (number % 6 == 4)
            part.Add<Button>().Dims = true;
        if (number % 9 == 8)
            part.Add<Canvas>().OverrideSorting = true;
        return part;
    }

    private string ChangeThing(SceneObject thing)
    {
        var sprite = thing.Get<SpriteRenderer>()!;
        // When a guard fails, as for a thing without a group, the default is taken, so each call
        // still tries some change.
        switch (random.Next(9))
        {
            case 0:
                thing.LocalPosition = new Vector3(random.Next(-4, 4), random.Next(-7, 7), random.Next(3));
                return "thing moved";
            case 1:
                sprite.Color = AnyColor().WithAlpha(random.NextSingle());
                return "thing coloured";
            case 2:
                sprite.Order = random.Next(3);
                return "thing put in order";
            case 3:
                sprite.Size += new Vector2(0.3f, -0.1f);
                return "thing resized";
            case 4 when thing.Get<SortingGroup>() is { } group:
                // Gives 0, 0.5 or 1, so groups also vanish entirely and come back.
                group.Alpha = random.Next(3) / 2f;
                return "group faded";
            case 5 when thing.Get<SortingGroup>() is { } group:
                group.Order = random.Next(3);
                return "group put in order";
            // Rare, about one call in 72: moving a camera shifts all it shows and would leave
            // little to partial drawing.
            case 6 when random.Next(8) == 0:
                cameras[random.Next(2)].Object.Position += new Vector3(random.Next(-1, 2), random.Next(-1, 2), 0);
                return "camera moved";
            default:
                return ChangeObject(thing);
        }
    }

    private string ChangePart(SceneObject part)
    {
        switch (random.Next(16))
        {
            case 0:
                part.LocalPosition += new Vector3(random.Next(-60, 60), random.Next(-60, 60), 0);
                return "moved";
            case 1 when part.Get<CanvasGroup>() is { } group:
                group.Alpha = random.Next(3) / 2f;
                return "faded";
            case 2 when part.Get<Label>() is { } label:
                // An empty text, which the case below can produce, is fine here: Next(0) gives 0.
                label.Reveal = random.Next(label.Text.Length);
                return "typed";
            case 3 when part.Get<Label>() is { } label:
                label.Text = new string('w', random.Next(60));
                return "written";
            case 4 when part.Get<Image>() is { } image:
                image.Color = new Color(random.NextSingle(), 1, 1);
                return "coloured";
            case 5 when part.Get<Button>() is { } button:
                button.Interactable = !button.Interactable;
                return "dimmed";
            case 6 when part.Get<Button>() is { } button:
                // Presses and lets go in turn, perhaps over another button than the one that was
                // pressed.
                Input.Add(new InputEvent(Input.IsPointerDown ? InputKind.PointerUp : InputKind.PointerDown, button.Box.ToScreen(Vector2.Zero)));
                return "pressed";
            case 7 when part.Get<Canvas>() is { } canvas:
                canvas.Order = random.Next(5);
                return "lifted";
            case 8:
                part.SiblingIndex = random.Next(4);
                return "put in order";
            case 9 when random.Next(8) == 0:
                blur.IsOn = !blur.IsOn;
                return "blurred";
            case 10 when random.Next(4) == 0:
                // A 2 leaves the canvas without a camera, the other numbers choose one of the two.
                behind.Camera = random.Next(3) is var number and < 2 ? cameras[number] : null;
                return "shown by another camera";
            case 11:
                // Draws everything without comparing, so that partial drawing has to go on
                // correctly after a capture.
                host.Picture().Dispose();
                return "captured";
            case 12 or 13:
                return ChangeObject(part);
            default:
                part.Box.Size += new Vector2(random.Next(-20, 30), random.Next(-20, 30));
                return "resized";
        }
    }

    private string ChangeObject(SceneObject target)
    {
        switch (random.Next(4))
        {
            case 0:
                // Upright: how soft a slanted edge is depends by a hair on where its drawing begins.
                target.LocalAngle = 90 * random.Next(4);
                return "turned";
            case 1:
                target.LocalScale = new Vector2(random.NextSingle() + 0.5f);
                return "scaled";
            default:
                // Switched-off objects stay in the lists and go on changing unseen; they must look
                // right when they return.
                target.SetActive(!target.ActiveSelf);
                return "switched";
        }
    }

    private Color AnyColor() => new(random.NextSingle(), random.NextSingle(), random.NextSingle());

    /// <summary>
    /// Both pictures must have the same size and four bytes a pixel. A pixel counts once if any of
    /// its first three bytes is more than 16 off; the fourth is not compared.
    /// </summary>
    private static int Difference(SKBitmap a, SKBitmap b)
    {
        var first = a.GetPixelSpan();
        var second = b.GetPixelSpan();
        var count = 0;
        for (var i = 0; i < first.Length; i += 4)
            if (Math.Abs(first[i] - second[i]) > 16 || Math.Abs(first[i + 1] - second[i + 1]) > 16 || Math.Abs(first[i + 2] - second[i + 2]) > 16)
                count++;
        return count;
    }
}
