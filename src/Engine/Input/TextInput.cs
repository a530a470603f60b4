namespace Fablet.Engine;

/// <summary>Whether a text field wants typed text, and where its caret stands, so that the system can place its composition window.</summary>
public static class TextInput
{
    public static bool IsActive { get; private set; }

    /// <summary>Screen pixels, origin bottom left.</summary>
    public static Rect Caret { get; private set; }

    /// <summary>Called when a field gets the focus and whenever its caret moves.</summary>
    public static void Start(Rect caret)
    {
        IsActive = true;
        Caret = caret;
    }

    public static void Stop() => IsActive = false;
}
