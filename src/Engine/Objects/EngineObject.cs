namespace Fablet.Engine;

/// <summary>Base of scene objects, components and loaded assets: everything that can be destroyed while others still refer to it.</summary>
public abstract class EngineObject
{
    public virtual string Name { get; set; } = "";

    /// <summary>Set by the call that destroys; the object's own methods still work until the end of the frame.</summary>
    internal bool IsDestroyed { get; set; }

    public override string ToString() => $"{GetType().Name} \"{Name}\"";
}

public static class Liveness
{
    /// <summary>False for null and for destroyed: the one test everywhere, since <c>?.</c> and <c>is null</c> see only the reference.</summary>
    public static bool Alive([System.Diagnostics.CodeAnalysis.NotNullWhen(true)] this EngineObject? target) =>
        target is { IsDestroyed: false };
}
