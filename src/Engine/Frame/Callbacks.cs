namespace Fablet.Engine;

internal static class Callbacks
{
    /// <summary>Calls all of them: an exception in one is logged, and the next is called.</summary>
    public static void Run(Action? callbacks, EngineObject? source = null)
    {
        foreach (var callback in Delegate.EnumerateInvocationList(callbacks))
            try { callback(); }
            catch (Exception exception) { Log.Exception(exception, source); }
    }
}
