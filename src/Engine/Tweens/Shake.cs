/*
 * Swings a position in straight lines between random offsets about a home place. Play takes over
 * what others moved, draws new offsets on the first call and when the part falls back, as in a new
 * loop, then shows home plus offset. Stop puts it back home.
 */
using System.Numerics;

namespace Fablet.Engine;

internal sealed class Shake(Func<Vector3> get, Action<Vector3> set, float strength, int jolts, float randomness, bool snapping, bool fadeOut)
{
    /// <summary>
    /// The first and last stay zero, so a shake starts and ends at home.
    /// </summary>
    private readonly Vector2[] offsets = new Vector2[jolts + 1];
    private Vector3 home, shown;
    private float lastPart = float.MaxValue;

    public void Play(float part)
    {
        FollowOthers();
        if (part < lastPart)
            ThrowDice();
        // Set after FollowOthers, which takes every axis as home while this is still MaxValue.
        lastPart = part;

        var at = part * jolts;
        // With 10 jolts, part 0.25 gives 2.5: halfway from offset 2 to 3.
        var step = Math.Min((int)at, jolts - 1);
        var offset = part >= 1 ? Vector2.Zero : Vector2.Lerp(offsets[step], offsets[step + 1], at - step);
        if (snapping)
            offset = new Vector2(MathF.Round(offset.X), MathF.Round(offset.Y));
        Show(home + new Vector3(offset, 0));
    }

    public void Stop()
    {
        // Before any Play, home is still zero, not the real place.
        if (lastPart == float.MaxValue)
            return;
        FollowOthers();
        Show(home);
    }

    private void Show(Vector3 position)
    {
        set(position);
        shown = position;
    }

    // What is not as shown last was set by somebody else: it is the new place to shake about. Whoever moves only one axis leaves the others alone.
    private void FollowOthers()
    {
        var now = get();
        for (var axis = 0; axis < 3; axis++)
            if (lastPart == float.MaxValue || MathF.Abs(now[axis] - shown[axis]) > 1e-3f)
                home[axis] = now[axis];
    }

    private void ThrowDice()
    {
        var angle = Random.Shared.NextSingle() * 360;
        for (var i = 1; i < jolts; i++)
        {
            var force = fadeOut ? strength * (1 - i / (float)jolts) : strength;
            offsets[i] = force * new Vector2(MathF.Cos(angle * MathF.PI / 180), MathF.Sin(angle * MathF.PI / 180));
            // About opposite to the last jolt, give or take the randomness.
            angle += 180 + (Random.Shared.NextSingle() * 2 - 1) * randomness;
        }
    }
}
