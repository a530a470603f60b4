/// <summary>"*AddLetter" to "*RemoveLetter": a letter that is read.</summary>
public sealed class LineGroupLetter(LineComponent? parent = null) : LineGroupPresentation(parent)
{
    public override LineType Type => LineType.GroupLetter;

    /// <summary>
    /// Shows the letter at the end of a replay, without a callback to wait for.
    /// </summary>
    public override void PrepareResource() => DisplayManager.InstantDisplayLetter(this);

    protected override void Open(Action onOpen) => DisplayManager.DisplayLetter(this, onOpen);

    /// <summary>
    /// LineGroupWriteLetter closes through the same EndLetter, so a change there touches both
    /// blocks.
    /// </summary>
    protected override void Close(Action onClosed) => DisplayManager.EndLetter(onClosed);
}
