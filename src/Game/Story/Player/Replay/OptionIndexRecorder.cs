using Quorvel;

/// <summary>Counts the visits of each choice tag: a replay gets the letter that the reader picked at that visit, a new pick is saved as its letter.</summary>
public sealed class OptionIndexRecorder
{
    private const string First = "A";

    private readonly Dictionary<string, int> optionIndex = [];

    /// <summary>"A" when nothing (more) is saved.</summary>
    public string GetOptionAndAutoIncrease(string? tag)
    {
        if (tag is null)
            return GetNullTagOutput();
        if (!StoryDirector.Instance.SDM.HasOption(tag))
            return GetMissingKeyOutput(tag);
        return GetCurOptionAndAutoIncrease(tag) is { Length: > 0 } letter ? letter : First;
    }

    /// <summary>Null when nothing (more) is saved.</summary>
    public string? GetOptionDefaultNull(string? tag) =>
        tag is not null && StoryDirector.Instance.SDM.HasOption(tag) && GetCurOptionAndAutoIncrease(tag) is { Length: > 0 } letter ? letter : null;

    /// <summary>Whether the reader picked at this tag once more than has been given out.</summary>
    public bool HasNextOption(string tag) =>
        StoryDirector.Instance.SDM.GetOptionList(tag)?.Count > (optionIndex.TryGetValue(tag, out var last) ? last + 1 : 0);

    /// <summary>The reader picks. Who picked before and left at once has never read that route: its letter goes.</summary>
    public void SetOption(string? tag, string letter)
    {
        var progress = StoryDirector.Instance.SDM;
        if (tag is not null && Visit(tag) is var index && progress.GetOptionList(tag) is { } letters && letters.Count > index)
            letters.RemoveRange(index, letters.Count - index);
        progress.SetOption(tag, letter);
    }

    public void Clear() => optionIndex.Clear();

    public string GetNullTagOutput()
    {
        LogUtil.Error("[Script] 缺少打点行");
        return First;
    }

    public string GetMissingKeyOutput(string tag)
    {
        LogUtil.Warning("[Database] Missing key in UserDataBase : " + tag);
        return First;
    }

    /// <summary>Empty when nothing (more) is saved.</summary>
    public string GetCurOptionAndAutoIncrease(string tag) => StoryDirector.Instance.SDM.GetOptionInFastComplete(tag, Visit(tag));

    /// <returns>Which visit of the tag it is, from 0.</returns>
    private int Visit(string tag) => optionIndex[tag] = optionIndex.TryGetValue(tag, out var last) ? last + 1 : 0;
}
