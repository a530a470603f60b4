using System.Numerics;
using Fablet.Engine;
using Quorvel;
using Quorvel.UI;

namespace Fablet.GameTests;

/// <summary>Popups of real templates, opened by code and closed by taps. The transcript holds what each view was told.</summary>
public sealed class WindowTests : IDisposable
{
    private const string Clips = """
        <clips>
          <state name="in" default="true" duration="0.2"/>
          <state name="out" duration="0.1"/>
        </clips>
        """;

    private static readonly List<string> Transcript = [];
    private readonly GameWorld world = new();
    private readonly Dictionary<string, EngineObject> assets = [];

    public WindowTests()
    {
        Transcript.Clear();
        ResourcesAsset.Source = (_, path) => assets.GetValueOrDefault(path);
        var canvas = new SceneObject("canvas");
        canvas.Add<Canvas>();
        var layer = new SceneObject("popups", canvas);
        layer.Box.Stretch();
        var manager = canvas.Add<WindowManager>();
        typeof(WindowManager).GetField("hightLayer", System.Reflection.BindingFlags.Instance | System.Reflection.BindingFlags.NonPublic)!
            .SetValue(manager, layer);
        assets["UI/Basic/PopWindow/Popup"] = Template(AnimationParser.Parse(Clips, "clips.xml"));
        assets["UI/Basic/PopWindow/Popup_Still"] = Template(null);
        assets["UI/Basic/PopWindow/Popup_Dimmed"] = Template(AnimationParser.Parse(Clips, "clips.xml"), isDimmed: true);
        assets["Settings/UIStyleSettings"] = new UIStyleSettings();
        world.Host.Step();
    }

    public void Dispose() => world.Dispose();

    [Fact]
    public void PopupsQueueStackPauseAndResume()
    {
        Open("A");
        Open("B");
        Open("C", overlap: true);
        world.Host.Run(0.7f);
        TapClose("C");
        world.Host.Run(0.7f);
        TapClose("A");
        world.Host.Run(0.7f);
        TapClose("B");
        world.Host.Run(0.7f);

        Assert.Equal("""
            A shows
            A pauses
            C shows
            A shown
            C shown
            A resumes
            C gone
            B shows
            A gone
            B shown
            B gone
            """, string.Join('\n', Transcript));
    }

    [Fact]
    public void AViewWithoutAnimationsOpensAndClosesAndLeavesNothing()
    {
        var before = Scenes.AllRoots().Sum(Count);
        for (var i = 0; i < 100; i++)
        {
            Open($"{i}", style: i % 2 == 0 ? "" : "Still").Close();
            world.Host.Run(0.2f);
        }
        world.Host.Run(0.2f);
        Assert.Equal(before, Scenes.AllRoots().Sum(Count));
        Assert.Equal(100, Transcript.Count(line => line.EndsWith("gone")));
        Assert.Empty(world.Faults);
    }

    [Fact]
    public void AViewClosedWhileItWaitsNeverShows()
    {
        Open("A");
        Open("B").Close();
        Open("C");
        Scenes.FindAll<Popup>().Single().Close();
        world.Host.Run(0.4f);

        Assert.DoesNotContain("B shows", Transcript);
        Assert.Contains("C shows", Transcript);
    }

    [Theory]
    [InlineData(true, 0.45f)]
    [InlineData(false, 0)]
    public void ASlidingViewArrivesAndLeavesAlsoWithoutItsTweens(bool slides, float seconds)
    {
        var template = SceneObject.NewTemplate("slide");
        var view = template.Add<Slide>();
        FieldPlan.Of(typeof(Slide)).Find("tweenNode")!.Set(view, template);
        foreach (var flag in new[] { "useDefaultEnterTween", "useDefaultCloseTween" })
            FieldPlan.Of(typeof(Slide)).Find(flag)!.Set(view, slides);
        assets["UI/Basic/PopWindow/Slide"] = template;
        view = WindowManager.Instance!.LoadPanel<Slide>("Slide")!;
        view.Open();
        world.Host.Run(seconds / 2);
        Assert.Equal(slides, view.Object.LocalPosition.X > 1);
        world.Host.Run(seconds);
        Assert.Equal(0, view.Object.LocalPosition.X);
        view.Close();
        world.Host.Run(0.3f);
        Assert.False(view.Alive());
    }

    [Fact]
    public void ASlidingViewTakesTapsAlsoWhenItWasCoveredOnItsWayIn()
    {
        var template = SceneObject.NewTemplate("slide");
        FieldPlan.Of(typeof(Slide)).Find("tweenNode")!.Set(template.Add<Slide>(), template);
        assets["UI/Basic/PopWindow/Slide"] = template;
        var view = WindowManager.Instance!.LoadPanel<Slide>("Slide")!;
        view.Open();
        world.Host.Run(0.1f);
        view.Pause();
        world.Host.Run(1);
        view.Resume();
        world.Host.Run(1);
        Assert.Null(view.Object.Find("TopMask"));
    }

    [Fact]
    public void ATemplatesOwnTweenTakesASlidingViewAway()
    {
        var template = SceneObject.NewTemplate("slide");
        var view = template.Add<Slide>();
        var leaf = new SceneObject("leaf", template).Add<TweenAnimation>();
        Set(leaf, "id", "Close");
        Set(leaf, "to", 50f);
        Set(view, "tweenNode", new SceneObject("page", template));
        Set(view, "useDefaultCloseTween", false);
        Set(view, "closeTweenAnimation", leaf);
        assets["UI/Basic/PopWindow/Slide"] = template;
        view = WindowManager.Instance!.LoadPanel<Slide>("Slide")!;
        view.Open();
        world.Host.Run(0.5f);
        view.Close();
        world.Host.Run(0.15f);
        Assert.InRange(view.Object.Find("leaf")!.LocalPosition.X, 1, 49);
        world.Host.Run(0.3f);
        Assert.False(view.Alive());

        static void Set(Component component, string field, object value) => FieldPlan.Of(component.GetType()).Find(field)!.Set(component, value);
    }

