namespace Quorvel.UserData;

// Choices. The tag of a choice keeps the letters of this reading in order, and all that were ever picked.
public sealed partial class PlayerStoryDataManager
{
    private readonly Dictionary<string, OptionData> tempOptions = [];
    private bool isInFastComplete;

    /// <summary>Also true for a tag that only marks an addition as done.</summary>
    public bool HasOption(string optionTag) => GetCurOptions().ContainsKey(optionTag);

    /// <summary>Picked in any reading: the option costs nothing again.</summary>
    public bool IsOptionsChosenBefore(string optionTag, string letter) =>
        GetCurOptions().TryGetValue(optionTag, out var option) && option.Options.Contains(letter);

    /// <summary>The letter picked last, or empty.</summary>
    /// <param name="bMax">Changes nothing.</param>
    public string GetOption(string optionTag, bool bMax = false) => GetOptionList(optionTag)?[^1] ?? "";

    /// <summary>The list itself; null when nothing was picked.</summary>
    public List<string>? GetOptionList(string optionTag) =>
        GetCurOptions().TryGetValue(optionTag, out var option) && option.CurOption.Count > 0 ? option.CurOption : null;

    public Dictionary<string, OptionData> GetCurOptions() => isInFastComplete ? tempOptions : OpenChapter.Options;

    /// <param name="index">Which visit of the tag it is, from 0.</param>
    /// <returns>The letter picked then, or empty.</returns>
    public string GetOptionInFastComplete(string optionTag, int index)
    {
        if (GetOptionList(optionTag) is not { } letters || index >= letters.Count)
            return "";
        var letter = letters[index];
        if (isInFastComplete)
            TakeOption(optionTag, letter);
        return letter;
    }

    /// <param name="letter">Empty only marks the tag.</param>
    public void SetOption(string? optionTag, string letter)
    {
        Player.SetOption(Code, OpenChapter, optionTag, letter);
        NoteLetters();
    }

    /// <summary>Notes where a replay goes though nobody was asked. The option doesn't count as picked: it still costs its price.</summary>
    public void TakeOption(string optionTag, string letter)
    {
        Player.TakeOption(Code, OpenChapter, optionTag, letter);
        NoteLetters();
    }

    /// <param name="optionList">Kept, not copied.</param>
    public void SetOptionList(string optionTag, List<string> optionList) => Player.SetOptionList(Code, OpenChapter, optionTag, optionList);

    public void DeleteOption(string optionTag) => Player.DeleteOption(Code, OpenChapter, optionTag);

    /// <summary>The count of lines and the letters belong together now: both documents get the same mark.</summary>
    public void NoteLetters()
    {
        // No other moment has this mark, nor another device that picked at the same place.
        OpenChapter.LettersMark = curBriefStory.LettersMarks[OpenChapter.Index] = Random.Shared.Next();
        UpdateDirtyFlag();
    }

    /// <summary>Choices are read from a copy from now on, while a jump records them anew.</summary>
    public void OptionsSetFastComplete()
    {
        foreach (var (tag, option) in OpenChapter.Options)
            tempOptions[tag] = new OptionData { Label = option.Label, Options = [.. option.Options], CurOption = [.. option.CurOption] };
        isInFastComplete = true;
    }

    public void OptionsSetDefault()
    {
        tempOptions.Clear();
        isInFastComplete = false;
    }

    /// <summary>Tells activities and tasks of a choice. To be called before the choice is recorded.</summary>
    /// <param name="targetObject">What the player tapped.</param>
    public void UpdateTasks(LineOption option, string tag, SceneObject? targetObject)
    {
        var isPaid = option.CostAmount >= 1;
        // An option that was being paid when the game ended is the reader's, but in the first reading nobody has picked it yet.
        var isNew = GetCurOptions().GetValueOrDefault(tag) is not { Options.Count: > 0 }
            || (OpenChapter is { ReadTimes: 0, ResetTimes: 0 } && GetOptionList(tag) is null);
        if (isNew)
        {
            if (isPaid)
                ActivitiesManager.TriggerChoicePaymentOptionTaskEvent(targetObject);
            else
                ActivitiesManager.TriggerChoiceFreeOptionTaskEvent(targetObject);
        }
        if (isNew || !IsOptionsChosenBefore(tag, option.ChoiceLetter!))
            TaskManager.Instance.TriggerTask(new ChoiceOptionTaskEvent(isPaid ? ChooseType.Consume : ChooseType.Free));
    }
}
