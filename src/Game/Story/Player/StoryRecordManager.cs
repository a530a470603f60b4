namespace Quorvel.Record;

public enum TagEnum { Attribute }

/// <summary>The tags of the statements that were read in the open chapter, each once.</summary>
public sealed class StoryRecordManager : SimpleSingleton<StoryRecordManager>
{
    private readonly Dictionary<TagEnum, List<string>> tags = [];

    public void AddTag(TagEnum kind, string tag)
    {
        if (!tags.TryGetValue(kind, out var known))
            tags[kind] = known = [];
        if (!known.Contains(tag))
            known.Add(tag);
    }

    public void Clear() => tags.Clear();

    public void ClearAttribute() { }

    protected override bool IsOfPlayer => true;
}
