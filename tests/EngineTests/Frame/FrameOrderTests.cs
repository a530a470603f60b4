/*
 * Pins down the order in which the engine runs component hooks, posted calls, routines and tweens,
 * and what copying, destroying and scene loading leave behind. Probe components, routines and
 * callbacks write lines into one shared transcript, and faults from the log are added through
 * NoteFaults. A test builds objects, moves the host on by steps and compares the lines or the
 * resulting objects. The transcript is static, so the constructor empties it before a test begins,
 * and some tests clear it again to drop the lines of their setup.
 */
using System.Collections;
using Fablet.Engine;

namespace Fablet.EngineTests.Frame;

/// <summary>Each test writes down what ran in which frame and compares the whole transcript.</summary>
public sealed class FrameOrderTests : IDisposable
{
    /// <summary>
    /// Static so that the nested components and static routines can write to it without a reference
    /// to the test. This relies on the tests of one class running one after another.
    /// </summary>
    private static readonly List<string> Transcript = [];
    private readonly HeadlessHost host = new();

    public FrameOrderTests()
    {
        Transcript.Clear();
        Log.Written += NoteFaults;
    }

    public void Dispose()
    {
        // The event is static and would keep calling this handler, and so mix lines into later
        // tests, if it stayed subscribed.
        Log.Written -= NoteFaults;
        host.Dispose();
    }

    [Fact]
    public void HooksRunInsideTheCallButStartWaitsForTheFrame()
    {
        var template = SceneObject.NewTemplate("view");
        // No hook runs on a template. The tag is a [Field], so the copy takes it over and its
        // lines carry the right name.
        template.Add<Probe>().Tag = "view";
        var part = new SceneObject("part", template);
        part.Add<Probe>().Tag = "part";
        new SceneObject("hidden", template, active: false).Add<Probe>().Tag = "hidden";

        // Create and enable run within this call, before "configure" is noted, with create for the
        // whole tree ahead of the first enable. The inactive "hidden" gets neither until it is
        // switched on.
        var copy = template.Instantiate();
        Note("configure");
        host.Step();
        copy.Find("hidden")!.SetActive(true);
        Note("activated");
        host.Step();
        copy.SetActive(false);
        // The object counts as gone at once, and the scene no longer finds it, but the destroy
        // hooks wait for the next step.
        copy.Destroy();
        Note($"destroyed: alive {copy.Alive()}, in scene {Scenes.FindRoot("view") is not null}");
        host.Step();

        AssertTranscript("""
            view create
            part create
            view enable
            part enable
            configure
            view start
            part start
            view update
            part update
            view late
            part late
            hidden create
            hidden enable
            activated
            hidden start
            view update
            part update
            hidden update
            view late
            part late
            hidden late
            view disable
            part disable
            hidden disable
            destroyed: alive False, in scene False
            view destroy
            part destroy
            hidden destroy
            """);
    }

    [Fact]
    public void PostsRoutinesAndEndOfFrameKeepTheirPlaces()
    {
        var probe = new SceneObject("probe").Add<Probe>();
        probe.Tag = "probe";
        host.Step();
        // Drops the create, enable and start lines, so that the transcript begins with the
        // routine.
        Transcript.Clear();

        // A routine runs up to its first wait within this call, and a nested one does too, hence
        // both "begins" lines stand before "called".
        probe.StartRoutine(Outer());
        MainThread.Post(() => Note("post 1"));
        // What is posted from within a post waits for the next frame, so that posts which keep
        // posting cannot hold up the current one.
        MainThread.Post(() => MainThread.Post(() => Note("post of a post")));
        Note("called");
        host.Step();
        Note("--");
        host.Step();

        AssertTranscript("""
            outer begins
            inner begins
            called
            post 1
            probe update
            inner ends
            outer goes on
            probe late
            after drawing
            --
            post of a post
            probe update
            probe late
            """);

        static IEnumerator Outer()
        {
            Note("outer begins");
            // When the inner routine ends, the outer one goes on in the same frame, after update
            // and before late update.
            yield return Inner();
            Note("outer goes on");
            yield return Wait.EndOfFrame;
            Note("after drawing");
        }

        static IEnumerator Inner()
        {
            Note("inner begins");
            yield return Wait.NextFrame;
            Note("inner ends");
        }
    }

