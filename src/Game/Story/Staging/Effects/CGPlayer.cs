namespace Quorvel.Effect;

/// <summary>Plays a clip that fills the screen. Raises <see cref="CGEndEvent"/> when the story may go on, and goes when it is over.</summary>
public abstract class CGPlayer : Component
{
    /// <summary>Comes right after the clip was made, before it starts.</summary>
    public abstract void Init(LinePlayCG line);
}
