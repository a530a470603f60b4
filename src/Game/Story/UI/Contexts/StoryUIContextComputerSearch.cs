/// <summary>A search on a computer. What is typed there has a view of its own; the rest is read as usual.</summary>
public sealed class StoryUIContextComputerSearch : StoryUIContextDialogue
{
    protected override string ReportName => "ComputerSearch";

    /// <summary>Where the computer's screen stands, too: the screen may still be on its way out when the question comes.</summary>
    protected override SceneObject? ChoiceLayer => UIInteractable;

    protected override UIMainChoiceBase? GetMainChoice(LineGroupChoice lgc)
    {
        var choice = base.GetMainChoice(lgc);
        // As far from the edges as all that is said.
        if (choice is not null && UIDialogue is { } dialogue)
            (choice.Object.Box.OffsetMin, choice.Object.Box.OffsetMax) = (dialogue.Box.OffsetMin, dialogue.Box.OffsetMax);
        return choice;
    }
}
