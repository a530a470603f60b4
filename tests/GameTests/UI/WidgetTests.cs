using System.Numerics;
using Fablet.Engine;
using Quorvel;
using Quorvel.CoreUtil;
using Quorvel.Tutorial;
using Quorvel.UI;
using Quorvel.UIExtensions;

namespace Fablet.GameTests;

public sealed class WidgetTests : IDisposable
{
    private readonly GameWorld world = new();
    private readonly SceneObject canvas = new SceneObject("canvas").Add<Canvas>().Object;

    public void Dispose() => world.Dispose();

    [Fact]
    public void ATappedLinkTellsWhichOneItWas()
    {
        var label = new SceneObject("text", canvas).Add<Label>();
        label.Box.Size = new Vector2(600, 600);
        label.Text = "See <link=map>the map</link>.";
        var (links, told) = (label.Object.Add<TMPLinkHandler>(), new List<string?>());
        links.linkHandles.Add(new TMPLinkHandler.LinkHandleInfo { linkId = "map" });
        links.linkHandles[0].linkHandle.AddListener(told.Add);
        links.nonLinkHandle.AddListener(told.Add);
        world.Host.Step();

        var places = from x in Enumerable.Range(0, Screen.Width / 10) from y in Enumerable.Range(0, Screen.Height / 10) select new Vector2(x, y) * 10;
        // A double tap opens one page.
        Tap(places.First(place => label.LinkAt(place) == "map"));
        Tap(places.First(place => label.LinkAt(place) == "map"));
        Tap(new Vector2(Screen.Width, Screen.Height) / 2 - new Vector2(0, 100));
        Assert.Equal(["map", null], told);

        // Through a camera that stands a little to the left, the text shows further to the right.
        var camera = new SceneObject("camera") { LocalPosition = new Vector3(-1, 0, 0) }.Add<Camera>();
        links.SetUICamera(camera);
        Tap(places.First(place => label.LinkAt(place, camera) == "map" && label.LinkAt(place) is null));
        Assert.Equal(["map", null, "map"], told);

        void Tap(Vector2 place)
        {
            Input.Add(new InputEvent(InputKind.PointerDown, place));
            Input.Add(new InputEvent(InputKind.PointerUp, place));
            world.Host.Run(0.1f);
        }
    }

    [Fact]
    public void LinksAreReachedByKeyOneAfterTheOther()
    {
        var label = new SceneObject("text", canvas).Add<Label>();
        label.Box.Size = new Vector2(600, 200);
        label.Text = "See <link=map>the <b>map</b></link> or <link=list>the list</link>.";
        var (links, heard) = (label.Object.Add<TMPLinkHandler>(), new List<string?>());
        foreach (var id in (ReadOnlySpan<string>)["map", "list"])
        {
            links.linkHandles.Add(new TMPLinkHandler.LinkHandleInfo { linkId = id });
            links.linkHandles[^1].linkHandle.AddListener(heard.Add);
        }
        Button.Sound = () => heard.Add("click");
        world.Host.Step();
        foreach (var isBack in (ReadOnlySpan<bool>)[false, false, false, true])
        {
            world.Host.Press(Key.Tab, shift: isBack);
            world.Host.Press(Key.Enter);
        }
        Assert.Equal(["map", "click", "list", "click", "map", "click", "list", "click"], heard);
    }

