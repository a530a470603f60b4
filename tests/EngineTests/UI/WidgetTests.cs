using System.Numerics;
using Fablet.Engine;

namespace Fablet.EngineTests.UI;

public sealed class WidgetTests : IDisposable
{
    private readonly HeadlessHost host = new();
    private readonly SceneObject page = new SceneObject("page").Add<Canvas>().Object;
    private readonly List<string> heard = [];

    public void Dispose() => host.Dispose();

    [Fact]
    public void TypingStaysWithinLimitAndContentAndNeverSplitsACharacter()
    {
        var input = NewInput();
        input.Limit = 6;
        input.Changed.AddListener(text => heard.Add(text));
        input.Ended.AddListener(text => heard.Add("end " + text));
        host.Tap(Center(input));
        host.Type("Anna");
        host.Type("👩‍🚀");
        host.Press(Key.Left, shift: true);
        host.Type("é");
        host.Press(Key.Backspace);
        host.Press(Key.Home);
        host.Press(Key.Delete);
        host.Press(Key.Enter);
        Assert.Equal(["Anna", "Anné", "Ann", "nn", "end nn"], heard);

        input.Content = InputContent.WholeNumber;
        input.Text = "";
        input.Activate();
        host.Type("-1x2-3");
        host.Press(Key.Home);
        host.Type("-4");
        Assert.Equal("-123", input.Text);

        input.Content = InputContent.Any;
        input.MultiLine = true;
        input.Limit = 3;
        input.Text = "ab";
        input.Activate();
        host.Press(Key.Enter);
        host.Press(Key.Enter);
        Assert.Equal("ab\n", input.Text);
    }

    /// <summary>Two rows, a column, and what a window asks: the gold answer is what Enter takes by itself.</summary>
    [Theory]
    [InlineData("A/B C", "Left A, Down B, Right C, Up A, Up B, Left A")]
    [InlineData("A/B C/D E", "Right A, Right B, Right C, Down E, Down A, Down B, Down D")]
    [InlineData("A/B/C", "Down A, Down B, Down C, Down A, Up C, Left B")]
    [InlineData("A B", "Down A, Down B, Down B, Up A")]
    [InlineData("Delete Keep*", "Right Keep, Right Keep, Up Keep, Left Delete, Right Keep")]
    [InlineData("Delete Keep*", "Down Keep")]
    [InlineData("Delete Keep*", "Left Delete")]
    [InlineData("En/Fr/Close Ok*", "Down En, Down Fr, Down Ok, Left Close, Up Fr")]
    public void ArrowsLeadFromAnswerToAnswer(string answers, string way)
    {
        // All of it shows: there is nothing to scroll.
        var list = new SceneObject("list", page).Add<ScrollView>();
        (list.Box.Size, list.Content) = (new Vector2(1000, 1000), new SceneObject("content", list.Object).Box);
        NewButton("tools", page).Box.AnchoredPosition = new Vector2(0, 200);
        foreach (var (y, row) in answers.Split('/').Index())
            foreach (var (x, name) in row.Split(' ').Index())
            {
                var answer = NewButton(name.TrimEnd('*'), page);
                (answer.IsAnswer, answer.IsDefault) = (true, name.EndsWith('*'));
                answer.Box.AnchoredPosition = new Vector2((x - row.Count(' '.Equals) / 2f) * 320, -100 * y);
            }
        host.Step();
        foreach (var step in way.Split(", "))
        {
            host.Press(Enum.Parse<Key>(step.Split(' ')[0]));
            heard.Add($"{step.Split(' ')[0]} {Focus.Current!.Name}");
        }
        Assert.Equal(way, string.Join(", ", heard));
    }

