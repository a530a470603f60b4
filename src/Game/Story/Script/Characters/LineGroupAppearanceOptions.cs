using Quorvel;

/// <summary>The hidden step of dressing a character that offers the looks, or takes the saved letter.</summary>
public sealed class LineGroupAppearanceOptions(LineGroupAppearanceChoice choice) : TracelessGroup(choice)
{
    private int replayedIndex;

    public override LineType Type => LineType.GroupAppearanceOptions;

    public LineGroupAppearanceChoice LGAppearanceChoice => choice;

    public override void Execute()
    {
        TamberEventManager.AddListener<ConfirmAppearanceChoiceEvent>(OnConfirmAppearanceChoiceEvent);
        DisplayManager.DisplayAppearanceChoice(choice);
    }

    public override void StopExecute() => TamberEventManager.RemoveListener<ConfirmAppearanceChoiceEvent>(OnConfirmAppearanceChoiceEvent);

    public override void OnExit() => StopExecute();

    /// <summary>The index to take in a replay.</summary>
    public void FastCompleteChoice(int index) => replayedIndex = index;

    public override void FastComplete() => Take(replayedIndex);

    public void OnConfirmAppearanceChoiceEvent(ConfirmAppearanceChoiceEvent confirmed)
    {
        StopExecute();
        Take(confirmed._curIndex);
        EndExecute();
    }

    private void Take(int index)
    {
        if (choice.Routes.Count > 0)
        {
            DisplayManager.CamManager.InstantRevertCharCameraZoom();
            Interpreter.CacheScriptData(index);
        }
        if (choice.Routes.Count > 0 || choice.Index == 0)
            DisplayManager.CharManager.InstantHideAllCharacters();
    }
}
