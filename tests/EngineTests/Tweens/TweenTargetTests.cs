/*
 * Checks tweens that act on scene objects: following a path, shaking, moving single axes and
 * playing a TweenAnimation by its id. Each test starts a tween on an object, moves the headless
 * host on by frames, and compares where the object stands. The host is created before the item and
 * disposed after each test.
 */
using System.Numerics;
using Fablet.Engine;

namespace Fablet.EngineTests.Tweens;

public sealed class TweenTargetTests : IDisposable
{
    private readonly HeadlessHost host = new();
    private readonly SceneObject item = new("item");

    public void Dispose() => host.Dispose();

    [Fact]
    public void APathIsFollowedAtEvenSpeedThroughItsPoints()
    {
        item.Follow([new Vector3(1, 0, 0), new Vector3(10, 0, 0), new Vector3(10, 9, 0)], 1).Ease(Ease.Linear);
        var steps = new List<float>();
        var nearestToCorner = float.MaxValue;
        for (var i = 0; i < 100; i++)
        {
            var before = item.Position;
            host.Step(0.01f);
            steps.Add(Vector3.Distance(before, item.Position));
            // The corner must be passed within 0.2, so the path may not cut it short.
            nearestToCorner = Math.Min(nearestToCorner, Vector3.Distance(item.Position, new Vector3(10, 0, 0)));
        }
        Assert.Equal(new Vector3(10, 9, 0), item.Position);
        Assert.InRange(nearestToCorner, 0, 0.2f);
        // No step may be more than a quarter longer than the average, also near the corner and on
        // the short first leg.
        Assert.InRange(steps.Max() / steps.Average(), 1, 1.25f);
    }

    [Fact]
    public void AShakeEndsWhereTheObjectBelongs()
    {
        item.LocalPosition = new Vector3(1, 2, 3);
        var shake = item.ShakePosition(1, strength: 1).Loop();
        var farthest = 0f;
        for (var i = 0; i < 90; i++)
        {
            host.Step();
            farthest = Math.Max(farthest, Vector3.Distance(item.LocalPosition, new Vector3(1, 2, 3)));
        }
        Assert.InRange(farthest, 0.3f, 1);

        // The camera is set somewhere else while the scene still shakes.
        item.LocalPosition = new Vector3(5, 5, 5);
        host.Run(0.3f);
        shake.Kill();
        Assert.Equal(new Vector3(5, 5, 5), item.LocalPosition);
    }

    [Fact]
    public void AxesMoveApartFromEachOther()
    {
        var rect = item.Box;
        item.MoveLocalXTo(300, 0.1f);
        rect.AnchorYTo(200, 0.2f);
        host.Run(0.3f);
        Assert.Equal(new Vector2(300, 200), rect.AnchoredPosition);
        // Nothing is left to kill, because both moves have ended.
        Assert.Equal(0, Engine.Tweens.KillTarget(item));
    }

    [Fact]
    public void ATemplatesTweenIsPlayedByItsId()
    {
        var template = SceneObject.NewTemplate("view");
        var original = template.Add<TweenAnimation>();
        // The private settings are filled by field name. The straight curve makes the middle of
        // the 0.2 s exactly 15, halfway from 10 to 20.
        foreach (var (field, value) in new Dictionary<string, object> { ["id"] = "In", ["from"] = 10f, ["to"] = 20f, ["duration"] = 0.2f, ["ease"] = new Curve((0, 0), (1, 1)) })
            FieldPlan.Of(typeof(TweenAnimation)).Find(field)!.Set(original, value);

        var copy = template.Instantiate().Get<TweenAnimation>()!;
        var completed = 0;
        copy.Completed.AddListener(() => completed++);
        // No tween has this id, so the object must stay where it is.
        copy.Restart("Out");
        Assert.Equal(0, copy.Object.LocalPosition.X);
        copy.Restart("In");
        host.Step(0.1f);
        Assert.Equal(15, copy.Object.LocalPosition.X, 3);
        // A restart jumps back to 10 at once, without waiting for a frame. The run that it breaks
        // off does not count as completed.
        copy.Restart("In");
        Assert.Equal(10, copy.Object.LocalPosition.X);
        host.Run(0.3f);
        Assert.Equal((20, 1), (copy.Object.LocalPosition.X, completed));
    }
}