    [Fact]
    public void AMissingTemplateIsOneLogLine()
    {
        Assert.Null(WindowManager.Instance!.LoadPanel<Popup>("Nothing"));
        Assert.Contains("WindowManager LoadPanel is null, panelName is Nothing, path is UI/Basic/PopWindow/Nothing", world.Faults);
    }

    [Fact]
    public void RewardPopupsComeByWeightAndAFailedOneBlocksNothing()
    {
        var pops = UIPopCache.Instance;
        pops.AddPopsDict(PopViewType.CommonReward, () => WindowManager.Instance!.LoadPanel<Popup>("Nothing")?.Open());
        pops.AddPopsDict(PopViewType.RewardTip, () => Open("first", overlap: true));
        pops.AddPopsDict(PopViewType.RewardTip, () => Open("tip", overlap: true));
        pops.AddPopsDict(PopViewType.CommonReward, () => throw new InvalidOperationException("no reward"));
        pops.AddPopsDict(PopViewType.CommonReward, () => Open("reward", overlap: true));
        Assert.Equal(["first shows"], Transcript);
        pops.ClosePop();
        pops.ClosePop();
        Assert.Equal(["first shows", "reward shows", "tip shows"], Transcript.Where(line => line.EndsWith("shows")));

        // Another language tears all views down: their rewards hold nothing up.
        WindowManager.Instance!.DestroyAllWindow();
        pops.AddPopsDict(PopViewType.RewardTip, () => Open("next"));
        Assert.Equal("next shows", Transcript[^1]);
    }

    [Fact]
    public void OnlyAPopupThatHasArrivedClosesByATapBesideIt()
    {
        var popup = Open("A", style: "Dimmed");
        var beside = new Vector2(540, 40);
        world.Host.Tap(beside);
        world.Host.Run(0.7f);
        Assert.Equal(["A shows", "A shown"], Transcript);

        world.Host.Tap(beside);
        // While it leaves it takes all taps, and its buttons are dead.
        Assert.Same(popup.Object.Find("TopMask"), PointerRouter.HitTest(beside));
        TapClose("A");
        world.Host.Run(0.3f);
        Assert.Equal(["A shows", "A shown", "A gone"], Transcript);
        Assert.False(popup.Alive());
    }

    [Fact]
    public void AViewTornDownWithoutClosingLetsTheNextOneCome()
    {
        var torn = Open("A");
        torn.Object.Destroy();
        world.Host.Step();
        // Whoever wanted to open it may not know.
        torn.Open();
        Open("B");
        Assert.Equal(["A shows", "B shows"], Transcript);
    }

    private static Popup Open(string name, bool overlap = false, string style = "")
    {
        var popup = WindowManager.Instance!.LoadPanel<Popup>("Popup", style)!;
        popup.Object.Name = name;
        popup.Overlap = overlap;
        popup.Open();
        return popup;
    }

    private void TapClose(string name)
    {
        var button = Scenes.FindAll<Popup>().Single(popup => popup.Name == name).Object.Find("Close")!;
        world.Host.Tap(button.Box.ToScreen(Vector2.Zero));
    }

    private static SceneObject Template(AnimationClips? clips, bool isDimmed = false)
    {
        var template = SceneObject.NewTemplate("Popup");
        template.Add<Image>().Box.Size = new Vector2(800, 600);
        var close = new SceneObject("Close", template);
        close.Add<Image>();
        var popup = template.Add<Popup>();
        popup.CloseButton = close.Add<Button>();
        if (isDimmed)
            popup.CloseBeside(new SceneObject("Mask", template).Add<Image>());
        if (clips is not null)
            template.Add<Animator>().Clips = clips;
        return template;
    }

    private static int Count(SceneObject root) => 1 + root.Children.Sum(Count);

    private sealed class Slide : UITweenAnimationView
    {
        public Slide() => _popType = PopType.Common;
    }

    private sealed class Popup : UIOrvaneAnimView
    {
        public bool Overlap;

        public Popup() => _popType = PopType.Common;

        [Field] public Button? CloseButton
        {
            get => btnClose;
            set => btnClose = value;
        }

        public void CloseBeside(Image mask)
        {
            mask.Box.Size = new Vector2(1080, 1920);
            mask.Object.SetAsFirstSibling();
            mask.Object.Add<Button>();
            (displayMask, closeWhenClickBlankArea) = (mask, true);
        }

        public override void Open() => OpenWith(WindowManager.Instance, Overlap);

        public override void Show()
        {
            Transcript.Add($"{Name} shows");
            base.Show();
        }

        public override void PostShow()
        {
            Transcript.Add($"{Name} shown");
            base.PostShow();
        }

        public override void Pause()
        {
            Transcript.Add($"{Name} pauses");
            base.Pause();
        }

        public override void Resume()
        {
            Transcript.Add($"{Name} resumes");
            base.Resume();
        }

        public override void PostClose()
        {
            if (me.Alive())
                Transcript.Add($"{Name} gone");
            base.PostClose();
        }
    }
}
