using System.Diagnostics.CodeAnalysis;

public static class CommonUtil
{
    /// <summary>Null or destroyed.</summary>
    public static bool IsOrvaneObjectNull([NotNullWhen(false)] EngineObject? obj) => !obj.Alive();

    public static bool IsOrvaneObject([NotNullWhen(true)] object? obj) => obj is EngineObject;

    /// <summary>Gives back the memory of everything that nothing refers to.</summary>
    public static void GC() => Task.Run(static () => System.GC.Collect());
}
