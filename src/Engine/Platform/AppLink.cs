namespace Fablet.Engine;

/// <summary>Addresses that the program is opened with: on its command line, or handed over by a second start. Main thread only.</summary>
public static class AppLink
{
    static AppLink() => GameLoop.OnReset(Reset);

    /// <summary>The last one; empty when the program was opened without.</summary>
    public static string Current { get; private set; } = "";

    /// <summary>Another one has come. The first is there before anybody can listen.</summary>
    public static event Action<string>? Opened;

    public static void Open(string address)
    {
        Current = address;
        Opened?.Invoke(address);
    }

    private static void Reset()
    {
        Current = "";
        Opened = null;
    }
}
