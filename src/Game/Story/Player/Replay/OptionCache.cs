/// <summary>The option that was picked, until its route is run.</summary>
public sealed class OptionCache
{
    /// <summary>-1 when none is waiting.</summary>
    public int OptionIndex { get; set; } = -1;

    public void Clean() => OptionIndex = -1;
}
