using System.Numerics;

namespace Fablet.Engine;

/// <summary>The states that an <see cref="Animator"/> can play, and when it changes between them by itself. Shared by all that use it.</summary>
public sealed class AnimationClips : EngineObject
{
    public List<AnimationLayer> Layers { get; } = [];

    /// <summary>In the order of the file.</summary>
    public IEnumerable<string> Triggers => Layers
        .SelectMany(static layer => layer.Transitions)
        .SelectMany(static transition => transition.Conditions)
        .Where(static condition => condition.Kind == ConditionKind.Trigger)
        .Select(static condition => condition.Parameter)
        .Distinct();

    /// <summary>The first one of that name; null when there is none.</summary>
    public AnimationClip? Find(string name)
    {
        foreach (var layer in Layers)
            if (layer.Find(name) is { } clip)
                return clip;
        return null;
    }
}

/// <summary>Layers play side by side; the later one wins where both change the same thing.</summary>
public sealed class AnimationLayer
{
    public List<AnimationClip> Clips { get; } = [];

    public List<AnimationTransition> Transitions { get; } = [];

    /// <summary>Plays whenever the object becomes active.</summary>
    public AnimationClip? Default { get; internal set; }

    public AnimationClip? Find(string name)
    {
        foreach (var clip in Clips)
            if (clip.Name == name)
                return clip;
        return null;
    }
}

/// <summary>One state: what it doesn't move stands where it would without the animator.</summary>
public sealed class AnimationClip
{
    public required string Name { get; init; }

    /// <summary>Seconds.</summary>
    public float Duration { get; internal set; }

    public bool IsLooping { get; init; }

    /// <summary>The state that follows at the end; null: it holds its last picture.</summary>
    public string? Next { get; init; }

    public List<AnimationTrack> Tracks { get; } = [];

    /// <summary>By time.</summary>
    public List<AnimationEvent> Events { get; } = [];
}

public sealed class AnimationTrack
{
    /// <summary>Name or path of an object below the animator's; empty: that object itself.</summary>
    public string Target { get; init; } = "";

    public AnimatedKind Kind { get; init; }

    /// <summary>Class and name of the component's field; empty for all other kinds.</summary>
    public string Field { get; init; } = "";

    /// <summary>By time; at least one.</summary>
    public List<AnimationKey> Keys { get; } = [];

    /// <summary>When the way to the first key begins, from what shows as the state does; null: the first key holds from the beginning.</summary>
    public (float Time, Curve Curve)? Lead { get; internal set; }

    /// <param name="present">What the <see cref="Lead"/> begins with; null: there is none.</param>
    internal AnimatedValue At(double time, AnimatedValue? present)
    {
        var next = 0;
        while (next < Keys.Count && Keys[next].Time <= time)
            next++;
        if (next == 0)
            return present is { } before && Lead is { } lead ? Between(before, Keys[0], lead.Time, lead.Curve, time) : Keys[0].Value;
        var from = Keys[next - 1];
        if (next == Keys.Count)
            return from.Value;
        return Between(from.Value, Keys[next], from.Time, from.Curve, time);
    }

    private AnimatedValue Between(AnimatedValue from, AnimationKey to, float start, Curve curve, double time)
    {
        var part = Math.Max(0, (float)((time - start) / (to.Time - start)));
        return AnimatedValue.Mix(from, to.Value, curve.Evaluate(part * curve.Length), Kind);
    }
}

/// <param name="Curve">The way from here to the next key.</param>
public readonly record struct AnimationKey(float Time, AnimatedValue Value, Curve Curve);

public readonly record struct AnimationEvent(float Time, MethodCall Call);

/// <param name="From">Null: from any state, as soon as a parameter changes.</param>
public sealed record AnimationTransition(string? From, string To, float FadeSeconds, IReadOnlyList<AnimationCondition> Conditions);

public enum ConditionKind
{
    Trigger,
    Equal,
    NotEqual,
    Less,
    Greater,
}

/// <summary>Flags count as 0 and 1.</summary>
public readonly record struct AnimationCondition(string Parameter, ConditionKind Kind, int Value)
{
    internal bool Holds(int value) => Kind switch
    {
        ConditionKind.Equal => value == Value,
        ConditionKind.NotEqual => value != Value,
        ConditionKind.Less => value < Value,
        ConditionKind.Greater => value > Value,
        _ => false,
    };
}

/// <summary>Numbers from the first on, as many as the property has; or a sprite.</summary>
public readonly record struct AnimatedValue(Vector4 Numbers, Sprite? Sprite = null)
{
    internal static AnimatedValue Mix(AnimatedValue from, AnimatedValue to, float part, AnimatedKind kind) =>
        part == 1 ? to
        : kind is AnimatedKind.Active or AnimatedKind.Sprite ? from
        : new AnimatedValue(Vector4.Lerp(from.Numbers, to.Numbers, part));
}
