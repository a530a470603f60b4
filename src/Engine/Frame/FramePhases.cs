namespace Fablet.Engine;

/// <summary>The places of the frame where the engine's other parts work.</summary>
internal static class FramePhases
{
    private static string lastFault = "";

    public static void Input() => Run(static () =>
    {
        Engine.Input.BeginFrame();
        PointerRouter.Run();
        Focus.Run();
    });

    public static void Tweens() => Run(Engine.Tweens.Run);

    public static void Animators() => Run(Animator.RunAll);

    public static void Layout() => Run(Engine.Layout.Run);

    public static void Draw() => Run(FramePainter.DrawIfNeeded);

    /// <summary>Each part guards what it calls; whatever still gets here costs this phase, not the program.</summary>
    private static void Run(Action phase)
    {
        try
        {
            phase();
        }
        catch (Exception exception)
        {
            // The same fault may well come again in each frame.
            if (exception.Message != lastFault)
                Log.Exception(exception);
            lastFault = exception.Message;
        }
    }
}
