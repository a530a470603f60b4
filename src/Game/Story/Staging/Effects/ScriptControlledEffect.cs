/// <summary>An effect that has a way out of its own: instead of being destroyed, it is told to go.</summary>
public class ScriptControlledEffect : Component
{
    public virtual void PreDisable() { }
}
