/*
 * Checks the timing of single tweens and sequences: order of callbacks, loops, killing, destroyed
 * targets, faults, time scale and easing curves. Step raises the frame number and then moves the
 * host on by 0.1 s; callbacks made by Note write that number and a name into the transcript.
 * AssertTranscript compares the whole list, so a missing, additional or early callback fails the
 * test. MoveX changes the field x, and Noted makes a tween that only takes time and reports its
 * end.
 */
using Fablet.Engine;

namespace Fablet.EngineTests.Tweens;

/// <summary>Frames of 0.1 s. The transcript notes each callback with the frame that it came in.</summary>
public sealed class TweenTests : IDisposable
{
    private readonly HeadlessHost host = new();
    private readonly List<string> transcript = [];
    private float x;
    private int frame;

    public void Dispose() => host.Dispose();

    [Fact]
    public void AValueStartsWhereItIsWhenItFirstRunsAndEndsExactly()
    {
        // The value 100 is gone before the delay ends, so the start is 0.6. After four frames 0.2
        // s of 0.3 s have run: 0.6 - 0.3 * 2 / 3 = 0.4. The fifth frame must land on 0.3 exactly.
        var tween = MoveX(0.3f, 0.3f).Ease(Ease.Linear).Delay(0.2f);
        x = 100;
        Step();
        x = 0.6f;
        Step(3);
        Assert.Equal(0.4f, x, 3);
        Assert.True(tween.IsActive);
        Step();
        Assert.Equal(0.3f, x);
        Assert.False(tween.IsActive);
    }

    [Fact]
    public void CallbacksComeInTheOrderOfTheirTimesAndNeverInTheFrameThatMadeTheTween()
    {
        // The inner sequence starts at 0.3 s, behind "first" and the interval, so its move ends in
        // frame 4. "inserted" at 0.15 s falls into frame 2 and comes before "first", which ends at
        // 0.2 s.
        var inner = new Sequence().Append(Noted("inner move", 0.1f)).AppendCallback(Note("inner call")).OnComplete(Note("inner"));
        new Sequence()
            .Append(Noted("first", 0.2f))
            .Join(Noted("beside", 0.1f))
            .AppendCallback(Note("call"))
            .AppendInterval(0.1f)
            .Append(new Sequence().OnComplete(Note("empty")))
            .Append(inner)
            .Insert(0.15f, Noted("inserted", 0))
            .OnComplete(Note("whole"))
            .OnKill(Note("killed"));
        new Sequence().OnComplete(Note("only empty"));
        GoOn(Note("made in a callback"));

        Step(7);

        AssertTranscript("""
            1 beside
            1 only empty
            1 outer callback
            2 inserted
            2 first
            2 call
            2 made in a callback
            3 empty
            4 inner move
            4 inner call
            4 inner
            4 whole
            4 killed
            """);

        // The outer callback runs in frame 1 and makes an empty sequence there. Although that has
        // no length, it may complete only in frame 2.
        void GoOn(Action next) => Engine.Tweens.Call(0, () =>
        {
            Note("outer callback")();
            new Sequence().OnComplete(next);
        });
    }

    [Fact]
    public void ALongFrameKeepsTheOrder()
    {
        // One frame now covers 0.8 s, the whole sequence. The nested callbacks at 0.1 and 0.3 s
        // must still be woven between the outer ones at 0.2 and 0.4 s.
        Time.Scale = 8;
        new Sequence()
            .Append(new Sequence().AppendInterval(0.1f).AppendCallback(Note("a")).AppendInterval(0.2f).AppendCallback(Note("c")))
            .InsertCallback(0.2f, Note("b"))
            .InsertCallback(0.4f, Note("d"));
        Step();
        AssertTranscript("""
            1 a
            1 b
            1 c
            1 d
            """);
    }