    [Fact]
    public void ArrowsLeadThroughAListBeyondItsEdge()
    {
        var list = new SceneObject("list", page).Add<ScrollView>();
        list.Object.Add<RectMask>();
        list.Box.Size = new Vector2(700, 300);
        list.Content = new SceneObject("things", list.Object).Box;
        list.Content.Size = new Vector2(700, 600);
        for (var i = 0; i < 8; i++)
        {
            var thing = NewButton($"{i}", list.Content.Object);
            (thing.IsAnswer, thing.Box.AnchoredPosition) = (true, new Vector2(i % 2 == 0 ? -160 : 160, 225 - i / 2 * 150));
        }
        list.VerticalPosition = 1;
        host.Step();
        foreach (var key in (ReadOnlySpan<Key>)[Key.Right, Key.Right, Key.Down, Key.Down, Key.Enter, Key.Right, Key.Enter, Key.Up, Key.Up, Key.Up, Key.Enter])
        {
            host.Press(key);
            host.Step();
        }
        Assert.Equal(["5", "6", "0"], heard);
    }

    [Fact]
    public void ArrowsLeadAlongARowBeyondItsEdge()
    {
        var row = new SceneObject("row", page).Add<ScrollView>();
        row.Object.Add<RectMask>();
        (row.Horizontal, row.Vertical, row.Box.Size) = (true, false, new Vector2(600, 200));
        row.Content = new SceneObject("things", row.Object).Box;
        row.Content.Size = new Vector2(1200, 200);
        for (var i = 0; i < 4; i++)
        {
            var thing = NewButton($"{i}", row.Content.Object);
            thing.Box.AnchoredPosition = new Vector2(-450 + 300 * i, 0);
            // How far one has come: nothing to choose.
            new SceneObject("progress", thing.Object).Add<Slider>().Object.Add<Image>().TakesPointer = false;
        }
        row.HorizontalPosition = 0;
        host.Step();
        foreach (var key in (ReadOnlySpan<Key>)[Key.Tab, Key.Right, Key.Right, Key.Enter, Key.Right, Key.Right, Key.Enter, Key.Left, Key.Left, Key.Left, Key.Left, Key.Enter])
            host.Press(key);
        Assert.Equal(["2", "3", "0"], heard);
    }

    /// <summary>A carousel's frame and a row as high as its things would cut it.</summary>
    [Fact]
    public void TheRingStaysInsideAMask()
    {
        var button = NewButton("masked", page);
        button.Object.Add<RectMask>();
        host.Press(Key.Tab);
        host.Step();
        using var picture = host.Picture();
        var edge = button.Box.ToScreen(new Vector2(0, button.Box.Area.Top - 2));
        Assert.Equal(SkiaSharp.SKColor.Parse("#F4B740"), picture.GetPixel((int)edge.X, (int)(picture.Height - edge.Y)));
    }

    [Fact]
    public void WhoPastesTooMuchIsTold()
    {
        var input = NewInput();
        (input.Limit, TextInput.TellCut) = (4, () => heard.Add(input.Text));
        Platform.Current.Clipboard = "abc";
        input.Activate();
        host.Press(Key.V, control: true);
        Assert.Empty(heard);
        host.Press(Key.V, control: true);
        Assert.Equal(["abca"], heard);

        // What is selected makes room.
        host.Press(Key.A, control: true);
        host.Press(Key.V, control: true);
        Assert.Equal(("abc", 1), (input.Text, heard.Count));
    }

    [Theory]
    [InlineData(Alignment.Left)]
    [InlineData(Alignment.Center)]
    public void ALineTooLongForItsLabelEndsWithDots(Alignment align)
    {
        var label = new SceneObject("text", page).Add<Label>();
        label.Box.Size = new Vector2(200, 50);
        (label.Align, label.Wraps, label.Ellipsis) = (align, false, true);
        label.Text = "The keeper climbs the stairs each night";
        Assert.EndsWith("…", label.Layout.Text);
        Assert.InRange(label.Layout.Size.Width, 1, 200);
    }

