namespace Fablet.Engine;

/// <summary>One call of <see cref="Step"/> is one frame, made by the window's loop or by a test.</summary>
public static class GameLoop
{
    private static readonly List<Action> Resets = [];

    /// <summary>Minimised: only posted work runs.</summary>
    public static bool IsPaused { get; private set; }

    public static bool HasFocus { get; private set; } = true;

    /// <summary>30 or 60 as the game asks; the window keeps to it.</summary>
    public static int TargetFrameRate { get; set; } = 60;

    /// <summary>Set by <see cref="Quit"/>: the host ends the loop after this frame.</summary>
    public static int? ExitCode { get; private set; }

    /// <summary>All components have been told that the program ends.</summary>
    public static bool IsQuitting { get; private set; }

    /// <summary>The very end, after the last words of all components. Forgotten with the run.</summary>
    public static event Action? Closed;

    /// <param name="elapsed">Real seconds since the last frame.</param>
    public static void Step(float elapsed)
    {
        if (SynchronizationContext.Current != MainThread.Context)
            MainThread.Claim();
        if (IsPaused)
        {
            Time.Pass(elapsed);
            MainThread.RunPosts();
            Lifecycle.Bury();
            return;
        }

        Time.Advance(elapsed);
        FramePhases.Input();
        MainThread.RunPosts();
        Lifecycle.RunStarts();
        UpdateLists.RunUpdates();
        RoutineScheduler.Run();
        FramePhases.Tweens();
        FramePhases.Animators();
        Lifecycle.RunStarts();
        UpdateLists.RunLateUpdates();
        Lifecycle.Bury();
        FramePhases.Layout();
        FramePhases.Draw();
        RoutineScheduler.RunEndOfFrame();
    }

    public static void Quit(int exitCode = 0) => ExitCode ??= exitCode;

    /// <summary>The host tells that the window was minimised or came back.</summary>
    public static void SetPaused(bool paused)
    {
        if (IsPaused == paused)
            return;
        IsPaused = paused;
        SoundEngine.SetPaused(paused);
        Lifecycle.Broadcast(component => component.OnPause(paused));
    }

    public static void SetFocus(bool focused)
    {
        if (HasFocus == focused)
            return;
        HasFocus = focused;
        Lifecycle.Broadcast(component => component.OnFocus(focused));
    }

    /// <summary>The last words: pause, quit, then a short time for posted work that ends things.</summary>
    internal static void Close(float drainSeconds = 0.5f)
    {
        SetPaused(true);
        Lifecycle.Broadcast(static component => component.OnQuit());
        IsQuitting = true;
        Preferences.SaveChanges();
        var end = Environment.TickCount64 + (long)(drainSeconds * 1000);
        bool isBusy;
        do
        {
            isBusy = MainThread.RunPosts();
            Lifecycle.Bury();
        }
        while (isBusy && Environment.TickCount64 < end);
        Callbacks.Run(Closed);
    }

    /// <summary>What the engine remembers in static fields says here how it is forgotten. Any thread.</summary>
    internal static void OnReset(Action reset)
    {
        lock (Resets)
            Resets.Add(reset);
    }

    /// <summary>Back to the state before the first frame, for the next test.</summary>
    internal static void Reset()
    {
        (IsPaused, HasFocus, IsQuitting, ExitCode, TargetFrameRate, Closed) = (false, true, false, null, 60, null);
        // The objects' last words still need the rest.
        Scenes.Reset();
        Action[] resets;
        lock (Resets)
            resets = [.. Resets];
        foreach (var reset in resets)
            reset();
    }
}
