/// <summary>One conversation on the telephone.</summary>
public abstract class UIPhoneChat : StoryAnimBase
{
    /// <summary>Begins with what a silent replay passed of the chat with this id, and forgets it.</summary>
    public abstract void InitDialogue(LineGroupChat group, string chatID);
}