    /// <summary>Half of the picture is clear. It is twice as wide as high, and stands in the middle of its square.</summary>
    [Theory]
    [InlineData(0, -20, true)]
    [InlineData(0.5f, -20, false)]
    [InlineData(0.5f, 20, true)]
    public void ARadarStopsTapsWhereItsPictureIsOpaque(float threshold, float x, bool isMet)
    {
        var bitmap = new SkiaSharp.SKBitmap(8, 4);
        for (var i = 0; i < 16; i++)
            bitmap.SetPixel(4 + i % 4, i / 4, SkiaSharp.SKColors.White);
        var plot = new SceneObject("plot", canvas).Add<DistributionPlotImage>();
        (plot.Box.Size, plot.alphaHitTestMinimumThreshold) = (new Vector2(100, 100), threshold);
        (plot.sprite, plot.preserveAspect, plot.dimensionCount) = (new Sprite(new Texture(SkiaSharp.SKImage.FromBitmap(bitmap))), true, 4);
        var taps = 0;
        plot.Object.Add<Button>().Clicked.AddListener(() => taps++);
        world.Host.Tap(plot.Box.ToScreen(new Vector2(x, 0)));
        Assert.Equal(isMet, taps == 1);
        using var picture = world.Host.Picture();
        Assert.Equal((x > 0, false), (Pixel(picture, plot.Box.ToScreen(new Vector2(x, 0))).Red > 200, Pixel(picture, plot.Box.ToScreen(new Vector2(0, 40))).Red > 200));
    }

    [Theory]
    [InlineData(2.5f, 0, 2)]
    [InlineData(3.5f, 0, 4)]
    [InlineData(2.3f, 100, 2)]
    [InlineData(2.5f, 100, 3)]
    [InlineData(2.7f, -100, 3)]
    [InlineData(2.3f, -100, 2)]
    public void APageIsChosenByWayAndSpeed(float at, float speed, int page) =>
        Assert.Equal(page, new SceneObject("pages", canvas).Add<UIPageView>().ChoosePage(at, speed));

    [Theory]
    [InlineData(0, 1)]
    [InlineData(0.5f, 0)] // a finger that rested before it let go
    public void AQuickDragTurnsThePageEarly(float rest, int page)
    {
        var pages = new SceneObject("pages", canvas).Add<TapArea>().Object.Add<UIPageView>();
        pages.Object.Box.Size = new Vector2(1000, 1000);
        pages.Content = new SceneObject("content", pages.Object);
        FieldPlan.Of(typeof(UIPageView)).Find("pageWidth")!.Set(pages, 500f);

        Input.Add(new InputEvent(InputKind.PointerDown, new Vector2(800, 900)));
        for (var x = 800; x >= 580; x -= 20)
        {
            Input.Add(new InputEvent(InputKind.PointerMove, new Vector2(x, 900)));
            world.Host.Step();
        }
        world.Host.Run(rest);
        Input.Add(new InputEvent(InputKind.PointerUp, new Vector2(580, 900)));
        world.Host.Run(0.05f);
        // A tap on the way leaves no page half in view.
        world.Host.Tap(new Vector2(540, 900));
        world.Host.Run(1);

        Assert.Equal((page, page * -500f), (pages.Page, pages.Content.Box.AnchoredPosition.X));
    }

    [Theory]
    [InlineData(-300, "B C A B")]
    [InlineData(300, "C B A C")]
    [InlineData(-40, "A A A A")]
    public void ACarouselGoesRound(int swipe, string seen)
    {
        var pages = OpenCarousel();
        var content = pages.Content;
        var order = "ABC";

        Assert.Equal(seen, string.Join(' ', Enumerable.Range(0, 4).Select(_ =>
        {
            Input.Add(new InputEvent(InputKind.PointerDown, new Vector2(540, 960)));
            world.Host.Step();
            Input.Add(new InputEvent(InputKind.PointerMove, new Vector2(540 + swipe, 960)));
            world.Host.Step();
            Input.Add(new InputEvent(InputKind.PointerUp, new Vector2(540 + swipe, 960)));
            world.Host.Run(1);
            var inView = content.Object.Children.Single(page => Math.Abs(page.Box.AnchoredPosition.X + content.AnchoredPosition.X) < 1).Name;
            Assert.Equal(order[pages.PagePointer], inView[0]);
            return inView;
        })));
    }

