namespace Quorvel.UI;

/// <summary>Leads from a story's menu to its questions.</summary>
public sealed class UIQuestionnaireBtn : Component
{
    [Field] public Button Btn = null!;

    /// <summary>Questions wait.</summary>
    [Field] private SceneObject RedPoint = null!;

    /// <summary>There is something to win.</summary>
    [Field] private SceneObject Prize = null!;

    public void ChangeQuestionnaireBtnState(bool isNew, bool isPrize)
    {
        RedPoint.SetActive(isNew);
        Prize.SetActive(isPrize);
    }
}
