using System.Numerics;
using Fablet.Engine;
using SkiaSharp;

namespace Fablet.EngineTests.UI;

/// <summary>One page with every widget in the game's own look. Its picture lies next to the tests: look at it after a change.</summary>
public sealed class WidgetGallery : IDisposable
{
    private static readonly Color Ink = Color.Parse("#2A2438"), Paper = Color.Parse("#FBF4E6"), Plum = Color.Parse("#4A3263");
    private readonly HeadlessHost host = new();
    private readonly SceneObject page = new SceneObject("page").Add<Canvas>().Object;

    public void Dispose() => host.Dispose();

    [Fact]
    public void EveryWidgetShows()
    {
        var night = Shape(page, "night", "#1B1A33>#332B52");
        night.Box.Stretch();

        var primary = NewButton(page, "Primary", 40, 92, 320, "#FFD377>#F4B740", "#B9791F", Ink);
        NewButton(page, "Secondary", 384, 92, 320, "#FFFDF7>#F7ECD8", "#C9B48E", Plum);
        var pressed = NewButton(page, "Pressed", 728, 92, 312, "#FFD377>#F4B740", "#B9791F", Ink);
        var cost = NewButton(page, "Unlock", 40, 236, 400, "#6E4D8E>#4F3569", "#3A2650", Color.Parse("#FFF3DC"));
        cost.Get<Image>()!.Line = Color.Parse("#F4B740");
        cost.Get<Image>()!.LineWidth = 3;
        var disabled = NewButton(page, "Disabled", 464, 236, 320, "#FFD377>#F4B740", "#B9791F", Ink);
        disabled.Dims = true;
        disabled.Interactable = false;
        var ringed = NewButton(page, "Chosen", 808, 236, 232, "#FFFDF7>#F7ECD8", "#C9B48E", Plum);

        var bar = Shape(page, "bar", "#D9D3E847", 5);
        Put(bar, 40, 400, 1000, 10);
        var progress = Shape(bar.Object, "progress", "#F0705A>>#FFD377", 5);
        progress.Box.Stretch();
        progress.Mode = ImageMode.Filled;
        progress.FillAmount = 0.62f;

        var toast = Shape(page, "toast", "#403D6B", 46);
        toast.Line = Color.Parse("#F4B74080");
        toast.Shadow = Shadow.Parse("8 9 #1B1A3361");
        Put(toast, 314, 440, 452, 92);
        Write(toast.Object, "Your place is saved", Paper);

        var panel = Shape(page, "panel", "#FFFAF0>#F8EEDA", 44);
        panel.Line = Color.Parse("#DCC9A6");
        panel.LineInset = 11;
        panel.Shadow = Shadow.Parse("16 20 #1B1A3380");
        panel.Glow = Shadow.Parse("0 34 #F4A0404D");
        Put(panel, 40, 580, 1000, 700);
        AddSwitch(panel.Object, 48, 48, isOn: true);
        AddSwitch(panel.Object, 196, 48, isOn: false);
        var slider = AddSlider(panel.Object, 380, 50, 560);
        var dropdown = AddDropdown(panel.Object, 48, 150);
        AddClocks(panel.Object, 480, 300);
        var input = AddInput(panel.Object, 480, 150, 472);
        AddList(panel.Object, 48, 290);
        AddRow(panel.Object, 48, 560);

        AddFadedGroup(40, 1340);
        AddMasks(460, 1340);
        AddTexts(460, 1800);
        AddGrid(40, 1600);
        AddNineSlice(460, 1600);

        host.Step();
        Focus.Set(ringed, showsRing: true);
        Input.Add(new InputEvent(InputKind.PointerDown, Center(pressed)));
        host.Run(0.2f);
        input.Activate();
        host.Press(Key.Left, shift: true, control: true);
        host.SavePicture(Path.Combine(AppContext.BaseDirectory, "input.png"));
        Focus.Set(ringed, showsRing: true);
        dropdown.Open();
        host.Step();
        using var picture = host.Picture();
        host.SavePicture(Path.Combine(AppContext.BaseDirectory, "widgets.png"));

        Near("#F4B740", picture, primary.Box, new Vector2(0, -50));
        Near("#B9791F", picture, primary.Box, new Vector2(0, -54));
        Near("#F4B740", picture, pressed.Box, new Vector2(0, -51.5f)); // sunk into its lip
        Near("#4A4652", picture, bar.Box, new Vector2(300, 0), tolerance: 25);
        Near("#F8B56B", picture, bar.Box, new Vector2(50, 0), tolerance: 25);
        Near("#FFFDF7", picture, slider.Handle!, Vector2.Zero);
    }

