using System.Diagnostics.CodeAnalysis;

public static class CommonUtil
{
    /// <summary>Null or destroyed.</summary>
    public static bool IsOrvaneObjectNull([NotNullWhen(false)] EngineObject? obj) => !obj.Alive();

    /// <summary>Gives back the memory of everything that nothing refers to.</summary>
    public static void GC() => Task.Run(static () => System.GC.Collect());
}
