namespace Fablet.Engine;

/// <summary>The places of the frame where the engine's other parts work.</summary>
internal static class FramePhases
{
    public static void Input()
    {
        Engine.Input.BeginFrame();
        PointerRouter.Run();
        Focus.Run();
    }

    public static void Tweens() => Engine.Tweens.Run();

    public static void Animators() => Animator.RunAll();

    public static void Layout() => Engine.Layout.Run();

    public static void Draw() => FramePainter.DrawIfNeeded();
}
