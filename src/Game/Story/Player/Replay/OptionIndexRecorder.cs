using Quorvel;

/// <summary>Counts the visits of each choice tag: a replay gets the letter that the reader picked at that visit, a new pick is saved as its letter.</summary>
public sealed class OptionIndexRecorder
{
    private const string First = "A";

    private readonly Dictionary<string, int> optionIndex = [];

    /// <summary>When nothing (more) is saved, nobody was asked: the replay takes a letter, and the next replay takes the same.</summary>
    /// <param name="decide">Which letter; unless given, "A".</param>
    public string GetOptionAndAutoIncrease(string? tag, Func<string>? decide = null)
    {
        if (tag is null)
            return GetNullTagOutput();
        if (HasNextOption(tag))
            return GetCurOptionAndAutoIncrease(tag);
        if (!StoryDirector.Instance.SDM.HasOption(tag))
            GetMissingKeyOutput(tag);
        return TakeUnasked(tag, decide?.Invoke() ?? First);
    }

    /// <summary>Null when nothing (more) is saved.</summary>
    public string? GetOptionDefaultNull(string? tag) => tag is not null && HasNextOption(tag) ? GetCurOptionAndAutoIncrease(tag) : null;

    /// <summary>A replay goes this way at this visit of the tag, whatever was picked.</summary>
    public string TakeUnasked(string tag, string letter)
    {
        Visit(tag);
        StoryDirector.Instance.SDM.TakeOption(tag, letter);
        return letter;
    }

    /// <summary>Whether the reader picked at this tag once more than has been given out.</summary>
    public bool HasNextOption(string tag) => StoryDirector.Instance.SDM.GetOptionList(tag)?.Count > NextVisit(tag);

    /// <summary>The reader picks. Who picked before and left at once has never read that route: its letter goes.</summary>
    public void SetOption(string? tag, string letter)
    {
        if (tag is not null)
        {
            ForgetNextOptions(tag);
            Visit(tag);
        }
        StoryDirector.Instance.SDM.SetOption(tag, letter);
    }

    /// <summary>The reader is here again, and goes on otherwise than the last time.</summary>
    public void ForgetNextOptions(string tag)
    {
        if (HasNextOption(tag) && StoryDirector.Instance.SDM.GetOptionList(tag) is { } letters)
            letters.RemoveRange(NextVisit(tag), letters.Count - NextVisit(tag));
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
    private int Visit(string tag) => optionIndex[tag] = NextVisit(tag);

    private int NextVisit(string tag) => optionIndex.TryGetValue(tag, out var last) ? last + 1 : 0;
}