    [Fact]
    public void StoppingCleansUpInsideOutAndARoutineMayStartItsSuccessor()
    {
        var probe = new SceneObject("probe").Add<Quiet>();
        var nested = probe.StartRoutine(Nest("outer", Nest("inner", null)));
        // Stopping disposes of the nested iterators from the inside out, which runs their finally
        // blocks in that order.
        probe.StopRoutine(nested);
        Note("--");

        var round = 0;
        probe.StartRoutine(Countdown());
        host.Step();
        host.Step();
        host.Step();
        // Switching the object off stops its routines: round 4 has begun inside round 3 and is
        // still at its first wait, so its clean-up is all it writes.
        probe.Object.SetActive(false);
        host.Step();

        AssertTranscript("""
            inner cleans up
            outer cleans up
            --
            round 1 goes on to its step's end
            round 1 cleans up
            round 2 goes on to its step's end
            round 2 cleans up
            round 3 goes on to its step's end
            round 3 cleans up
            round 4 cleans up
            """);

        static IEnumerator Nest(string name, IEnumerator? below)
        {
            try { yield return below; }
            finally { Note($"{name} cleans up"); }
        }

        IEnumerator Countdown()
        {
            // Kept per routine, because starting the successor raises the shared counter before
            // this round writes its lines.
            var mine = ++round;
            try
            {
                yield return Wait.NextFrame;
                // The routine stops itself while it is running. It is not cut off here but goes on
                // to its next yield, and then its finally block runs. The successor is started
                // after the stop and so survives it.
                probe.StopAllRoutines();
                probe.StartRoutine(Countdown());
                Note($"round {mine} goes on to its step's end");
                yield return Wait.NextFrame;
                Note("never");
            }
            finally { Note($"round {mine} cleans up"); }
        }
    }

    [Fact]
    public void ARoutineStoppedByItsOwnConditionLetsTheNextOneGoOnOnce()
    {
        var probe = new SceneObject("probe").Add<Quiet>();
        Routine? first = null;
        // The condition reads this variable, so it must not be asked before StartRoutine has
        // returned; it is first asked during a step.
        first = probe.StartRoutine(StopItself());
        probe.StartRoutine(Follow());
        host.Step();
        Note("--");
        host.Step();

        AssertTranscript("""
            follows
            --
            a frame later
            """);

        IEnumerator StopItself()
        {
            yield return Wait.Until(() =>
            {
                // The stop takes precedence over the true that follows, so "never" is not reached.
                // The waiting routine goes on in that same step, but only to its own next wait.
                first!.Stop();
                return true;
            });
            Note("never");
        }

        IEnumerator Follow()
        {
            yield return first;
            Note("follows");
            yield return Wait.NextFrame;
            Note("a frame later");
        }
    }

    [Fact]
    public void AFaultInOneCallbackCostsOnlyThatCallback()
    {
        var view = new SceneObject("view");
        // Switched off first, so that create and enable of both parts run together when the view
        // is switched on below.
        view.SetActive(false);
        var bad = new SceneObject("bad", view).Add<Probe>();
        (bad.Tag, bad.AlwaysThrows) = ("bad", true);
        new SceneObject("good", view).Add<Probe>().Tag = "good";
        var tapped = new UIEvent();
        tapped.AddListener(() => throw new InvalidOperationException("tap"));
        tapped.AddListener(() => Note("next listener"));

        view.SetActive(true);
        bad.StartRoutine(Failing());
        MainThread.Post(() => throw new InvalidOperationException("post"));
        // A delay of zero still waits for the tweens' turn in the step, which comes after the
        // routines and before late update.
        Engine.Tweens.Call(0, () => throw new InvalidOperationException("tween"));
        host.Step();
        tapped.Invoke();
        view.SetActive(false);
        view.Destroy();
        host.Step();

        AssertTranscript("""
            bad create
            fault: bad create
            good create
            bad enable
            fault: bad enable
            good enable
            fault: post
            bad start
            fault: bad start
            good start
            bad update
            fault: bad update
            good update
            cleans up
            fault: routine
            fault: tween
            bad late
            fault: bad late
            good late
            fault: tap
            next listener
            bad disable
            fault: bad disable
            good disable
            bad destroy
            fault: bad destroy
            good destroy
            """);

        static IEnumerator Failing()
        {
            // A fault in the nested routine ends this one as well: the inner finally block runs,
            // the fault is logged once, and "never" is not reached.
            yield return Fail();
            Note("never");
        }

        static IEnumerator Fail()
        {
            try
            {
                yield return null;
                throw new InvalidOperationException("routine");
            }
            finally { Note("cleans up"); }
        }
    }

    [Fact]
    public void ACopyKeepsItsInnerReferencesToItself()
    {
        var outside = new SceneObject("outside");
        var original = new SceneObject("original").Add<Linked>();
        original.Inside = [new SceneObject("child", original.Object)];
        original.Outside = outside;
        original.Record.Target = original;
        original.Seen.Add(original.Object);
        original.Scratch = "run-time state";

        // References into the copied tree, whether in a list, a set or a plain record object,
        // point into the copy. Those to objects outside are kept, and a member without [Field]
        // starts afresh.
        var copy = original.Instantiate();

        Assert.Same(copy.Object.Children[0], copy.Inside[0]);
        Assert.Same(outside, copy.Outside);
        Assert.Same(copy, copy.Record.Target);
        Assert.Equal([copy.Object], copy.Seen);
        Assert.Null(copy.Scratch);
    }

