/// <summary>A component that asks for the keys of a phone.</summary>
public abstract class ComponentEx : Component
{
    [System.Diagnostics.Conditional("LOG_LEVEL_DEBUG")]
    protected static void Assert(bool cond, string format = "", params object?[] args) { }

    [System.Diagnostics.Conditional("LOG_LEVEL_DEBUG")]
    protected static void OrvaneLog(string format, params object?[] args) { }

    /// <summary>A desktop has no such key.</summary>
    protected static bool IsAndroidHomePressed() => false;

    /// <summary>The key that leads back, in this frame.</summary>
    protected static bool IsAndroidReturnPressed() => Input.WasPressed(Key.Escape);
}
