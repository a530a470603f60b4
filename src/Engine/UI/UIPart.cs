namespace Fablet.Engine;

/// <summary>Base of all that works on a rectangle of the interface: its object always has one.</summary>
public abstract class UIPart : Component
{
    public UIRect Box => Object.Box;

    /// <summary>The nearest canvas at or above this object; null outside of any.</summary>
    public Canvas? Canvas => Object.GetInParents<Canvas>();

    /// <summary>Pushes what holds for the object and all below it. Answers the number of pushes, or <see cref="Hidden"/>.</summary>
    internal virtual int Enter(Painter painter) => 0;

    /// <summary>Nothing that this pushes now lets what lies behind the object shine through.</summary>
    internal virtual bool LeavesWhole => true;

    /// <summary>Draws the object itself, in its own space: the pivot is the origin.</summary>
    internal virtual void Paint(Painter painter) { }

    /// <summary>Whether the pointer reaches this object and all below it at a point of the object's space.</summary>
    internal virtual bool LetsPointerIn(System.Numerics.Vector2 local) => true;

    /// <summary>Whether the pointer stops here, unless something below this object has stopped it.</summary>
    internal virtual bool StopsPointerAt(System.Numerics.Vector2 local) => false;

    /// <summary>Answer of <see cref="Enter"/>: nothing of the object shows.</summary>
    internal const int Hidden = -1;
}
