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
        host.Run(0.5f);
        host.Tap(Center(below));
        Assert.Equal(["above", "below"], heard);

        lift.Destroy();
        host.Run(0.5f);
        host.Tap(Center(above));
        Assert.Equal(["above", "below", "above"], heard);
    }

    [Fact]
    public void ACamerasCanvasGoesWithItAndLiesBelowThoseWithoutOne()
    {
        var camera = new SceneObject("camera").Add<Camera>();
        camera.Object.Position = new Vector3(30, 5, 0);
        camera.Size = 4;
        var shown = NewCanvas("shown", order: 50);
        shown.Get<Canvas>()!.Camera = camera;
        var below = NewButton("below", shown);
        var corner = NewButton("corner", shown);
        corner.Box.Place(new Placement { Left = 0, Bottom = 0 });
        NewButton("above", NewCanvas("page", order: 0));

        host.Tap(Center(below));
        Assert.Equal(["above"], heard);
        host.Tap(new Vector2(50, 50));
        Assert.Equal(["above", "corner"], heard);

        camera.Object.Position = new Vector3(-3, 0, 0);
        host.Step();
        host.Tap(new Vector2(50, 50));
        Assert.Equal(["above", "corner", "corner"], heard);
        Assert.Equal(-3, below.Object.Position.X, 3);

        camera.Enabled = false;
        host.Tap(new Vector2(50, 50));
        Assert.Equal(3, heard.Count);
    }

    [Fact]
    public void AButtonThatCannotBeUsedStillBlocksButADisabledOneHandsTheTapUp()
    {
        var page = NewCanvas("page", order: 0);
        var card = NewButton("card", page);
        var top = NewButton("top", card.Object);
        top.Interactable = false;
        host.Tap(Center(top));
        Assert.Empty(heard);

        top.Interactable = true;
        top.Enabled = false;
        host.Tap(Center(top));
        Assert.Equal(["card"], heard);

        top.Enabled = true;
        page.Add<CanvasGroup>().Interactable = false;
        host.Tap(Center(top));
        Assert.Equal(["card"], heard);
    }

    [Fact]
    public void AnEnabledTapAreaSwallowsTapsAndADisabledOneLetsThemFall()
    {
        var page = NewCanvas("page", order: 0);
        var button = NewButton("button", page);
        var catcher = new SceneObject("catcher", page).Add<TapArea>();
        catcher.Box.Stretch();
        host.Tap(Center(button));
        catcher.Enabled = false;
        host.Tap(Center(button));
        Assert.Equal(["button"], heard);

        var inner = new SceneObject("inner", button.Object).Add<TapArea>();
        inner.Clicked.AddListener(() => heard.Add("inner"));
        host.Run(0.5f);
        host.Tap(Center(inner));
        Assert.Equal(["button", "inner"], heard);
    }

    [Fact]
    public void APopupThatIsStillScaledToNothingTakesNoTaps()
    {
        var page = NewCanvas("page", order: 0);
        var below = NewButton("below", page);
        var popup = NewButton("popup", page);
        popup.Object.LocalScale = Vector2.Zero;
        host.Tap(Center(below));
        popup.Object.LocalScale = new Vector2(-1, 1);
        host.Run(0.5f);
        host.Tap(Center(below));
        Assert.Equal(["below", "popup"], heard);
    }

    [Fact]
    public void TheSecondHalfOfADoubleTapReachesOnlyWhatTheFirstDid()
    {
        var page = NewCanvas("page", order: 0);
        var list = NewScroll("list", page, new Vector2(800, 800), new Vector2(800, 1600));
        var below = NewButton("below", list.Content!.Object);
        var window = NewButton("window", page);
        window.Clicked.AddListener(() => window.Object.SetActive(false));
        host.Tap(Center(window));
        host.Run(0.2f);
        host.Drag(Center(window), Center(window) + new Vector2(0, 200));
        Assert.True(list.VerticalPosition < 0.9f);
        Assert.Equal(["window"], heard);

        window.Object.SetActive(true);
        host.Tap(Center(window));
        host.Run(0.2f);
        // What the window gave the keyboard back to keeps it.
        var field = new SceneObject("field", page).Add<TextInput>();
        field.Activate();
        host.Tap(Center(window));
        Assert.Equal(["window", "window"], heard);
        Assert.Same(field, Focus.Current);
        field.Object.Destroy();
        host.Tap(Center(window));
        Assert.Equal(["window", "window", "below"], heard);

        // Nobody was heard there, and taps again.
        window.Object.SetActive(true);
        window.Interactable = false;
        host.Tap(Center(window));
        window.Object.SetActive(false);
        host.Tap(Center(window));
        Assert.Equal(4, heard.Count);
    }

    [Fact]
    public void QuickTapsOnBothSidesOfABorderAreHeard()
    {
        var page = NewCanvas("page", order: 0);
        var (left, right) = (NewButton("left", page), NewButton("right", page));
        right.Box.AnchoredPosition = new Vector2(right.Box.Width, 0);
        var border = (Center(left) + Center(right)) / 2;
        host.Tap(border - new Vector2(5, 0));
        host.Tap(border + new Vector2(5, 0));
        Assert.Equal(["left", "right"], heard);
    }

    [Fact]
    public void TheSecondHalfOfADoubleTapLeavesTheFieldThatTheFirstHasOpened()
    {
        var page = NewCanvas("page", order: 0);
        NewButton("below", page);
        var (field, window) = (NewButton("field", page), NewButton("window", page));
        field.Box.AnchoredPosition = new Vector2(0, 300);
        window.Clicked.AddListener(() =>
        {
            window.Object.SetActive(false);
            Focus.Set(field);
        });
        host.Tap(Center(window));
        host.Tap(Center(window));
        Assert.Equal(field, Focus.Current);
        host.Tap(Center(window));
        Assert.NotEqual(field, Focus.Current);
    }

    /// <summary>Enter means the gold button on top, which another one may just have become.</summary>
    [Fact]
    public void TheSecondHalfOfADoublePressReachesOnlyWhatTheFirstDid()
    {
        var page = NewCanvas("page", order: 0);
        var (below, window) = (NewButton("below", page), NewButton("window", page));
        below.IsDefault = window.IsDefault = true;
        window.Clicked.AddListener(() => window.Object.SetActive(false));
        host.Press(Key.Enter);
        host.Run(0.2f);
        host.Press(Key.Enter);
        Assert.Equal(["window"], heard);
        host.Press(Key.Enter);
        Assert.Equal(["window", "below"], heard);
    }

    [Fact]
    public void ATapOutsideOfTheMaskDoesNotReachWhatItHides()
    {
        var window = new SceneObject("window", NewCanvas("page", order: 0));
        window.Add<RectMask>();
        var button = NewButton("button", window);
        button.Box.AnchoredPosition = new Vector2(60, 0);
        host.Tap(button.Box.ToScreen(new Vector2(40, 0)));
        Assert.Empty(heard);
        host.Tap(button.Box.ToScreen(new Vector2(-40, 0)));
        Assert.Equal(["button"], heard);

        // Lifted out for a tutorial, it shows whole and takes taps everywhere.
        button.Object.Add<Canvas>().OverrideSorting = true;
        host.Tap(button.Box.ToScreen(new Vector2(40, 0)));
        Assert.Equal(["button", "button"], heard);
    }

    [Fact]
    public void DraggingAListScrollsItAndDoesNotTapTheCellUnderTheFinger()
    {
        var list = NewScroll("list", NewCanvas("page", order: 0), new Vector2(600, 800), new Vector2(600, 2000));
        var cell = NewButton("cell", list.Content!.Object);
        host.Step();
        Assert.Equal(1, list.VerticalPosition, 3);

        var from = Center(list);
        host.Drag(from, from + new Vector2(0, 300));
        Assert.Empty(heard);
        Assert.InRange(list.VerticalPosition, 0.3f, 0.95f);

        host.Run(3);
        list.VerticalPosition = 0.5f;
        host.Tap(Center(cell));
        Assert.Equal(["cell"], heard);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void EachFingerPressesAndDragsForItselfUnlessOnlyOneCounts(bool isMultiTouch)
    {
        Input.IsMultiTouch = isMultiTouch;
        var page = NewCanvas("page", order: 0);
        var list = NewScroll("list", page, new Vector2(600, 800), new Vector2(600, 2000));
        var button = NewButton("button", page);
        button.Box.Place(new Placement { Left = 0, Bottom = 0 });
        host.Step();

        var from = Center(list);
        Finger(1, InputKind.PointerDown, from);
        Finger(1, InputKind.PointerMove, from + new Vector2(0, 200));
        Finger(2, InputKind.PointerDown, Center(button));
        Finger(3, InputKind.PointerDown, from);
        Finger(3, InputKind.PointerMove, from - new Vector2(0, 300));
        Finger(2, InputKind.PointerUp, Center(button));
        Assert.Equal(isMultiTouch ? ["button"] : [], heard);
        Assert.Equal(from + new Vector2(0, 200), Input.PointerPosition);

        // The list follows the finger that had it first.
        var last = list.Content!.AnchoredPosition.Y;
        Finger(1, InputKind.PointerMove, from + new Vector2(0, 250));
        Assert.Equal(last + 50, list.Content.AnchoredPosition.Y, 1);
        Finger(1, InputKind.PointerUp, from + new Vector2(0, 250));
        Assert.False(Input.IsPointerDown);
        Finger(3, InputKind.PointerMove, from - new Vector2(0, 400));
        Assert.Equal(isMultiTouch, list.IsDragging);
        Finger(3, InputKind.PointerUp, from - new Vector2(0, 400));
        Assert.False(list.IsDragging);
    }

    [Fact]
    public void WhenOnlyOneFingerCountsAnyMoreTheOthersLetGoWithoutATap()
    {
        var page = NewCanvas("page", order: 0);
        var first = NewButton("first", page);
        var second = NewButton("second", page);
        second.Box.Place(new Placement { Left = 0, Bottom = 0 });
        Finger(1, InputKind.PointerDown, Center(first));
        Finger(2, InputKind.PointerDown, Center(second));
        Assert.True(first.IsPressed && second.IsPressed);
        Input.IsMultiTouch = false;
        host.Step();
        Assert.True(first.IsPressed && !second.IsPressed);
        Finger(2, InputKind.PointerUp, Center(second));
        Finger(1, InputKind.PointerUp, Center(first));
        Assert.Equal(["first"], heard);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void ArrowsScrollAListToo(bool isBarChosen)
    {
        var page = NewCanvas("page", order: 0);
        var list = NewScroll("list", page, new Vector2(600, 800), new Vector2(600, 2000));
        NewButton("bar", page).Box.AnchoredPosition = new Vector2(0, -600);
        host.Step();
        if (isBarChosen)
            host.Press(Key.Tab);
        host.Press(Key.Down);
        host.Run(1);
        Assert.InRange(list.VerticalPosition, 0.3f, 0.95f);
        host.Press(Key.Up);
        host.Run(1);
        Assert.Equal(1, list.VerticalPosition, 2);
    }

    [Fact]
    public void PulledOverItsEndAListComesBack()
    {
        var list = NewScroll("list", NewCanvas("page", order: 0), new Vector2(600, 800), new Vector2(600, 2000));
        host.Step();
        var from = Center(list);
        host.Drag(from, from - new Vector2(0, 300));
        Assert.True(list.VerticalPosition > 1.02f);
        host.Run(2);
        Assert.Equal(0, list.Content!.AnchoredPosition.Y, 2);
    }

    [Fact]
    public void ADragAcrossTheInnerListMovesTheOuterOne()
    {
        var outer = NewScroll("outer", NewCanvas("page", order: 0), new Vector2(800, 1000), new Vector2(800, 3000));
        var row = NewScroll("row", outer.Content!.Object, new Vector2(800, 400), new Vector2(2400, 400));
        (row.Horizontal, row.Vertical) = (true, false);
        row.Box.Place(new Placement { Top = 0 });
        host.Step();

        var from = Center(row);
        host.Drag(from, from + new Vector2(10, 200));
        Assert.True(outer.VerticalPosition < 0.95f);
        Assert.Equal(0, row.HorizontalPosition, 3);

        outer.VerticalPosition = 1;
        host.Drag(from, from + new Vector2(-300, 10));
        Assert.True(row.HorizontalPosition > 0.1f);
        Assert.Equal(1, outer.VerticalPosition, 3);
    }

    [Fact]
    public void RemovingAllListenersLeavesWhatTheTemplateBound()
    {
        var template = SceneObject.NewTemplate("view");
        var view = template.Add<TapCounter>();
        var inner = new SceneObject("button", template).Add<Button>();
        inner.Object.Add<Image>();
        inner.Clicked.Bind(new MethodBinding(view, "Count", 2));

        var copy = template.Instantiate(NewCanvas("page", order: 0));
        var button = copy.GetInChildren<Button>()!;
        button.Clicked.AddListener(() => heard.Add("code"));
        host.Tap(Center(button));
        button.Clicked.RemoveAllListeners();
        host.Tap(Center(button));
        Assert.Equal(["code"], heard);
        Assert.Equal(4, copy.Get<TapCounter>()!.Total);
        Assert.Equal(0, view.Total);
    }

    [Fact]
    public void ButtonsAndTogglesSoundWithEachTapUnlessTheyAreQuietOrSwitchedOff()
    {
        Button.Sound = () => heard.Add("click");
        var button = NewButton("next", NewCanvas("page", order: 0));
        host.Tap(Center(button));
        button.IsDefault = true;
        host.Press(Key.Enter);
        button.IsQuiet = true;
        host.Tap(Center(button));
        (button.IsQuiet, button.Interactable) = (false, false);
        host.Tap(Center(button));
        var toggle = new SceneObject("agreed", button.Object.Parent).Add<Toggle>();
        toggle.Object.Add<TapArea>();
        host.Tap(Center(toggle));
        toggle.IsOn = false;
        Assert.Equal(["next", "click", "next", "click", "next", "click"], heard);
    }

    private void Finger(ulong finger, InputKind kind, Vector2 position)
    {
        Input.Add(new InputEvent(kind, position, Finger: finger));
        host.Step();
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

    private static ScrollView NewScroll(string name, SceneObject parent, Vector2 size, Vector2 contentSize)
    {
        var scroll = new SceneObject(name, parent).Add<ScrollView>();
        scroll.Object.Add<RectMask>();
        scroll.Box.Size = size;
        var content = new SceneObject("content", scroll.Object).Box;
        content.Pivot = new Vector2(0, 1);
        content.Place(new Placement { Left = 0, Top = 0, Width = contentSize.X, Height = contentSize.Y });
        scroll.Content = content;
        return scroll;
    }

    private sealed class TapCounter : Component
    {
        public int Total { get; private set; }

        private void Count(int by) => Total += by;
    }
}
