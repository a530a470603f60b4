namespace Fablet.Engine;

/// <summary>The places of the frame where the engine's other parts work.</summary>
internal static class FramePhases
{
    public static void Input() => Engine.Input.BeginFrame();

    public static void Tweens() { }

    public static void Animators() { }

    public static void Layout() { }

    public static void Draw() { }
}