    [Fact]
    public void ATypewriterTakesItsTimeAndCallsOnceHoweverItEnds()
    {
        var label = new SceneObject("text", page).Add<Label>();
        var typewriter = label.Object.Add<Typewriter>();
        typewriter.Play("<i>abcd</i>…!!", 14, () => // one second: tags count
        {
            heard.Add("first");
            typewriter.Play("next", 10, () => heard.Add("second"));
        });
        Assert.Equal(0, label.Reveal);
        host.Run(0.5f);
        Assert.InRange(label.Reveal, 3, 4);
        Assert.Empty(heard);
        host.Run(0.55f);
        Assert.Equal(["first"], heard);
        Assert.Equal("next", label.Text);

        typewriter.Skip(callsEnd: true);
        typewriter.Skip(callsEnd: true);
        Assert.Equal(["first", "second"], heard);

        typewriter.Play("left halfway", 10, () => heard.Add("never"));
        host.Step();
        typewriter.Enabled = false;
        host.Run(2);
        Assert.True(label.Reveal >= label.Text.Length);
        Assert.Equal(2, heard.Count);
    }

    [Fact]
    public void CopyAndPasteGoThroughTheClipboardAndReadOnlyTextOnlyGivesAway()
    {
        var input = NewInput();
        input.Text = "harbour lights";
        input.Activate();
        host.Press(Key.Left, shift: true, control: true);
        host.Press(Key.X, control: true);
        host.Press(Key.Home);
        host.Press(Key.V, control: true);
        Assert.Equal("lightsharbour ", input.Text);

        input.ReadOnly = true;
        host.Press(Key.A, control: true);
        host.Press(Key.C, control: true);
        host.Type("x");
        host.Press(Key.Delete);
        Assert.Equal("lightsharbour ", input.Text);
        Assert.Equal("lightsharbour ", Platform.Current.Clipboard);
    }

    [Fact]
    public void ACompositionIsShownButOnlyItsResultCounts()
    {
        var input = NewInput();
        input.Activate();
        host.Type("a");
        Input.Add(new InputEvent(InputKind.Composition, Text: "deng"));
        host.Step();
        Assert.Equal(("a", "adeng"), (input.Text, input.Label!.Text));
        host.Press(Key.Backspace);
        Assert.Equal("a", input.Text);
        host.Type("灯");
        Assert.Equal(("a灯", "a灯"), (input.Text, input.Label.Text));
    }

    [Fact]
    public void OfAGroupOneToggleIsOnAndQuietChangesTellNobody()
    {
        var group = page.Add<ToggleGroup>();
        var toggles = new[] { "first", "second" }.Select(name =>
        {
            var toggle = new SceneObject(name, page).Add<Toggle>();
            toggle.Object.Add<TapArea>();
            toggle.Group = group;
            toggle.Changed.AddListener(isOn => heard.Add($"{name} {isOn}"));
            return toggle;
        }).ToArray();
        toggles[0].Box.AnchoredPosition = new Vector2(0, 300);
        toggles[0].SetQuietly(true);
        host.Tap(Center(toggles[0]));
        Assert.Empty(heard);
        host.Tap(Center(toggles[1]));
        Assert.Equal(["first False", "second True"], heard);
        Assert.Same(toggles[1], group.Selected);
    }

    /// <summary>Many people tap everything twice. Where the second tap would take back the first, it isn't meant.</summary>
    [Fact]
    public void ADoubleTapSwitchesOnce()
    {
        var toggle = new SceneObject("toggle", page).Add<Toggle>();
        toggle.Changed.AddListener(isOn => heard.Add($"{isOn}"));
        var button = new SceneObject("button", page).Add<Button>();
        button.IsOnce = true;
        button.Clicked.AddListener(() => heard.Add("switched"));
        button.Box.AnchoredPosition = new Vector2(0, 300);
        foreach (var widget in (Selectable[])[toggle, button])
        {
            widget.Object.Add<TapArea>();
            foreach (var pause in (float[])[0.3f, 0.6f, 0])
            {
                host.Tap(Center(widget));
                host.Run(pause);
            }
        }
        Assert.Equal(["True", "False", "switched", "switched"], heard);

        // To and fro, however quickly.
        host.Tap(Center(toggle));
        host.Tap(Center(button));
        host.Tap(Center(toggle));
        Assert.Equal(["True", "switched", "False"], heard[4..]);
    }

