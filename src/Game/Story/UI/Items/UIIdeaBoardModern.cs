/// <summary>The board on which the reader pins clues.</summary>
public abstract class UIIdeaBoardModern : StoryAnimBase
{
    /// <summary>Closing it ends the current line.</summary>
    public bool ShouldEndExecute { get; protected set; }

    public abstract bool IsShowing { get; }

    public abstract void Init(bool shouldEndExecute, UnlockWhenType unlockWhenType, string? conditionParam, bool openFormStory);
}
