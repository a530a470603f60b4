/// <summary>What the story itself tells.</summary>
public sealed class UIDialogBoxNarratorModern : UIDialogBoxModern;