    [Fact]
    public void ASliderFollowsTheFingerAndStopsAtItsEnds()
    {
        var slider = new SceneObject("slider", page).Add<Slider>();
        slider.Object.Add<TapArea>();
        slider.Box.Size = new Vector2(400, 60);
        (slider.Max, slider.WholeNumbers) = (10, true);
        slider.Changed.AddListener(value => heard.Add($"{value}"));
        host.Drag(slider.Box.ToScreen(new Vector2(-120, 0)), slider.Box.ToScreen(new Vector2(900, 0)), frames: 1);
        Assert.Equal(["2", "10"], heard);
    }

    [Fact]
    public void ADropdownCoversThePageAndATapBesideItOnlyClosesIt()
    {
        var below = new SceneObject("below", page).Add<Button>();
        below.Object.Add<TapArea>();
        below.Box.AnchoredPosition = new Vector2(0, -600);
        below.Clicked.AddListener(() => heard.Add("below"));
        var dropdown = new SceneObject("dropdown", page).Add<Dropdown>();
        dropdown.Object.Add<TapArea>();
        dropdown.List = new SceneObject("list", dropdown.Object);
        dropdown.List.Box.Place(new Placement { Width = 200, Height = 300, CenterY = -250 });
        dropdown.List.Add<VerticalLayout>();
        dropdown.Cell = new SceneObject("cell", dropdown.List, active: false).Add<Button>();
        dropdown.Cell.Object.Add<TapArea>();
        dropdown.Entries = ["one", "two", "three"];
        dropdown.Changed.AddListener(index => heard.Add($"{index}"));

        host.Tap(Center(dropdown));
        host.Tap(Center(below));
        Assert.Empty(heard);
        host.Tap(Center(dropdown));
        host.Tap(dropdown.List.Box.ToScreen(new Vector2(-60, 0)));
        Assert.Equal(["1"], heard);
        Assert.False(dropdown.IsOpen);
        host.Tap(Center(below));
        Assert.Equal(["1", "below"], heard);
    }

    [Fact]
    public void TabReachesOnlyWhatATapCouldReachAndARingCanShow()
    {
        var hidden = NewButton("hidden", page);
        host.Press(Key.Tab);
        var popup = new SceneObject("popup", page).Add<Image>().Object;
        popup.Box.Stretch();
        // What had been chosen lies below now.
        host.Press(Key.Enter);
        // Nobody would see that this one is chosen.
        NewButton("anywhere", popup).Box.Stretch();
        NewButton("beside the window", popup).Box.AnchoredPosition = new Vector2(2000, 0);
        NewButton("yes", popup).Box.AnchoredPosition = new Vector2(0, 200);
        NewButton("no", popup).Box.AnchoredPosition = new Vector2(0, -200);
        for (var i = 0; i < 3; i++)
        {
            host.Press(Key.Tab);
            host.Press(Key.Enter);
        }
        Assert.Equal(["yes", "no", "yes"], heard);
        Assert.False(hidden.IsPressed);
    }

    [Fact]
    public void EnterEndsALineAndPressesTheTopmostButtonThatIsMeantForIt()
    {
        NewButton("page", page).IsDefault = true;
        var popup = new SceneObject("popup", page).Add<Image>().Object;
        popup.Box.Size = new Vector2(400, 400);
        popup.Box.AnchoredPosition = new Vector2(0, 500);
        NewButton("send", popup).IsDefault = true;
        var input = new SceneObject("line", popup).Add<TextInput>();
        input.Ended.AddListener(heard.Add);
        input.Activate();
        host.Type("LANTERN");
        host.Press(Key.Enter);
        Assert.Equal(["LANTERN", "send"], heard);
    }