    private void AddSwitch(SceneObject parent, float x, float y, bool isOn)
    {
        var toggle = new SceneObject("switch", parent).Add<Toggle>();
        Put(toggle, x, y, 124, 68);
        toggle.Object.Add<TapArea>();
        foreach (var (on, color, side) in new[] { (true, "#217E78", 1), (false, "#CBBBA0", -1) })
        {
            var track = Shape(toggle.Object, on ? "on" : "off", color, 34);
            track.Box.Stretch();
            var knob = Shape(track.Object, "knob", "#FFFDF7", 27);
            knob.Shadow = Shadow.Parse("2 4 #1B1A3361");
            knob.Box.Place(new Placement { Width = 54, Height = 54, CenterX = side * 28 });
            if (on)
                toggle.OnPart = track.Object;
            else
                toggle.OffPart = track.Object;
        }
        toggle.SetQuietly(isOn);
    }

    private Slider AddSlider(SceneObject parent, float x, float y, float width)
    {
        var slider = new SceneObject("slider", parent).Add<Slider>();
        Put(slider, x, y, width, 64);
        slider.Object.Add<TapArea>();
        var bar = Shape(slider.Object, "bar", "#DCC9A6", 6);
        bar.Box.Stretch(top: 26, bottom: 26);
        var fill = Shape(bar.Object, "fill", "#F0705A>>#F4B740", 6);
        fill.Box.Stretch();
        var knob = Shape(bar.Object, "knob", "#FFFDF7", 25);
        knob.Line = Color.Parse("#F4B740");
        knob.LineWidth = 5;
        knob.Box.Size = new Vector2(50, 50);
        slider.FillPart = fill.Box;
        slider.Handle = knob.Box;
        slider.Value = 0.65f;
        return slider;
    }

    private static TextInput AddInput(SceneObject parent, float x, float y, float width)
    {
        var face = Shape(parent, "input", "#FFFDF7", 24);
        Put(face, x, y, width, 96);
        face.Line = Color.Parse("#F4B740");
        face.LineWidth = 4;
        var input = face.Object.Add<TextInput>();
        var text = Write(face.Object, "", Ink);
        text.Box.Stretch(left: 32, right: 32);
        text.Align = Alignment.Left;
        input.Label = text;
        input.Text = "My name is Maren of the Isles";
        return input;
    }

    private static Dropdown AddDropdown(SceneObject parent, float x, float y)
    {
        var dropdown = new SceneObject("dropdown", parent).Add<Dropdown>();
        Put(dropdown, x, y, 380, 96);
        var face = dropdown.Object.Add<Image>();
        face.Fill = Color.Parse("#FFFDF7");
        face.Radius = 24;
        face.Line = Color.Parse("#DCC9A6");
        dropdown.Caption = Write(dropdown.Object, "", Ink);
        var list = Shape(dropdown.Object, "list", "#FFFDF7", 24);
        list.Box.Place(new Placement { Left = 0, Right = 0, Top = 104, Height = 300 });
        list.Shadow = Shadow.Parse("12 14 #1B1A336B");
        list.Object.Add<VerticalLayout>().ExpandWidth = true;
        list.Object.Add<SizeFitter>().Height = FitMode.Preferred;
        var cell = new SceneObject("cell", list.Object, active: false).Add<Button>();
        cell.Box.Height = 80;
        cell.Object.Add<TapArea>();
        Write(cell.Object, "", Ink);
        dropdown.List = list.Object;
        dropdown.Cell = cell;
        dropdown.Entries = ["English", "Русский", "中文"];
        dropdown.Selected = 1;
        return dropdown;
    }

