/// <summary>A chat on a telephone. Has no view yet: its dialogue shows as in plain reading.</summary>
public sealed class StoryUIContextChat : StoryUIContextDialogue
{
    public void ChangeChatType(ChatShowType showType, string displayName, string avatarName) { }

    /// <summary>Ends the line when the reader has seen the picture.</summary>
    public void DisplayChatImage(LineSendImage line) => line.EndExecute();

    public void InstantDisplayChatImage(LineSendImage line) { }
}
