/// <summary>The box that shows a speaker's words.</summary>
public abstract class UIDialogBox : StoryAnimBase;