    /// <summary>Who has searched for something turns to what was found.</summary>
    [Theory]
    [InlineData("LAN", false, "LANTERN")]
    [InlineData("LAN", true, "LAN")]
    [InlineData("", true, "TERN")]
    public void AfterEnterThePlayerWritesOnUnlessSomebodyHasTakenTheLine(string typed, bool isHeard, string written)
    {
        var input = NewInput();
        if (isHeard)
            input.Ended.AddListener(static _ => { });
        input.Activate();
        host.Type(typed);
        host.Press(Key.Enter);
        host.Type("TERN");
        Assert.Equal(written, input.Text);
    }

    /// <summary>One press closes the view around it, unless something typed would be lost.</summary>
    [Theory]
    [InlineData("", "", true)]
    [InlineData("A1234", "", true)]
    [InlineData("A1234", "5", false)]
    public void EscapeGoesPastAFieldInWhichNobodyHasTyped(string given, string typed, bool goesPast)
    {
        var input = NewInput();
        input.Text = given;
        input.Activate();
        host.Type(typed);
        Input.Add(new InputEvent(InputKind.KeyDown, Key: Key.Escape));
        host.Step();
        Assert.Equal((goesPast, null), (Input.WasPressed(Key.Escape), Focus.Current));
    }

    /// <summary>A friend's whole invitation is pasted, and the field keeps the code.</summary>
    [Theory]
    [InlineData(Alignment.Left)]
    [InlineData(Alignment.Center)]
    public void WhatIsLeftOfALongTextStandsWhereItWouldAlone(Alignment align)
    {
        var input = NewInput();
        input.Label!.Align = align;
        input.Changed.AddListener(text => input.SetQuietly(text[^4..]));
        input.Activate();
        host.Type("CODE");
        var alone = Focus.TextPlace;
        host.Type(new string('m', 200) + "CODE");
        Assert.Equal(alone, Focus.TextPlace);
    }

    [Theory]
    [InlineData("שלום ", Alignment.Left, false)]
    [InlineData("   ", Alignment.Center, true)]
    [InlineData("word ", Alignment.Right, false)]
    public void TheCaretNeverLeavesItsField(string typed, Alignment align, bool isMultiLine)
    {
        var input = NewInput();
        input.Label!.Align = align;
        input.MultiLine = isMultiLine;
        input.Activate();
        for (var times = 0; times < 60; times++)
        {
            host.Type(typed);
            Assert.InRange(Focus.TextPlace!.Value.X, input.Label.Box.ToScreen(input.Label.Box.Area.Min).X, input.Label.Box.ToScreen(input.Label.Box.Area.Max).X);
        }
    }

    /// <summary>What one points at doesn't slip away, whichever way the text runs.</summary>
    [Theory]
    [InlineData("word ")]
    [InlineData("שלום ")]
    public void ATapPutsTheCaretWhereItPoints(string typed)
    {
        var input = NewInput();
        input.Activate();
        host.Type(string.Concat(Enumerable.Repeat(typed, 60)));
        host.Tap(Center(input));
        Assert.InRange(Focus.TextPlace!.Value.X - Center(input).X, -30, 30);
    }

    private static Vector2 Center(UIPart part) => part.Box.ToScreen(part.Box.Area.Center);

    private Button NewButton(string name, SceneObject parent)
    {
        var button = new SceneObject(name, parent).Add<Button>();
        button.Object.Add<Image>();
        button.Clicked.AddListener(() => heard.Add(name));
        return button;
    }

    private TextInput NewInput()
    {
        var input = new SceneObject("input", page).Add<TextInput>();
        input.Box.Size = new Vector2(500, 96);
        input.Object.Add<Image>();
        input.Label = new SceneObject("text", input.Object).Add<Label>();
        input.Label.Box.Stretch(left: 24, right: 24);
        input.Label.Align = Alignment.Left;
        return input;
    }
}
