namespace Quorvel.UI;

/// <summary>The question above an answer.</summary>
public sealed class UIQuestion : Component
{
    [Field] public UITextLocalization QuestionText = null!;
}
