using Fablet.Engine;

namespace Tamberly.Beaconry;

internal static class PushListeners
{
    /// <summary>In the order in which they came. One listener's failure is no other's.</summary>
    public static void InvokeSafely<T>(Action<T>? listeners, T value)
    {
        foreach (var listener in Delegate.EnumerateInvocationList(listeners))
            try
            {
                listener(value);
            }
            catch (Exception exception)
            {
                Log.Warning($"[Push] A listener failed with {exception.GetType().Name}.");
            }
    }
}
