/// <summary>A component that asks for the keys of a phone.</summary>
public abstract class ComponentEx : Component
{
    /// <summary>A desktop has no such key.</summary>
    protected static bool IsAndroidHomePressed() => false;

    /// <summary>The key that leads back, in this frame.</summary>
    protected static bool IsAndroidReturnPressed() => Input.WasPressed(Key.Escape);
}
