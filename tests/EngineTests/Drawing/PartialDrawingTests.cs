using System.Numerics;
using Fablet.Engine;
using SkiaSharp;

namespace Fablet.EngineTests.Drawing;

/// <summary>Only what changed is drawn anew, and nobody can tell from the picture.</summary>
public sealed class PartialDrawingTests : IDisposable
{
    private readonly HeadlessHost host = new(270, 480);
    private readonly Random random = new(20);

    public void Dispose() => host.Dispose();

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void ThePictureIsTheSameAsIfAllWereDrawn(bool behindGlass)
    {
        var camera = new SceneObject("camera").Add<Camera>();
        camera.Background = Color.Parse("#2C2A4F");
        var blur = new BlurEffect { IsOn = false, Size = 6 };
        camera.AddEffect(blur);
        var canvas = new SceneObject("page").Add<Canvas>();
        var parts = new List<SceneObject>();
        if (behindGlass)
            parts.AddRange(LayGlassOver(canvas));
        for (var i = parts.Count; i < 24; i++)
            parts.Add(NewPart(i < 4 ? canvas.Object : parts[random.Next(i)], i));
        host.ShowFrames();
        host.Step();

        for (var step = 0; step < 400; step++)
        {
            var what = "";
            for (var i = random.Next(1, 4); i > 0; i--)
                what += Change(parts[random.Next(parts.Count)], blur) + " ";
            host.Step();
            using var shown = host.ShownPicture();
            using var whole = host.Picture();
            Assert.True(Difference(shown, whole) <= 12, $"Step {step}, {what}: {Difference(shown, whole)} pixels differ");
        }
    }

    /// <summary>Two cameras show it, as a story's places and people; sprites stand in groups and on top of each other.</summary>
    [Fact]
    public void APlaceIsTheSameAsIfAllWereDrawn()
    {
        var cameras = new List<Camera>();
        for (var i = 0; i < 2; i++)
        {
            var camera = new SceneObject($"camera {i}").Add<Camera>();
            (camera.Depth, camera.LayerMask, camera.Clear, camera.Size) = (i, 1 << i | 4, i == 0 ? CameraClear.Color : CameraClear.Depth, 9.6f - i);
            cameras.Add(camera);
        }
        var parts = new List<SceneObject>();
        for (var i = 0; i < 24; i++)
        {
            var part = new SceneObject($"part {i}", i < 8 ? null : parts[random.Next(i)]) { Layer = random.Next(3) };
            if (i % 4 == 0)
                part.Add<SortingGroup>();
            var sprite = part.Add<SpriteRenderer>();
            (sprite.Size, sprite.Color) = (new Vector2(1 + random.Next(3), 1 + random.Next(4)), new Color(random.NextSingle(), random.NextSingle(), random.NextSingle()));
            part.LocalPosition = new Vector3(random.Next(-4, 4), random.Next(-7, 7), random.Next(3));
            parts.Add(part);
        }
        host.ShowFrames();
        host.Step();

        for (var step = 0; step < 400; step++)
        {
            var what = "";
            for (var i = random.Next(1, 4); i > 0; i--)
                what += ChangePlace(parts[random.Next(parts.Count)], cameras[random.Next(2)]) + " ";
            host.Step();
            using var shown = host.ShownPicture();
            using var whole = host.Picture();
            Assert.True(Difference(shown, whole) <= 12, $"Step {step}, {what}: {Difference(shown, whole)} pixels differ");
        }
    }

    private string ChangePlace(SceneObject part, Camera camera)
    {
        switch (random.Next(10))
        {
            case 0:
                part.LocalPosition = new Vector3(random.Next(-4, 4), random.Next(-7, 7), random.Next(3));
                return "moved";
            case 1:
                part.LocalAngle = 90 * random.Next(4);
                return "turned";
            case 2:
                part.LocalScale = new Vector2(random.NextSingle() + 0.5f);
                return "scaled";
            case 3:
                part.Get<SpriteRenderer>()!.Color = new Color(random.NextSingle(), 1, 1, random.NextSingle());
                return "coloured";
            case 4:
                part.Get<SpriteRenderer>()!.Order = random.Next(3);
                return "put in order";
            case 5 when part.Get<SortingGroup>() is { } group:
                group.Alpha = random.Next(3) / 2f;
                return "faded";
            case 6 when part.Get<SortingGroup>() is { } group:
                group.Order = random.Next(3);
                return "group put in order";
            case 7 when random.Next(8) == 0:
                camera.Object.Position += new Vector3(random.Next(-1, 2), random.Next(-1, 2), 0);
                return "looked elsewhere";
            case 8:
                part.Get<SpriteRenderer>()!.Size += new Vector2(0.3f, -0.1f);
                return "resized";
            default:
                part.SetActive(!part.ActiveSelf);
                return "switched";
        }
    }

    /// <summary>Answers the glass, which may move as well, and what stands on it.</summary>
    private SceneObject[] LayGlassOver(Canvas canvas)
    {
        canvas.Camera = new SceneObject("canvas camera").Add<Camera>();
        (canvas.Camera.Depth, canvas.Camera.Clear) = (1, CameraClear.Nothing);
        var copy = new RenderTexture(68, 120);
        canvas.Camera.AddEffect(new BlurredCopyEffect(copy) { Size = 20 });
        var front = new SceneObject("front").Add<Canvas>();
        front.Order = 1;
        var glass = new SceneObject("glass", front.Object).Add<Glass>();
        glass.Box.Size = new Vector2(1080, 500);
        glass.Material = new Material();
        glass.Material.SetTexture("_BlurTexture", copy);
        return [glass.Object, NewPart(glass.Object, 0), NewPart(glass.Object, 1)];
    }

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
            image.Fill = new Color(random.NextSingle(), random.NextSingle(), random.NextSingle());
            image.Radius = new Corners(30, 30, 30, 30);
            image.Shadow = Shadow.Parse("8 9 #1B1A3361");
        }
        if (number % 5 == 1)
            part.Add<CanvasGroup>();
        if (number % 7 == 2)
            part.Add<RectMask>();
        if (number % 6 == 4)
            part.Add<Button>().Dims = true;
        return part;
    }

    private string Change(SceneObject part, BlurEffect blur)
    {
        switch (random.Next(10))
        {
            case 0:
                part.LocalPosition += new Vector3(random.Next(-60, 60), random.Next(-60, 60), 0);
                return "moved";
            case 1:
                // Upright: how soft a slanted edge is depends by a hair on where its drawing begins.
                part.LocalAngle = 90 * random.Next(4);
                return "turned";
            case 2:
                part.LocalScale = new Vector2(random.NextSingle() + 0.5f);
                return "scaled";
            case 3 when part.Get<CanvasGroup>() is { } group:
                group.Alpha = random.Next(3) / 2f;
                return "faded";
            case 4 when part.Get<Label>() is { } label:
                label.Reveal = random.Next(label.Text.Length);
                return "typed";
            case 5 when part.Get<Label>() is { } label:
                label.Text = new string('w', random.Next(60));
                return "written";
            case 6 when part.Get<Image>() is { } image:
                image.Color = new Color(random.NextSingle(), 1, 1);
                return "coloured";
            case 7:
                part.SetActive(!part.ActiveSelf);
                return "switched";
            case 8 when random.Next(8) == 0:
                blur.IsOn = !blur.IsOn;
                return "blurred";
            case 9 when part.Get<Button>() is { } button:
                button.Interactable = !button.Interactable;
                return "dimmed";
            default:
                part.Box.Size += new Vector2(random.Next(-20, 30), random.Next(-20, 30));
                return "resized";
        }
    }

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
