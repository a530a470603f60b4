/// <summary>The option that was picked, until its route is run.</summary>
public sealed class OptionCache
{
    public const int EMPTY = -1;

    public int OptionIndex { get; set; } = EMPTY;

    public void Clean() => OptionIndex = EMPTY;
}
