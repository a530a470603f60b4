namespace Quorvel.UI;

public enum StoryLabelType
{
    Finished,
    Updating,
    Adult,
}

/// <summary>A badge on a story's page, shown while its type applies.</summary>
public sealed class StoryLabel
{
    [Field] public StoryLabelType LabelType;
    [Field] public SceneObject LabelObject = null!;
    [Field] public UITextLocalization? LabelTxt;
}
