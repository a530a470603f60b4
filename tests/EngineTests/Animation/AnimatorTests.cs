using System.Numerics;
using Fablet.Engine;

namespace Fablet.EngineTests.Animation;

/// <summary>Frames of 0.1 s. The transcript notes what the view was told, with the frame.</summary>
public sealed class AnimatorTests : IDisposable
{
    private const string Popup = """
        <clips>
          <state name="in" duration="0.3" next="idle">
            <track target="Panel" property="alpha" from="0" to="1" ease="Linear"/>
            <track target="Panel" property="shiftY" from="-30" to="0" ease="Linear"/>
            <event t="0.1" call="Tell('half, or less', 2)"/>
            <event t="0.3" call="PostShow"/>
          </state>
          <state name="idle"/>
          <state name="big"><track target="Panel" property="scale" from="2" to="2"/></state>
          <state name="blink" loop="true" duration="0.2"><event t="0.2" call="Tell(blink, 0)"/></state>
          <state name="out" duration="0.2"><track target="Panel" property="alpha" from="1" to="0" ease="Linear"/></state>
          <transition from="idle" to="big" when="IsBig Step>2" fade="0.2"/>
          <transition from="big" to="idle" when="!IsBig"/>
          <transition to="blink" trigger="wink"/>
        </clips>
        """;

    private readonly HeadlessHost host = new();
    private readonly List<string> transcript = [];
    private readonly SceneObject root = new("view", null, active: false);
    private readonly SceneObject panel;
    private readonly Animator animator;
    private int frame;

    public AnimatorTests()
    {
        panel = new SceneObject("Panel", root);
        panel.Box.AnchoredPosition = new Vector2(0, 100);
        root.Add<View>().Transcript = text => transcript.Add($"{frame} {text}");
        animator = root.Add<Animator>();
    }

    public void Dispose() => host.Dispose();

    [Fact]
    public void TheDefaultStateStartsWithTheObjectAndTellsTheView()
    {
        animator.Clips = AnimationParser.Parse(Popup, "Popup");
        animator.Play("big");
        root.SetActive(true);
        Assert.Equal((0, 70), (panel.Get<CanvasGroup>()!.Alpha, panel.LocalPosition.Y));
        Step();
        // The panel grows while it still comes in.
        panel.Box.AnchoredPosition += new Vector2(0, 400);
        Step(2);
        Assert.Equal((1, 500), (panel.Get<CanvasGroup>()!.Alpha, panel.LocalPosition.Y));
        Assert.Equal("idle", animator.CurrentState);

        animator.Play("out");
        Step(3);
        AssertTranscript("""
            1 half, or less 2
            3 PostShow
            5 PostClose
            """);
        Assert.False(root.Alive());
    }

    [Theory]
    [InlineData(null, "1 PostShow, 2 PostClose")]
    [InlineData("<clips/>", "1 PostShow, 2 PostClose")]
    [InlineData("<clips><state name='out'/></clips>", "1 PostShow, 2 PostClose")]
    [InlineData("<clips><state name='in' loop='true' duration='0.1'/><state name='out' loop='true' duration='0.2'/></clips>", "1 PostShow, 3 PostClose")]
    // Covered by another view before it was quite there, it still has to become usable.
    [InlineData("<clips><state name='in' duration='9'/><state name='pause'/></clips>", "2 PostShow, 3 PostClose", "pause")]
    public void AViewIsNeverLeftWaiting(string? xml, string expected, string? before = null)
    {
        animator.Clips = xml is null ? null : AnimationParser.Parse(xml, "test");
        root.SetActive(true);
        Step();
        if (before is not null)
        {
            animator.Play(before);
            Step();
        }
        animator.Play("out");
        Step(4);
        Assert.Equal(expected, string.Join(", ", transcript));
    }

    [Fact]
    public void AViewThatGoesOutUnseenStillGoes()
    {
        var page = new SceneObject("page");
        root.SetParent(page);
        animator.Clips = AnimationParser.Parse(Popup, "Popup");
        root.SetActive(true);
        Step(3);
        animator.Play("out");
        page.SetActive(false);
        Step();
        Assert.Equal("4 PostClose", transcript[^1]);
    }

    [Fact]
    public void WhatOnlyHasAnEndBeginsWithWhatShows()
    {
        animator.Clips = AnimationParser.Parse("""
            <clips>
              <state name="away" duration="0.4"><track target="Panel" property="alpha" to="0" ease="Linear"/></state>
              <state name="there" duration="0.4"><track target="Panel" property="alpha" to="1" ease="Linear"/></state>
              <transition from="away" to="there" when="IsIn"/>
            </clips>
            """, "test");
        root.SetActive(true);
        // Nobody sees how what is away at first has gone.
        Assert.Equal(0, Alpha());
        animator.Play("there");
        Step(2);
        Assert.Equal(0.5f, Alpha(), 0.001f);
        animator.Play("away");
        Assert.Equal(0.5f, Alpha(), 0.001f);
        Step(2);
        Assert.Equal(0.25f, Alpha(), 0.001f);
        Step(2);
        Assert.Equal(0, Alpha());
        animator.SetBool("IsIn", true);
        Step(3);
        Assert.Equal(0.5f, Alpha(), 0.001f);
        // Nor do they see how what was there comes, when the view is switched off and on.
        root.SetActive(false);
        root.SetActive(true);
        Step();
        Assert.Equal(1, Alpha());

        float Alpha() => panel.Get<CanvasGroup>()!.Alpha;
    }

