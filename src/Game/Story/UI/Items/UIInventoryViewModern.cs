/// <summary>The items that the reader has gained in this story.</summary>
public abstract class UIInventoryViewModern : StoryAnimBase
{
    /// <summary>Closing it ends the current line.</summary>
    public bool ShouldEndExecute { get; protected set; }

    /// <param name="itemName">Opened at this item; null: at the first.</param>
    public abstract void Init(bool shouldEndExecute, string? itemName, bool openFormStory);
}