    [Fact]
    public void LoopsPlayEveryPassFromTheSameStart()
    {
        // A pass takes two frames and starts at the 0.5 that x has when it first runs. After five
        // frames the third pass is half done: 0.5 + 0.5 / 2 = 0.75. The text is built inside the
        // callback, so it shows x at that moment.
        var sequence = new Sequence().Append(MoveX(1, 0.2f).Ease(Ease.Linear)).AppendCallback(() => Note($"x {x}")()).Loop().OnKill(Note("killed"));
        x = 0.5f;
        Step(5);
        Assert.Equal(0.75f, x, 3);
        Step();
        sequence.Kill();
        // A second kill does nothing, so "killed" stands in the transcript once.
        sequence.Kill();
        Step(3);
        // Nested, an endless loop plays once: what follows must come. So does one without length.
        new Sequence().Append(new Sequence().AppendInterval(0.1f).Loop()).OnComplete(Note("nested"));
        new Sequence().AppendCallback(Note("no length")).Loop();
        Step(2);
        AssertTranscript("""
            2 x 1
            4 x 1
            6 x 1
            6 killed
            10 nested
            10 no length
            """);
    }

    [Fact]
    public void KillingCompletesOnlyWhenAskedAndWorksFromInside()
    {
        // A plain kill reports the kill but not the completion, even before the first frame.
        Noted("dropped", 1).OnKill(Note("kill of dropped")).Kill();
        var asked = new Sequence().Append(MoveX(7, 1)).AppendCallback(Note("call")).OnComplete(Note("asked")).OnKill(Note("kill of asked"));
        // Completing runs everything at once, without a frame: x reaches 7, and the callbacks come
        // in their usual order with the kill last.
        asked.Kill(complete: true);
        Assert.Equal(7, x);

        Sequence? whole = null;
        // OnComplete adds to the callback that Noted has set, so "part" is written before the
        // kill. The rest of the sequence is then dropped, though its next callback was due at the
        // same time.
        whole = new Sequence()
            .Append(Noted("part", 0.1f).OnComplete(() => whole!.Kill()))
            .AppendCallback(Note("never"))
            .OnComplete(Note("never"))
            .OnKill(Note("kill of whole"));
        Step(3);
        AssertTranscript("""
            0 kill of dropped
            0 call
            0 asked
            0 kill of asked
            1 part
            1 kill of whole
            """);
    }

    [Fact]
    public void ADestroyedTargetOrOwnerEndsItsTweensInSilenceAndTheOthersGoOn()
    {
        var target = new SceneObject("target");
        var owner = new SceneObject("owner");
        // When a target or owner is destroyed, not even OnKill runs, unlike after a call to Kill.
        Noted("of target", 0.2f).For(target).OnKill(Note("never"));
        new Sequence().Append(Noted("of owner", 0.2f)).OwnedBy(owner).OnComplete(Note("never")).OnKill(Note("never"));
        // The sequence has no target of its own. It loses its part but keeps the time of it, so
        // the callback still comes at 0.2 s.
        new Sequence().Append(Noted("in sequence", 0.2f).For(target)).AppendCallback(Note("goes on"));
        Step();
        target.Destroy();
        owner.Destroy();
        Step(3);
        AssertTranscript("2 goes on");
    }

    [Fact]
    public void ATargetsTweensCanBeKilledAndAFaultStopsNobody()
    {
        var target = new SceneObject("target");
        new Sequence().Append(Noted("killed", 0.2f).For(target)).AppendCallback(Note("goes on"));
        // The setter throws whenever a value is written, yet the tween must reach its end and
        // leave the others running.
        Tween.Float(() => 0, _ => throw new InvalidOperationException(), 1, 0.2f).OnComplete(Note("faulty, but it ends"));
        Noted("after a fault", 0.1f).OnStart(() => throw new InvalidOperationException());
        Step();
        Assert.Equal(1, Engine.Tweens.KillTarget(target));
        Step(2);
        AssertTranscript("""
            1 after a fault
            2 goes on
            2 faulty, but it ends
            """);
    }