    [Fact]
    public void ParametersLeadFromStateToState()
    {
        animator.Clips = AnimationParser.Parse(Popup, "Popup");
        root.SetActive(true);
        animator.SetBool("IsBig", true);
        animator.SetInt("Step", 3);
        Step(4);
        Assert.Equal("big", animator.CurrentState);
        Assert.InRange(panel.LocalScale.X, 1.4f, 1.6f);
        Step();
        Assert.Equal(2, panel.LocalScale.X);
        animator.SetBool("IsBig", false);
        Step();
        Assert.Equal(("idle", 1f), (animator.CurrentState, panel.LocalScale.X));

        Assert.Equal(["wink"], animator.Clips.Triggers);
        transcript.Clear();
        animator.SetTrigger("wink");
        Step(5);
        root.SetActive(false);
        Step(2);
        AssertTranscript("""
            9 blink 0
            11 blink 0
            """);
    }

    [Fact]
    public void AnOrderWhileTheObjectWakesComesFirst()
    {
        animator.Clips = AnimationParser.Parse(Popup, "Popup");
        root.Get<View>()!.FirstState = "idle";
        root.SetActive(true);
        Assert.Equal("idle", animator.CurrentState);
        animator.SetBool("IsBig", true);
        animator.CrossFade("big", 0.2f);
        Step();
        Assert.InRange(panel.LocalScale.X, 1.4f, 1.6f);
        animator.Clips = AnimationParser.Parse("<clips><state name='other' duration='2'/></clips>", "other");
        Assert.Equal(("other", 1f, 2f, 0f),
            (animator.CurrentState, panel.LocalScale.X, animator.GetClipLength("other"), animator.GetClipLength("big")));
    }

    [Fact]
    public void WhatTheGameSetsMeanwhileStays()
    {
        animator.Clips = AnimationParser.Parse(Popup, "Popup");
        root.SetActive(true);
        animator.Play("big");
        animator.SetBool("IsBig", true);
        Step();
        panel.LocalScale = new Vector2(3);
        animator.Play("idle");
        Assert.Equal(3, panel.LocalScale.X);
        animator.Play("big");
        animator.Play("idle");
        Assert.Equal(3, panel.LocalScale.X);
    }

    [Fact]
    public void FaultsOfAFileAreToldTogetherWithTheirLines()
    {
        var fault = Assert.Throws<FormatException>(() => AnimationParser.Parse("""
            <clips>
              <state name="in" duration="0.1" next="gone">
                <track property="colour" from="0" to="1"/>
                <track property="position" from="0" to="1 1"/>
                <event t="0.2" call="Post Show"/>
                <event t="0.2" call="PostShow"/>
              </state>
              <transition to="in"/>
            </clips>
            """, "Popup.xml"));
        Assert.Equal([2, 2, 3, 4, 5, 8], fault.Message.Split('\n').Select(line => int.Parse(line.Split(':')[1])).Order());
    }

    private void Step(int frames = 1)
    {
        for (var i = 0; i < frames; i++)
        {
            frame++;
            host.Step(0.1f);
        }
    }

    /// <summary>In their first picture: fires and lighthouses, and whatever a tween turns for ever.</summary>
    [Fact]
    public void AfterAMinuteWithoutInputEverythingRestsUntilTheNextOne()
    {
        root.SetActive(true);
        panel.Add<Image>();
        animator.Clips = AnimationParser.Parse("<clips><state name='sway' duration='4' loop='true'><track target='Panel' property='angle' ease='Linear'><key t='0' v='5'/><key t='4' v='25'/></track></state></clips>", "sway");
        var name = new SceneObject("name", root);
        name.Add<Image>();
        name.Box.AnchorXTo(40, 3).Ease(Ease.Linear).Loop();
        host.ShowFrames();
        host.Run(50);
        Assert.Equal(10, Moves());
        host.Run(10);
        Assert.Equal(0, Moves());
        Assert.Equal((5, 0), (panel.LocalAngle, name.Box.AnchoredPosition.X));
        Input.Add(new InputEvent(InputKind.PointerMove, new Vector2(5, 5)));
        Assert.Equal(10, Moves());

        int Moves()
        {
            var before = host.ShownFrames;
            Step(10);
            return host.ShownFrames - before;
        }
    }

    private void AssertTranscript(string expected) => Assert.Equal(expected.ReplaceLineEndings("\n"), string.Join('\n', transcript));

    private sealed class View : Component
    {
        public Action<string> Transcript = _ => { };
        public string? FirstState;

        protected override void OnEnable()
        {
            if (FirstState is not null)
                Get<Animator>()!.Play(FirstState);
        }

        private void PostShow() => Transcript("PostShow");

        private void Tell(string text, int number) => Transcript($"{text} {number}");

        private void PostClose()
        {
            Transcript("PostClose");
            Object.SetActive(false);
            Object.Destroy();
        }
    }
}