    private void AddClocks(SceneObject parent, float x, float y)
    {
        foreach (var (amount, kind, step) in new[] { (0.7f, FillKind.Radial, 0), (0.4f, FillKind.Vertical, 1), (0.5f, FillKind.Horizontal, 2) })
        {
            var clock = new SceneObject("clock", parent).Add<Image>();
            clock.Sprite = Picture(72);
            clock.Mode = ImageMode.Filled;
            (clock.FillKind, clock.FillAmount) = (kind, amount);
            Put(clock, x + step * 84, y, 72, 72);
        }
    }

    private void AddList(SceneObject parent, float x, float y)
    {
        var scroll = Shape(parent, "list", "#F2E6CF", 32).Object.Add<ScrollView>();
        Put(scroll, x, y + 130, 904, 120);
        scroll.Object.Add<RectMask>().Radius = 32;
        (scroll.Horizontal, scroll.Vertical) = (true, false);
        var content = new SceneObject("content", scroll.Object);
        content.Box.Pivot = new Vector2(0, 0.5f);
        content.Box.Place(new Placement { Left = 0, Top = 0, Bottom = 0 });
        var row = content.Add<HorizontalLayout>();
        row.Spacing = 16;
        row.Align = Alignment.Left;
        row.Padding = new Vector4(24, 0, 24, 0);
        content.Add<SizeFitter>().Width = FitMode.Preferred;
        for (var i = 1; i <= 9; i++)
        {
            var tag = Shape(content, "tag", "#FFFAF0", 28);
            tag.Line = Color.Parse("#DCC9A6");
            tag.Object.Add<HorizontalLayout>().Padding = new Vector4(28, 4, 28, 4);
            Write(tag.Object, i % 2 == 0 ? "Mystery" : "Island", Plum).Size = 28;
        }
        scroll.Content = content.Box;
        Layout.RebuildNow(content);
        scroll.HorizontalPosition = 0.3f;
    }

    private void AddRow(SceneObject parent, float x, float y)
    {
        var row = new SceneObject("row", parent).Add<HorizontalLayout>();
        Put(row, x, y, 904, 90);
        row.Spacing = 16;
        row.ExpandWidth = row.ExpandHeight = true;
        foreach (var color in new[] { "#F0705A", "#2F9E96", "#F4B740" })
            Write(Shape(row.Object, "part", color, 20).Object, color, Ink);
    }

    private void AddFadedGroup(float x, float y)
    {
        // The two overlap: faded as one picture, the lower one must not shine through.
        var group = new SceneObject("faded", page).Add<CanvasGroup>();
        Put(group, x, y, 380, 200);
        group.Alpha = 0.5f;
        Put(Shape(group.Object, "lower", "#F0705A", 30), 0, 0, 240, 200);
        Put(Shape(group.Object, "upper", "#2F9E96", 30), 120, 40, 240, 120);
    }

    private void AddMasks(float x, float y)
    {
        var hole = Shape(page, "round", "#FFFFFF", 100);
        Put(hole, x, y, 200, 200);
        hole.Object.Add<ShapeMask>();
        var inside = new SceneObject("inside", hole.Object).Add<Image>();
        inside.Sprite = Picture(64);
        inside.Mode = ImageMode.Tiled;
        inside.Box.Stretch();
        var star = new SceneObject("cut", page).Add<Image>();
        star.Sprite = Picture(200);
        Put(star, x + 240, y, 200, 200);
        star.Object.Add<ShapeMask>().ShowsShape = false;
        Shape(star.Object, "fill", "#F0705A>>#F4B740").Box.Stretch();

        var quarter = new SceneObject("quarter", page).Add<RawImage>();
        quarter.Texture = Picture(200).Texture;
        quarter.Part = new Rect(0, 0.5f, 0.5f, 0.5f);
        Put(quarter, x + 480, y, 90, 90);
        Put(new SceneObject("radar", page).Add<Radar>(), x + 480, y + 110, 90, 90);
    }

    private void AddTexts(float x, float y)
    {
        var story = Write(page, "“I <b>heard</b> it,” said <color=#F4B740>Maren</color>, <i>softly</i>.", Paper);
        (story.Font, story.Size, story.Align) = (FontBook.Serif, 42, Alignment.Left);
        Put(story, x, y, 580, 100);
    }

