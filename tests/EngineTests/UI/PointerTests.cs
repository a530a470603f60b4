using System.Numerics;
using Fablet.Engine;

namespace Fablet.EngineTests.UI;

/// <summary>Taps and drags through the real hit test, on a screen of the reference size.</summary>
public sealed class PointerTests : IDisposable
{
    private readonly HeadlessHost host = new();
    private readonly List<string> heard = [];

    public void Dispose() => host.Dispose();

    [Fact]
    public void TheTopmostCanvasTakesTheTapAndALiftedElementComesAboveIt()
    {
        var page = NewCanvas("page", order: 0);
        var below = NewButton("below", page);
        var above = NewButton("above", NewCanvas("popup", order: 10));
        host.Tap(Center(below));
        Assert.Equal(["above"], heard);

        var lift = below.Object.Add<Canvas>();
        lift.OverrideSorting = true;
        lift.Order = 20;
        host.Tap(Center(below));
        Assert.Equal(["above", "below"], heard);

        lift.Destroy();
        host.Tap(Center(above));
        Assert.Equal(["above", "below", "above"], heard);
    }

    private static Vector2 Center(UIPart part) => part.Box.ToScreen(part.Box.Area.Center);

    private static SceneObject NewCanvas(string name, int order)
    {
        var canvas = new SceneObject(name).Add<Canvas>();
        canvas.Order = order;
        return canvas.Object;
    }

    private Button NewButton(string name, SceneObject parent)
    {
        var button = new SceneObject(name, parent).Add<Button>();
        button.Object.Add<Image>();
        button.Clicked.AddListener(() => heard.Add(name));
        return button;
    }
}
