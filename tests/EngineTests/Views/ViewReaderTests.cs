using System.Numerics;
using System.Text.Json;
using Fablet.Engine;

namespace Fablet.EngineTests.Views;

public sealed class ViewReaderTests : IDisposable
{
    private const string Styles = """
        <styles>
          <color name="night" value="#1B1A33"/>
          <color name="night-tint" value="#4A4678>night"/>
          <style name="shape" radius="44"/>
          <style name="panel" base="shape" fill="#FFFAF0>#F8EEDA" width="860"/>
          <style name="torn" colour="red"/>
          <style name="primary" height="112" fill="#F4B740" label.size="36"> <CanvasGroup alpha="0.5"/> </style>
        </styles>
        """;

    private readonly HeadlessHost host = new();

    static ViewReaderTests() => ComponentTypes.Add(typeof(ViewReaderTests).Assembly);

    public void Dispose() => host.Dispose();

    [Fact]
    public void AViewIsATreeWithFilledFieldsAndBoundTaps()
    {
        var template = Read("""
            <box name="Dialog" style="panel" height="420">
              <Dialog title="#Title" _kind="Loud" pictures="#One #Two" onClose="#Ok"> <entry id="7" place="1 2"/> <entry id="8"/> </Dialog>
              <label name="Title" text="Hello" top="48"/>
              <image name="One" width="10" height="10"/> <image name="Two" width="10" height="10"/>
              <button name="Ok" style="primary" bottom="48" width="300" text="OK" click="OnPicture(2); OnPicture(3)"/>
            </box>
            """, out var faults);
        Assert.Empty(faults);

        var canvas = new SceneObject("canvas").Add<Canvas>();
        var dialog = template.Instantiate(canvas.Object).Get<Dialog>()!;
        var ok = dialog.Object.Find("Ok")!;
        host.Step();
        host.Tap(ok.Box.ToScreen(Vector2.Zero));

        Assert.Equal("Hello", dialog.title!.Text);
        Assert.Equal((Dialog.Kind.Loud, 2, ok), (dialog._kind, dialog.pictures.Count, dialog.onClose));
        Assert.Equal([(7, new Vector2(1, 2)), (8, Vector2.Zero)], dialog.entry.Select(entry => (entry.id, entry.place)));
        Assert.Equal([2, 3], dialog.Taps);
        Assert.Equal(new Vector2(860, 420), dialog.Object.Box.Size);
        Assert.Equal((112f, 44f, 0.5f), (ok.Box.Height, dialog.Get<Image>()!.Radius.TopLeft, ok.Get<CanvasGroup>()!.Alpha));
    }

    [Fact]
    public void TextsRunToTheFarEdgeAndCanBeNamedByTheirButton()
    {
        var template = Read("""
            <box width="600" height="200"><Dialog title="#Ok/Label"/>
              <label name="Long" left="50"/>
              <box><button name="Ok" text="Yes"/></box>
            </box>
            """, out var faults);
        Assert.Empty(faults);
        Assert.Equal((550, "Yes"), (template.Find("Long")!.Box.Width, template.Get<Dialog>()!.title!.Text));
    }

    [Theory]
    [InlineData("Icon.centerX='-30'", 38, 34, 64, 64)]
    [InlineData("Icon.top='10' Icon.width='40' Icon.height='20'", 80, 10, 40, 20)]
    [InlineData("Line.left='50'", 50, 98, 110, 2)]
    [InlineData("Line.centerY='0'", 20, 49, 140, 2)]
    [InlineData("Line.angle='0'", 20, 98, 140, 2)]
    public void WhatAUsedViewIsToldAboutItsPartLeavesTheRestOfItsPlace(string told, float left, float top, float width, float height)
    {
        var button = Read("<box width='200' height='100'><image name='Icon' top='34' width='64' height='64'/> <image name='Line' left='20' right='40' bottom='0' height='2'/></box>", out _);
        var view = Read($"<box><use view='Button' name='Button' {told}/></box>", out var faults, button);
        Assert.Empty(faults);
        button = view.Find("Button")!;
        var area = button.Find(told[..4])!.Box.AreaIn(button.Box);
        Assert.Equal((left, top, width, height), (area.X + 100, 50 - area.Top, area.Width, area.Height));
    }

    [Fact]
    public void ABoxWithoutAPictureShowsNothing()
    {
        var template = Read("<box><box name='Tap' takesPointer='true'/> <box name='Gold' takesPointer='false' fill='#F4B740'/> <box name='Faded' alpha='0.5'/></box>", out _);
        var (tap, gold) = (template.Find("Tap")!.Get<Image>()!, template.Find("Gold")!.Get<Image>()!);
        Assert.Equal(((0, true), (1, false)), ((tap.Color.A, tap.TakesPointer), (gold.Color.A, gold.TakesPointer)));
        Assert.Null(template.Find("Faded")!.Get<Image>());
    }

    [Fact]
    public void ColoursHaveNames()
    {
        var template = Read("<box><image name='One' color='night' fill='#F4B740>>night/55%' shadow='8 9 night/30%'/> <image name='Two' fill='night-tint'/></box>", out var faults);
        Assert.Empty(faults);
        var (one, two) = (template.Find("One")!.Get<Image>()!, template.Find("Two")!.Get<Image>()!);
        Assert.Equal((Color.Parse("#1B1A33"), Fill.Parse("#F4B740>>#1B1A338C"), Shadow.Parse("8 9 #1B1A334D")), (one.Color, one.Fill, one.Shadow));
        Assert.Equal(Fill.Parse("#4A4678>#1B1A33"), two.Fill);

        var clips = AnimationParser.Parse("<clips><state name='in'><track property='color' to='night/55%'/></state></clips>", "clips.xml", null, Look, out faults);
        Assert.Empty(faults);
        Assert.Equal(0x8C / 255f, clips.Layers[0].Clips[0].Tracks[0].Keys[0].Value.Numbers.W);
    }

