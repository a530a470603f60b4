using System.Numerics;
using Fablet.Engine;

namespace Fablet.EngineTests.UI;

public sealed class RectangleTests : IDisposable
{
    private readonly HeadlessHost host = new();
    private readonly SceneObject page = new SceneObject("page").Add<Canvas>().Object;

    public void Dispose() => host.Dispose();

    [Fact]
    public void SizesAndPlacesHoldInTheCallThatMadeThem()
    {
        var panel = new SceneObject("panel", page);
        panel.Box.Stretch(left: 40, right: 40, top: 100, bottom: 20);
        var badge = new SceneObject("badge", panel);
        badge.Box.Place(new Placement { Right = 10, Top = 10, Width = 60, Height = 40 });

        Assert.Equal(new Vector2(1000, 1800), panel.Box.Size);
        Assert.Equal(new Vector2(500 - 10 - 30, 900 - 10 - 20), badge.LocalPosition.Flat());
        // The panel's middle is 40 below the screen's: 100 pixels are one unit of the world.
        Near(new Vector2(4.6f, 8.7f - 0.4f), badge.Position.Flat());
        Near(new Vector2(4.3f, 8.1f), badge.Box.GetWorldCorners()[0]);
        Near(new Vector2(540 + 460, 960 + 830), badge.Box.ToScreen(Vector2.Zero));

        panel.Box.OffsetMax = new Vector2(-40, -200);
        Assert.Equal(1700, panel.Box.Height);
        Near(new Vector2(4.6f, 7.3f), badge.Position.Flat());
    }

    [Fact]
    public void LocalAndAnchoredPositionAgreeBothWays()
    {
        var part = new SceneObject("part", page);
        part.Box.Place(new Placement { Left = 0, Bottom = 0, Width = 100, Height = 100 });
        part.LocalPosition = Vector3.Zero;
        Assert.Equal(new Vector2(540, 960), part.Box.AnchoredPosition);
        part.Box.AnchoredPosition = new Vector2(50, 50);
        Assert.Equal(new Vector3(-490, -910, 0), part.LocalPosition);

        // Another parent keeps the place in the world, with the anchors still in the corner.
        var half = new SceneObject("half", page);
        half.Box.Size = new Vector2(400, 400);
        part.SetParent(half);
        Near(new Vector2(-4.9f, -9.1f), part.Position.Flat());
        Near(new Vector2(-490 + 200, -910 + 200), part.Box.AnchoredPosition);
    }

    [Theory]
    [InlineData(1080, 2400, 0, 1080, 2400)]
    [InlineData(540, 960, 0, 1080, 1920)]
    [InlineData(1200, 1920, 1, 1200, 1920)]
    [InlineData(1200, 1920, 0, 1080, 1728)]
    public void TheCanvasFitsTheScreenInItsOwnPixels(int screenWidth, int screenHeight, float match, float width, float height)
    {
        page.Get<Canvas>()!.Match = match;
        var corner = new SceneObject("corner", page);
        corner.Box.Place(new Placement { Right = 0, Top = 0, Width = 2, Height = 2 });
        Screen.Resize(screenWidth, screenHeight);
        Near(new Vector2(width, height), page.Box.Size);
        Near(new Vector2(screenWidth, screenHeight), corner.Box.ToScreen(corner.Box.Area.Max));
    }

    private static void Near(Vector2 expected, Vector2 actual) =>
        Assert.True(Vector2.Distance(expected, actual) < 0.01f, $"expected {expected}, got {actual}");
}

internal static class Vectors
{
    public static Vector2 Flat(this Vector3 place) => new(place.X, place.Y);
}
