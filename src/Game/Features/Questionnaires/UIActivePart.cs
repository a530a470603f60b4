namespace Quorvel.UI;

/// <summary>The buttons below a question: on and back, send, or take the prize.</summary>
public sealed class UIActivePart : Component
{
    [Field] public SceneObject? AnswerPart;
    [Field] public SceneObject? SubmitPart;
    [Field] public SceneObject? SelectPart;
    [Field] public Button? Last;
    [Field] public Button? Next;
    [Field] public Button Submit = null!;
    [Field] public Button? Select;

    public void InitAnswerPart() => ShowOnly(AnswerPart);

    public void InitSubmitPart() => ShowOnly(SubmitPart);

    public void InitSelectPart() => ShowOnly(SelectPart);

    private void ShowOnly(SceneObject? shown)
    {
        foreach (var part in (SceneObject?[])[AnswerPart, SubmitPart, SelectPart])
            part?.SetActive(part == shown);
    }
}