    [Fact]
    public void TheTimeScaleCountsUnlessItIsIgnored()
    {
        // Each frame counts 0.2 s of game time, so 0.4 s take two frames, or four when the scale
        // is ignored. The paused tween gains nothing until Play, and then needs one frame for its
        // 0.2 s.
        Time.Scale = 2;
        Noted("game time", 0.4f);
        Noted("real time", 0.4f).IgnoreTimeScale();
        var held = Noted("held", 0.2f);
        held.Pause();
        Step(4);
        held.Play();
        Step();
        AssertTranscript("""
            2 game time
            4 real time
            5 held
            """);
    }

    [Fact]
    public void ASequenceCanBeBentAsAWhole()
    {
        // After 0.2 of the time the curve stands at 0.5, and the sequence plays its inside as if
        // half were over.
        new Sequence().Append(MoveX(1, 1).Ease(Ease.Linear)).Ease(new Curve((0, 0), (0.2f, 0.5f), (1, 1)));
        Step(2);
        Assert.Equal(0.5f, x, 3);
        Step(8);
        Assert.Equal(1, x);
    }

    [Fact]
    public void EverythingBetweenZeroAndOneIsReachedByEveryEase()
    {
        // Hold is left out because it stays at 0 until the end and then jumps, which the check for
        // small steps would refuse.
        foreach (var ease in Enum.GetValues<Ease>().Except([Ease.Hold]))
        {
            var curve = Curve.Of(ease);
            Assert.Equal((0f, 1f), (curve.Evaluate(0), curve.Evaluate(1)));
            // No jumps: neither at the ends nor where two formulas meet.
            for (var part = 0f; part < 1; part += 0.001f)
                Assert.InRange(MathF.Abs(curve.Evaluate(part + 0.001f) - curve.Evaluate(part)), 0, 0.02f);
        }
    }

    /// <summary>
    /// A curve is the name of an ease or a list of keys, each with time and value and optionally a
    /// third number. OutQuad at 0.5 gives 1 - 0.5 * 0.5 = 0.75. Behind the last key its value
    /// holds, so time 9 gives 3.
    /// </summary>
    [Theory]
    [InlineData("OutQuad", 0.5f, 0.75f)]
    [InlineData("Hold", 0.99f, 0)]
    [InlineData("0,0 1,1", 0.5f, 0.5f)]
    [InlineData("0,0,1 2,2,1", 0.5f, 0.5f)]
    [InlineData("0,1 0.5,3", 9, 3)]
    public void CurvesAreReadFromText(string text, float time, float value) =>
        Assert.Equal(value, Curve.Parse(text).Evaluate(time), 4);

    [Theory]
    [InlineData("0,0 1")]
    [InlineData("1,0 0,1")] // backwards
    [InlineData("3")]
    [InlineData("")]
    public void WhatIsNoCurveIsRefused(string text) => Assert.False(Curve.TryParse(text, out _));

    private Tween MoveX(float to, float seconds) => Tween.Float(() => x, value => x = value, to, seconds);

    private Tween Noted(string name, float seconds) => Tween.Float(() => 0, _ => { }, 1, seconds).OnComplete(Note(name));

    /// <summary>
    /// The frame number is read when the action runs, not when it is made.
    /// </summary>
    private Action Note(string text) => () => transcript.Add($"{frame} {text}");

    private void Step(int frames = 1)
    {
        for (var i = 0; i < frames; i++)
        {
            // The number is raised first, so callbacks of the first frame note 1, and 0 marks what
            // ran before any frame.
            frame++;
            host.Step(0.1f);
        }
    }

    /// <summary>
    /// The expected text has the line ends of the source file, which are made equal to the "\n"
    /// used for joining.
    /// </summary>
    private void AssertTranscript(string expected) => Assert.Equal(expected.ReplaceLineEndings("\n"), string.Join('\n', transcript));
}