    /// <summary>Whoever is about to tap on a page finds it there, or taps on nothing.</summary>
    [Theory]
    [InlineData("mouse", 540, 0)]
    [InlineData("mouse", 40, 1)]
    [InlineData("finger", 540, 1)] // gone since
    [InlineData("key", 40, 0)]
    public void ACarouselTurnsByItselfWhileNobodyPointsAtIt(string way, float place, int page)
    {
        var pages = OpenCarousel();
        pages.Object.Add<Button>();
        Input.Add(new InputEvent(InputKind.PointerMove, new Vector2(place, 960)));
        if (way == "finger")
        {
            Input.Add(new InputEvent(InputKind.PointerDown, new Vector2(place, 960), Finger: 7));
            Input.Add(new InputEvent(InputKind.PointerUp, new Vector2(place, 960), Finger: 7));
        }
        if (way == "key")
            world.Host.Press(Key.Tab);
        world.Host.Run(5.7f);
        Assert.Equal(page, pages.PagePointer);
        var taps = 0;
        pages.Get<TapArea>()!.Clicked.AddListener(() => taps++);
        world.Host.Tap(new Vector2(540, 960));
        Assert.Equal(page == 0, taps == 1);
    }

    [Fact]
    public void ArrowKeysTurnACarouselAndEnterMeansThePageThatCame()
    {
        var pages = OpenCarousel();
        pages.Object.Add<RectMask>();
        var pressed = "";
        foreach (var page in pages.Content.Object.Children.Where(static page => page.Name.Length == 1))
        {
            page.Add<TapArea>();
            page.Add<Button>().Clicked.AddListener(() => pressed += page.Name);
        }
        foreach (var key in (ReadOnlySpan<Key>)[Key.Right, Key.Tab, Key.Right, Key.Enter, Key.Right, Key.Enter, Key.Right, Key.Enter, Key.Left, Key.Left, Key.Enter])
        {
            world.Host.Press(key);
            world.Host.Run(0.7f);
        }
        Assert.Equal("BCAB", pressed);

        new SceneObject("window", canvas).Add<Image>().Box.Stretch();
        world.Host.Press(Key.Right);
        world.Host.Run(0.7f);
        Assert.Equal(1, pages.PagePointer);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void AStripComesToRestWithTheNearestCellInItsMiddle(bool isRow)
    {
        var way = isRow ? new Vector2(-1, 0) : new Vector2(0, 1);
        var strip = new SceneObject("strip", canvas).Add<TapArea>().Object.Add<PuzzleScrollView>();
        strip.Object.Box.Size = new Vector2(600, 600);
        (strip.Horizontal, strip.Vertical, strip.Movement) = (isRow, !isRow, ScrollMovement.Unrestricted);
        strip.Content = new SceneObject("content", strip.Object).Box;
        for (var i = 0; i < 3; i++)
        {
            var cell = new SceneObject($"{i}", strip.Content.Object);
            (cell.Box.Size, cell.Box.AnchoredPosition) = (new Vector2(400, 400), way * -400 * i);
        }
        var middle = new Vector2(540, 960);
        world.Host.Drag(middle, middle + way * 250);
        world.Host.Run(2);

        Assert.Equal("1", strip.CurCenterChildItem!.Name);
        Assert.True(Vector2.Distance(way * 400, strip.Content.AnchoredPosition) < 1);
        Assert.Equal([0.8f, 1, 0.8f], strip.Content.Object.Children.Select(static cell => MathF.Round(cell.LocalScale.X, 2)));

        // A notch of the wheel is a cell, also where a touch pad turns it, and nobody scrolls out of the strip.
        foreach (var (turn, cell) in ((float, int)[])[(-0.5f, 1), (-0.5f, 2), (-3, 2), (1, 1), (9, 0)])
        {
            Input.Add(new InputEvent(InputKind.Wheel, middle, Wheel: turn));
            world.Host.Run(2);
            Assert.Equal($"{cell}", strip.CurCenterChildItem!.Name);
            Assert.True(Vector2.Distance(way * 400 * cell, strip.Content.AnchoredPosition) < 1);
        }
    }

    [Theory]
    [InlineData(1080)]
    [InlineData(540)]
    public void TheWheelBindsAroundItsMiddleTurnsAndSettles(int width)
    {
        Screen.Resize(width, width * 16 / 9);
        var template = SceneObject.NewTemplate("wheel");
        template.Box.Size = new Vector2(800, 800);
        template.Add<TapArea>();
        var wheel = template.Add<CircleScrollRect>();
        var items = Enumerable.Range(0, 4).Select(i => (CircleScrollRectItemBase)new SceneObject($"{i}", template).Add<Item>()).ToList();
        FieldPlan.Of(typeof(CircleScrollRect)).Find("listItems")!.Set(wheel, items);
        FieldPlan.Of(typeof(CircleScrollRect)).Find("middelIndex")!.Set(wheel, 1);
        wheel = wheel.Instantiate(canvas);
        var shown = wheel.Object.Children.Select(child => child.Get<Item>()!).ToArray();
        // Two entries leave places free, which more entries fill again.
        foreach (var count in (int[])[2, 6])
        {
            wheel.Init([.. Enumerable.Range(0, count).Select(i => new CircleScrollData { Index = i })], 0, 0);
            Assert.Equal(Math.Min(count, 4), shown.Count(static item => item.Object.ActiveSelf));
        }
        Assert.Equal([5, 0, 1, 4], shown.Select(item => item.CurData!.Index));

        // Along the upper half to the right: clockwise, so the item after the middle one takes its place.
        var top = wheel.Object.Box.ToScreen(new Vector2(0, 300));
        world.Host.Drag(top, top + new Vector2(80, 0) * width / 1080);
        world.Host.Run(0.6f);
        Assert.Equal((1, 90), (wheel.MiddelDataIndex, MathF.Round(shown[wheel.MiddelItemIndex].curAngle, 1)));

        // Half round at once.
        world.Host.Drag(top, top + new Vector2(340, 0) * width / 1080, frames: 2);
        world.Host.Run(0.6f);
        var middle = wheel.MiddelItemIndex;
        Assert.Equal([(wheel.MiddelDataIndex + 5) % 6, wheel.MiddelDataIndex, (wheel.MiddelDataIndex + 1) % 6],
            ((int[])[middle + 3, middle, middle + 1]).Select(place => shown[place % 4].CurData!.Index));
    }

    [Theory]
    [InlineData(InputKind.PointerMove, 30)]
    [InlineData(InputKind.Wheel, 60)]
    public void AnIdleGameSavesPowerUntilThePlayerActs(InputKind act, int frameRate)
    {
        GameLoop.TargetFrameRate = 60;
        new SceneObject("taps", canvas).Add<UIFullScreenDirector>();
        world.Host.Run(16);
        Assert.Equal(30, GameLoop.TargetFrameRate);
        Input.Add(new InputEvent(act, new Vector2(540, 900), Wheel: 1));
        world.Host.Step();
        Assert.Equal(frameRate, GameLoop.TargetFrameRate);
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

    [Fact]
    public void AMaskKeepsItsBordersOnALargeImage()
    {
        var behind = new SceneObject("behind", canvas).Add<Image>();
        behind.Color = Color.Black;
        behind.Box.Size = new Vector2(900, 900);
        var image = new SceneObject("image", canvas).Add<Image>();
        image.Box.Size = new Vector2(600, 300);
        using var mask = new SkiaSharp.SKBitmap(60, 60);
        mask.Erase(SkiaSharp.SKColors.White);
        mask.Erase(SkiaSharp.SKColors.Transparent, new SkiaSharp.SKRectI(0, 0, 10, 60));
        image.Object.Add<UIAlphaMaskHelper>().SetTargetSprite(new Sprite(new Texture(SkiaSharp.SKImage.FromBitmap(mask))) { Border = new Vector4(20) });
        world.Host.Step();

        using var picture = world.Host.Picture();
        Assert.Equal([false, true, true], ((float[])[-295, -285, 290]).Select(x => Pixel(picture, image.Box.ToScreen(new Vector2(x, 0))) == SkiaSharp.SKColors.White));
    }

    [Fact]
    public void ATutorialLeavesOnlyItsTargetToTap()
    {
        var behind = new SceneObject("behind", canvas).Add<Image>().Object.Add<Button>();
        behind.Box.Place(new Placement { CenterX = -300, Width = 200, Height = 200 });
        var target = new SceneObject("target", canvas).Add<Image>().Object.Add<Button>();
        target.Box.Place(new Placement { CenterX = 300, Width = 200, Height = 200 });
        var template = SceneObject.NewTemplate("tutorial");
        var dark = new SceneObject("dark", template).Add<Image>();
        dark.Color = Color.Black;
        var tutorial = template.Add<Tutorial>();
        FieldPlan.Of(typeof(Tutorial)).Find("_Content")!.Set(tutorial, template);
        FieldPlan.Of(typeof(Tutorial)).Find("_Mask")!.Set(tutorial, dark);
        FieldPlan.Of(typeof(Tutorial)).Find("_Arrow")!.Set(tutorial, new SceneObject("arrow", template));
        tutorial = tutorial.Instantiate(canvas);
        tutorial.Object.Box.Stretch();
        tutorial.Object.Children[0].Box.Stretch();
        var taps = new List<string>();
        behind.Clicked.AddListener(() => taps.Add("behind"));
        target.Clicked.AddListener(() => taps.Add("target"));
        TamberEventManager.AddListener<GameTutorialEvent>(heard => taps.Add(heard._tutorialEvent.ToString()));

        tutorial.Begin(target.Object);
        world.Host.Run(0.5f);
        using var picture = world.Host.Picture();
        world.Host.Tap(behind.Box.ToScreen(Vector2.Zero));
        world.Host.Tap(target.Box.ToScreen(Vector2.Zero));
        world.Host.Tap(target.Box.ToScreen(Vector2.Zero));
        tutorial.ResetTargetCanvas(target.Object);
        world.Host.Step();
        world.Host.Tap(target.Box.ToScreen(Vector2.Zero));

        Assert.Equal(["target", "ClickAction", "target"], taps);
        Assert.False(tutorial.IsClosing);
        var center = target.Box.ToScreen(Vector2.Zero);
        Assert.Equal(SkiaSharp.SKColors.White, Pixel(picture, center + new Vector2(0, 90)));
        Assert.Equal(SkiaSharp.SKColors.Black, Pixel(picture, center + new Vector2(0, 140)));
    }

    /// <summary>Beside the last page the first one begins again: its edge is in sight.</summary>
    [Fact]
    public void ATapOnTheEdgeOfTheNextPageMeansThatPage()
    {
        var (pages, heard) = (OpenCarousel(), new List<string>());
        foreach (var page in pages.Content.Object.Children.Where(static page => page.Name is "A" or "B" or "C"))
            page.Add<Button>().Clicked.AddListener(() => heard.Add(page.Name));
        pages.InitPages();
        foreach (var button in pages.Content.Object.GetAllInChildren<Button>())
            button.Click();
        Assert.Equal("ABCC", string.Concat(heard.Order()));
    }

    private UIPackagePageView OpenCarousel()
    {
        var pages = new SceneObject("pages", canvas).Add<TapArea>().Object.Add<UIPackagePageView>();
        pages.Object.Box.Size = new Vector2(500, 500);
        var content = new SceneObject("content", pages.Object);
        FieldPlan.Of(typeof(UIPackagePageView)).Find("content")!.Set(pages, content.Box);
        FieldPlan.Of(typeof(UIPackagePageView)).Find("pageWidth")!.Set(pages, 500f);
        foreach (var name in "ABC")
            pages.SetItem(new SceneObject($"{name}", content));
        pages.InitPages();
        return pages;
    }

    private static SkiaSharp.SKColor Pixel(SkiaSharp.SKBitmap picture, Vector2 at) => picture.GetPixel((int)at.X, (int)(picture.Height - at.Y));

    private sealed class Tutorial : UITutorialMask
    {
        public bool IsClosing => _startLoading;

        public void Begin(SceneObject target)
        {
            Init();
            AddTargetCanvas(target);
            _Mask.Object.SetActive(true);
            _startLoading = true;
        }
    }

    private sealed class Item : CircleScrollRectItemBase
    {
        public override void SetCheck(bool isCheck, int curDataIndex) { }
        public override void ShowItem(bool isShow, float targetAngle) { }
    }
}