    private void AddGrid(float x, float y)
    {
        var grid = new SceneObject("grid", page).Add<GridLayout>();
        Put(grid, x, y, 380, 260);
        grid.CellSize = new Vector2(110, 80);
        grid.Spacing = new Vector2(16, 10);
        for (var i = 0; i < 7; i++)
            Shape(grid.Object, "cell", i % 2 == 0 ? "#403D6B" : "#5B3F77", 16);
    }

    private void AddNineSlice(float x, float y)
    {
        var frame = new SceneObject("frame", page).Add<Image>();
        frame.Sprite = new Sprite(Picture(96).Texture) { Border = new Vector4(30, 30, 30, 30) };
        Put(frame, x, y, 300, 180);
        var cover = new SceneObject("cover", page).Add<Image>();
        cover.Sprite = Picture(96);
        cover.Fit = PictureFit.Cover;
        cover.Radius = 24;
        Put(cover, x + 330, y, 135, 180);
    }

    /// <summary>A lantern-coloured disc with a notch at its top left, to see turns and mirrors.</summary>
    private static Sprite Picture(int side)
    {
        using var surface = SKSurface.Create(new SKImageInfo(side, side));
        using var paint = new SKPaint { IsAntialias = true, Color = Color.Parse("#FFC25E") };
        surface.Canvas.DrawCircle(side / 2f, side / 2f, side / 2f, paint);
        paint.Color = Color.Parse("#A63E35");
        surface.Canvas.DrawRect(side * 0.2f, side * 0.2f, side * 0.25f, side * 0.25f, paint);
        return new Sprite(new Texture(surface.Snapshot()));
    }

    private static Button NewButton(SceneObject parent, string text, float x, float y, float width, string fill, string lip, Color ink)
    {
        var face = Shape(parent, text, fill, 56);
        face.Lip = Color.Parse(lip);
        face.Shadow = Shadow.Parse("8 9 #1B1A3361");
        Put(face, x, y, width, 118);
        var caption = Write(face.Object, text, ink);
        caption.Box.Stretch(bottom: 6);
        (caption.Size, caption.Bold) = (36, true);
        return face.Object.Add<Button>();
    }

    private static Image Shape(SceneObject parent, string name, string fill, float radius = 0)
    {
        var shape = new SceneObject(name, parent).Add<Image>();
        shape.Fill = Fill.Parse(fill);
        shape.Radius = radius;
        return shape;
    }

    private static Label Write(SceneObject parent, string text, Color color)
    {
        var label = new SceneObject("text", parent).Add<Label>();
        label.Box.Stretch();
        label.Text = text;
        label.Color = color;
        return label;
    }

    private static void Put(UIPart part, float left, float top, float width, float height) =>
        part.Box.Place(new Placement { Left = left, Top = top, Width = width, Height = height });

    private static Vector2 Center(UIPart part) => part.Box.ToScreen(part.Box.Area.Center);

    private static void Near(string expected, SKBitmap picture, UIRect rect, Vector2 fromCenter, int tolerance = 8)
    {
        var at = rect.ToScreen(rect.Area.Center + fromCenter);
        var (wanted, found) = ((SKColor)Color.Parse(expected), picture.GetPixel((int)at.X, picture.Height - 1 - (int)at.Y));
        Assert.True(Math.Abs(wanted.Red - found.Red) <= tolerance && Math.Abs(wanted.Green - found.Green) <= tolerance
            && Math.Abs(wanted.Blue - found.Blue) <= tolerance, $"{rect} shows {found} where {wanted} belongs.");
    }

    private sealed class Radar : MeshGraphic
    {
        protected override Mesh Build(Rect area) => new(
            [area.Center, new(area.X, area.Y), new(area.Center.X, area.Top), new(area.Right, area.Y)],
            colors: [Paper, Color.Parse("#F0705A"), Color.Parse("#F4B740"), Color.Parse("#2F9E96")],
            triangles: [0, 1, 2, 0, 2, 3, 0, 3, 1]);
    }
}
