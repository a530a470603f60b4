/// <summary>Shows, beside a choice, how the reader stands in the attributes that its options speak of.</summary>
public abstract class UIAttributePreviewBase : StoryAnimBase;