    [Theory]
    [InlineData("<color name='gold' value='golden'/>")]
    [InlineData("<color name='Gold' value='#F4B740'/>")]
    [InlineData("<color name='night' value='#F4B740'/>")]
    public void AWrongColourOfTheStylesIsToldWithItsLine(string color) =>
        Assert.StartsWith("Styles.xml:3: ", Assert.Throws<FormatException>(() => ViewStyles.Parse($"<styles>\n<color name='night' value='#1B1A33'/>\n{color}</styles>", "Styles.xml")).Message);

    [Fact]
    public void APartThatIsSortedAloneKeepsItsPlace()
    {
        var template = Read("<box><image name='Head' left='0' right='0' top='0' height='150'><Canvas overrideSorting='true'/></image></box>", out _);
        var page = new SceneObject("page").Add<Canvas>();
        var head = template.Instantiate(page.Object).Find("Head")!.Box;
        Assert.Equal((page.Box.Width, 150, -75), (head.Width, head.Height, head.AnchoredPosition.Y));
    }

    [Fact]
    public void AnObjectMayHaveTwoOfAKind()
    {
        var template = Read("<box><TweenAnimation id='In'/><TweenAnimation id='Out'/></box>", out _);
        Assert.Equal(["In", "Out"], template.GetAll<TweenAnimation>().Select(static way => way.Id));
    }

    [Theory]
    [InlineData("<box>\n<Dialogue/></box>", "view.xml:2: there is no component class Dialogue.")]
    [InlineData("<box>\n<Dialog Title='#x'/></box>", "view.xml:2: Dialog has no field Title; it is called title.")]
    [InlineData("<box>\n<Dialog title='#x'/></box>", "view.xml:2: title: there is no object #x.")]
    [InlineData("<box name='a'><Dialog title='#a'/></box>", "view.xml:1: title: #a has no Label.")]
    [InlineData("<button click='OnNothing'/>", "view.xml:1: click: no component from here upwards has a method OnNothing.")]
    [InlineData("<image sprite='Icons/none'/>", "view.xml:1: sprite: there is no Sprite \"Icons/none\".")]
    [InlineData("<image color='red'/>", "view.xml:1: color: \"red\" is no colour such as #F4B740.")]
    [InlineData("<image fill='night>dusk'/>", "view.xml:1: fill: \"#1B1A33>dusk\" is no fill such as #F4B740 or #FFD377>#F4B740.")]
    [InlineData("<image fill='night-tint/50%'/>", "view.xml:1: fill: \"night-tint/50%\" is no fill such as #F4B740 or #FFD377>#F4B740.")]
    [InlineData("<box style='soft'/>", "view.xml:1: there is no style \"soft\".")]
    [InlineData("<box style='torn'/>", "Styles.xml:6: <style> has no attribute colour.")]
    [InlineData("<label style='shape'/>", "view.xml:1: <label> has no attribute radius, which its style sets.")]
    [InlineData("<box stretch='wide'/>", "view.xml:1: stretch=\"wide\" is no number.")]
    [InlineData("<box scale='big'/>", "view.xml:1: scale: \"big\" wants 2 numbers.")]
    public void EachFaultIsOneClearLine(string xml, string fault)
    {
        Read(xml, out var faults);
        Assert.Equal(fault, Assert.Single(faults));
    }

    [Fact]
    public void RecordsComeFromJsonAndFromRows()
    {
        var faults = new List<string>();
        var record = new Entry();
        using var json = JsonDocument.Parse("""
            { "id": 3, "place": [4, 5], "counts": { "a": 1 }, "names": ["x", "y z"],
              "wrong": 1 }
            """);
        RecordReader.Fill(record, json.RootElement, "Entry.json", null, faults);
        RecordReader.Fill(record, ["id", "place"], ["six", "1,1"], "Entries.csv:4", null, faults);

        Assert.Equal((3, new Vector2(1, 1), 1, "y z"), (record.id, record.place, record.counts["a"], record.names[1]));
        Assert.Equal(["Entry.json:2: Entry has no field wrong.", "Entries.csv:4: id: \"six\" is no whole number."], faults);
    }

    private static ViewStyles Look => ViewStyles.Parse(Styles, "Styles.xml");

    private static SceneObject Read(string xml, out IReadOnlyList<string> faults, SceneObject? used = null) =>
        ViewReader.Read(xml, "view.xml", new ViewContext { Styles = Look, FindAsset = (_, _) => used }, out faults);

    private sealed class Dialog : Component
    {
        [Field] public Label? title;
        [Field] public Kind _kind;
        [Field] public List<Image> pictures = [];
        [Field] public SceneObject? onClose;
        [Field] public List<Entry> entry = [];
        public List<int> Taps = [];

        public enum Kind { Quiet, Loud }

        private void OnPicture(int index) => Taps.Add(index);
    }

    private sealed class Entry
    {
        [Field] public int id;
        [Field] public Vector2 place;
        [Field] public Dictionary<string, int> counts = [];
        [Field] public string[] names = [];
    }
}
