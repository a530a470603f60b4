/// <summary>"*AddArticle" to "*RemoveArticle".</summary>
public sealed class LineGroupArticle(LineComponent? parent = null) : LineGroupPresentation(parent)
{
    public override LineType Type => LineType.GroupArticle;

    /// <summary>
    /// Shows the article at the end of a replay, without a callback, since nothing waits for it.
    /// </summary>
    public override void PrepareResource() => DisplayManager.InstantDisplayArticle(this);

    protected override void Open(Action onOpen) => DisplayManager.DisplayArticle(this, onOpen);

    /// <summary>
    /// Hands the callback to the display instead of calling it here.
    /// </summary>
    protected override void Close(Action onClosed) => DisplayManager.EndArticle(onClosed);
}
