using Quorvel;

/// <summary>Gives out the saved letters of each choice tag one by one, in the order in which the reader picked them.</summary>
public sealed class OptionIndexRecorder
{
    private readonly Dictionary<string, int> optionIndex = [];

    /// <summary>"A" when nothing (more) is saved.</summary>
    public string GetOptionAndAutoIncrease(string? tag)
    {
        if (tag is null)
        {
            LogUtil.Error("[Script] 缺少打点行");
            return "A";
        }
        if (!StoryDirector.Instance.SDM.HasOption(tag))
        {
            LogUtil.Warning("[Database] Missing key in UserDataBase : " + tag);
            return "A";
        }
        return GetCurOptionAndAutoIncrease(tag) is { Length: > 0 } letter ? letter : "A";
    }

    /// <summary>Null when nothing (more) is saved.</summary>
    public string? GetOptionDefaultNull(string? tag) =>
        tag is not null && StoryDirector.Instance.SDM.HasOption(tag) && GetCurOptionAndAutoIncrease(tag) is { Length: > 0 } letter ? letter : null;

    /// <summary>Whether the reader picked at this tag once more than has been given out.</summary>
    public bool HasNextOption(string tag) =>
        StoryDirector.Instance.SDM.GetOptionList(tag)?.Count > (optionIndex.TryGetValue(tag, out var last) ? last + 1 : 0);

    public void Clear() => optionIndex.Clear();

    private string GetCurOptionAndAutoIncrease(string tag)
    {
        var index = optionIndex.TryGetValue(tag, out var last) ? last + 1 : 0;
        optionIndex[tag] = index;
        return StoryDirector.Instance.SDM.GetOptionInFastComplete(tag, index);
    }
}