    [Fact]
    public void LoadingASceneLeavesOnlyPersistentObjects()
    {
        Scenes.Register("next", () => new SceneObject("new").Add<Probe>().Tag = "new");
        new SceneObject("kept").KeepAcrossScenes();
        new SceneObject("old").Add<Probe>().Tag = "old";
        host.Step();
        Transcript.Clear();

        Scenes.Load("next");
        host.Step();

        // The scene is built by the registered function during the step; the old root is destroyed
        // and the persistent one stays in front.
        Assert.Equal(["kept", "new"], Scenes.AllRoots().Select(root => root.Name));
        Assert.Contains("old destroy", Transcript);
    }

    [Fact]
    public void WhatIsDestroyedStaysGoneWithAllThatComesBelowItLater()
    {
        var view = new SceneObject("view");
        var other = new SceneObject("other");
        view.Destroy();
        var sameFrame = new SceneObject("same frame", view).Add<Probe>();
        sameFrame.Tag = "same frame";
        // Moving a destroyed object to a living parent does not rescue it: after the step the new
        // parent is empty.
        view.SetParent(other);
        host.Step();
        var tooLate = new SceneObject("too late", view).Add<Probe>();
        host.Step();

        Assert.Empty(other.Children);
        Assert.Equal((false, false), (sameFrame.Alive(), tooLate.Alive()));
        // The untagged probe was added after this line was written. As the line is still the last,
        // none of that probe's hooks has run.
        Assert.Equal("same frame destroy", Transcript[^1]);
    }

    [Fact]
    public void WhoeverHoldsADestroyedObjectHoldsNothingThatStoodInIt()
    {
        var view = new SceneObject("view");
        var part = new SceneObject("part", view);
        _ = new SceneObject("picture", part);
        view.Destroy();
        host.Step();

        // The references to view and part are still held here, but the tree below them has been
        // taken apart.
        Assert.Empty(view.Children.Concat(part.Children));
    }

    [Fact]
    public void AnObjectSwitchedOnAgainByItsOwnHookIsOnAsAWhole()
    {
        var view = new SceneObject("view").Add<Stubborn>().Object;
        new SceneObject("part", view).Add<Probe>().Tag = "part";
        host.Step();
        Transcript.Clear();

        view.SetActive(false);
        host.Step();

        // The parent's hook switches it on again before the change reaches the part, so the part
        // sees neither disable nor enable.
        AssertTranscript("""
            part update
            part late
            """);
    }

    [Fact]
    public void GameTimeScalesAndWaitsFollowTheirClock()
    {
        var probe = new SceneObject("probe").Add<Quiet>();
        Time.Scale = 0;
        probe.StartRoutine(Steps(Wait.Seconds(1), "game"));
        probe.StartRoutine(Steps(Wait.RealSeconds(1), "real"));
        // With the scale at 0 the game clock stands still and just the real second passes. Later
        // 0.2 s at scale 8 make 1.6 s of game time, enough for the other wait.
        host.Run(1.1f);
        Note("--");
        Time.Scale = 8;
        host.Run(0.2f);

        AssertTranscript("""
            real
            --
            game
            """);

        static IEnumerator Steps(Wait wait, string name)
        {
            yield return wait;
            Note(name);
        }
    }

    private static void Note(string line) => Transcript.Add(line);

    private static void NoteFaults(LogLine line)
    {
        // Keeps what follows the first ": ", so "SomeException: bad create" becomes "fault: bad
        // create". Lines of other levels are left out.
        if (line.Level == LogLevel.Exception)
            Note("fault: " + line.Text[(line.Text.IndexOf(": ", StringComparison.Ordinal) + 2)..]);
    }

    /// <summary>
    /// Lines are joined with a plain line feed, while a raw string takes its line ends from the
    /// source, so this source has to be saved with line feeds.
    /// </summary>
    private static void AssertTranscript(string expected) => Assert.Equal(expected, string.Join('\n', Transcript));

    private sealed class Probe : Component
    {
        [Field] public string Tag = "";
        /// <summary>
        /// Without [Field] a copy does not take it over, so it has to be set on the live component.
        /// </summary>
        public bool AlwaysThrows;

        protected override void OnCreate() => Run("create");
        protected override void OnEnable() => Run("enable");
        protected override void OnStart() => Run("start");
        protected override void OnUpdate() => Run("update");
        protected override void OnLateUpdate() => Run("late");
        protected override void OnDisable() => Run("disable");
        protected override void OnDestroy() => Run("destroy");

        private void Run(string hook)
        {
            // Noted before the throw, so the line of a hook stands ahead of its fault.
            Note($"{Tag} {hook}");
            if (AlwaysThrows)
                throw new InvalidOperationException($"{Tag} {hook}");
        }
    }

    private sealed class Quiet : Component;

    private sealed class Stubborn : Component
    {
        protected override void OnDisable()
        {
            // While the object is being destroyed it no longer counts as alive, and the hook then
            // leaves it off.
            if (this.Alive())
                Object.SetActive(true);
        }
    }

    private sealed class Linked : Component
    {
        [Field] public List<SceneObject> Inside = [];
        [Field] public HashSet<SceneObject> Seen = [];
        [Field] public SceneObject? Outside;
        [Field] public Part Record = new();
        public string? Scratch;
    }

    private sealed class Part
    {
        [Field] public Linked? Target;
    }
}
