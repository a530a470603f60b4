/// <summary>The hidden step of a choice that asks the reader, or takes the saved letter.</summary>
public sealed class LineGroupChoiceOptions(LineGroupChoice choice) : LineGroup(choice)
{
    private string? wayToTake;

    public override LineType Type => LineType.GroupChoiceOptions;

    public LineGroupChoice LineGroupChoice => choice;

    /// <summary>The view that asks tells the block what was picked, and ends this step when it is closed.</summary>
    public override void Execute() => DisplayManager.DisplayChoice(choice);

    public override void LeaveOnScreen(FastCompleteResourceCache screen)
    {
        if (choice is { IsAskedOnStage: true, PromptLine: { } prompt })
            screen.Ask(prompt);
        else
            screen.EmptyStage();
    }

    public override void FastComplete()
    {
        RepairLoopOrder();
        OnRetrieveOptionIndex(GetOrRandomOption(wayToTake is null
            ? Director.GetSavedChoice(choice.Tag, choice.FindWayOn)
            : Director.OptionIndexRecorder.TakeUnasked(choice.Tag, wayToTake)));
        wayToTake = null;
    }

    /// <summary>The next replay takes this route.</summary>
    public override void FastCompleteWithOption(IReadOnlyList<object> param) => wayToTake = (param.FirstOrDefault() as LineGroupRoute)?.Option?.ChoiceLetter;

    /// <summary>Never a random one.</summary>
    public int GetOrRandomOption(string letter) => StoryUtility.ConvertChoiceLetterToIndex(letter);

    public void OnRetrieveOptionIndex(int index)
    {
        Interpreter.CacheScriptData(index);
        if (index < 0 || index >= choice.Options.Count)
        {
            CrashlyticsHelper.LogException(new ArgumentOutOfRangeException(null, $"{choice.Tag} do not have option {index}"));
            index = 0;
        }
        choice.HandleLoop(choice.Options[index]);
    }

    /// <summary>Another way to answer: takes the option without its view, and nothing is saved.</summary>
    public void OnOptionButtonClickEvent(OptionButtonClickEvent e)
    {
        OnRetrieveOptionIndex(e.OptionIndex);
        EndExecute();
    }

    /// <summary>For testers: the open story's looping choices are looked at once more.</summary>
    public static void ForgetRepairs()
    {
        foreach (var tag in StoryDirector.Instance.StoryConfig?.ProblemLoopChoiceTag ?? [])
            Preferences.Delete(RepairKey(tag));
        Preferences.Save();
    }

    private static string RepairKey(string tag) => $"{StoryDirector.Instance.StoryCode}_{tag}";

    /// <summary>Old versions saved the letters of some looping choices from the last to the first. Looked at once a story and tag.</summary>
    private void RepairLoopOrder()
    {
        if (!GameCheat.isUseLoopChoice || Director.StoryConfig?.ProblemLoopChoiceTag.Contains(choice.Tag) != true)
            return;
        var key = RepairKey(choice.Tag);
        if (Preferences.GetInt(key) != 0 || choice.LoopLetters is not { Length: > 0 } looping
            || Director.SDM.GetOptionList(choice.Tag) is not { Count: > 1 } letters)
            return;
        // Only the last pick of a loop can be a letter that ends it.
        if (!looping.Contains(letters[0]) && looping.Contains(letters[^1]))
            Director.SDM.SetOptionList(choice.Tag, [.. Enumerable.Reverse(letters)]);
        Preferences.SetInt(key, 1);
    }
}
