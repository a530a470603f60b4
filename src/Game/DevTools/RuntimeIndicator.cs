/// <summary>Whether this is a developer's or tester's game. The server says so, or the developer panel.</summary>
public static class RuntimeIndicator
{
    public static bool EnableIndicator { get; set; }
}
