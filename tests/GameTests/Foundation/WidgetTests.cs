using System.Numerics;
using Fablet.Engine;
using Quorvel.UI;

namespace Fablet.GameTests.Foundation;

public sealed class WidgetTests : IDisposable
{
    private readonly GameWorld world = new();
    private readonly SceneObject canvas = new SceneObject("canvas").Add<Canvas>().Object;

    public void Dispose() => world.Dispose();

    [Theory]
    [InlineData(2.5f, 0, 2)]
    [InlineData(3.5f, 0, 4)]
    [InlineData(2.3f, 100, 2)]
    [InlineData(2.5f, 100, 3)]
    [InlineData(2.7f, -100, 3)]
    [InlineData(2.3f, -100, 2)]
    public void APageIsChosenByWayAndSpeed(float at, float speed, int page) =>
        Assert.Equal(page, new SceneObject("pages", canvas).Add<UIPageView>().ChoosePage(at, speed));

    [Fact]
    public void TheWheelBindsAroundItsMiddleTurnsAndSettles()
    {
        var template = SceneObject.NewTemplate("wheel");
        template.Box.Size = new Vector2(800, 800);
        template.Add<TapArea>();
        var wheel = template.Add<CircleScrollRect>();
        var items = Enumerable.Range(0, 4).Select(i => (CircleScrollRectItemBase)new SceneObject($"{i}", template).Add<Item>()).ToList();
        FieldPlan.Of(typeof(CircleScrollRect)).Find("listItems")!.Set(wheel, items);
        FieldPlan.Of(typeof(CircleScrollRect)).Find("middelIndex")!.Set(wheel, 1);
        wheel = wheel.Instantiate(canvas);
        wheel.Init([.. Enumerable.Range(0, 6).Select(i => new CircleScrollData { Index = i })], 0, 0);

        var shown = wheel.Object.Children.Select(child => child.Get<Item>()!).ToArray();
        Assert.Equal([5, 0, 1, 4], shown.Select(item => item.CurData!.Index));

        // Along the upper half to the right: clockwise, so the item before the middle one comes nearer.
        var top = wheel.Object.Box.ToScreen(new Vector2(0, 300));
        world.Host.Drag(top, top + new Vector2(60, 0));
        world.Host.Run(0.6f);
        Assert.Equal(90, shown[wheel.MiddelItemIndex].curAngle, 1);
    }

    [Fact]
    public void DotsGrowAndShrinkWithTheirCarousel()
    {
        var template = SceneObject.NewTemplate("dots");
        var dot = new SceneObject("dot", template).Add<UICarouselIndicator>();
        FieldPlan.Of(typeof(UICarouselIndicatorGroup)).Find("carouselIndicatorList")!
            .Set(template.Add<UICarouselIndicatorGroup>(), new List<UICarouselIndicator> { dot });
        var group = template.Instantiate(canvas).Get<UICarouselIndicatorGroup>()!;
        group.InitDots(5, 2);
        group.InitDots(3, 0);
        Assert.Equal([true, true, true, false, false], group.Object.Children.Select(child => child.ActiveSelf));
    }

    private sealed class Item : CircleScrollRectItemBase
    {
        public override void SetCheck(bool isCheck, int curDataIndex) { }
        public override void ShowItem(bool isShow, float targetAngle) => Object.SetActive(isShow);
    }
}
