using System.Diagnostics.CodeAnalysis;

namespace Quorvel.UserData;

// Attributes. Each chapter keeps what it added; the story's values are the sum of its chapters up to the open one.
public sealed partial class PlayerStoryDataManager
{
    private readonly Dictionary<string, AttributeData> curAttributes = [];

    public void InitCurrentChapterAttributes(string storyCode, int chapterIndex)
    {
        curAttributes.Clear();
        foreach (var chapter in Chapters(Player.GetStoryDetail(storyCode), chapterIndex))
            foreach (var (key, added) in chapter.Attributes)
                AddToTotal(key, added);
    }

    public void ReLoadAttribute(string key)
    {
        curAttributes.Remove(key);
        foreach (var chapter in Chapters(curDetailStory, OpenChapter.Index))
            if (chapter.Attributes.TryGetValue(key, out var added))
                AddToTotal(key, added);
    }

    public void SetAttribute(string key, AttributeValue value)
    {
        if (!OpenChapter.Attributes.TryGetValue(key, out var entry))
        {
            AddIntimacyEventTracking(key, value);
            OpenChapter.Attributes[key] = entry = new AttributeData { Key = key };
        }
        switch (value.ValType)
        {
            case AttributeValue.ValueType.Long: (entry.ValType, entry.LongVal) = (EValueType.Long, value.LongValue); break;
            case AttributeValue.ValueType.Bool: (entry.ValType, entry.BoolVal) = (EValueType.Bool, value.BoolValue); break;
            case AttributeValue.ValueType.String: (entry.ValType, entry.StrVal) = (EValueType.String, value.StrValue); break;
        }
        ReLoadAttribute(key);
        UpdateDirtyFlag(withMain: true);
    }

    /// <summary>Adds once for each tag, also over restarts of the chapter, unless the addition is forgotten.</summary>
    public void AddAttribute(string key, string optionTag, AttributeValue value)
    {
        if (OpenChapter.Options.ContainsKey(optionTag))
            return;
        SetOption(optionTag, "");
        if (!OpenChapter.Attributes.TryGetValue(key, out var entry))
        {
            SetAttribute(key, value);
            return;
        }
        AddIntimacyEventTracking(key, value);
        _ = entry + value;
        ReLoadAttribute(key);
        UpdateDirtyFlag(withMain: true);
    }

    /// <summary>The next addition under this tag counts. Choices keep their letters.</summary>
    public void ForgetAddition(string optionTag)
    {
        if (OpenChapter.Options.GetValueOrDefault(optionTag) is { Options.Count: 0, CurOption.Count: 0 })
            DeleteOption(optionTag);
    }

    public bool ChapterHasAttribute(string key) => OpenChapter.Attributes.ContainsKey(key);

    public bool StoryHasAttribute(string key) => curAttributes.ContainsKey(key);

    public bool TryGetAttributeValue(string key, [NotNullWhen(true)] out AttributeValue? value)
    {
        value = !curAttributes.TryGetValue(key, out var total) ? null : total.ValType switch
        {
            EValueType.Bool => total.BoolVal,
            EValueType.String => total.StrVal ?? "",
            _ => total.LongVal,
        };
        return value is not null;
    }

    public long GetIntimacy(string characterName) => TryGetAttributeValue(characterName, out var value) ? value.LongValue : 0;

    public Dictionary<string, AttributeData> GetStoryAttributes() => curAttributes;

    public Dictionary<string, AttributeData> GetChapterAttributes() => OpenChapter.Attributes;

    /// <summary>What the open chapter has added by now.</summary>
    public Dictionary<string, AttributeData> CopyChapterAttributes() =>
        OpenChapter.Attributes.ToDictionary(static entry => entry.Key, static entry => new AttributeData(entry.Value));

    /// <summary>Attributes that are not in the copy stay.</summary>
    public void PutBackChapterAttributes(Dictionary<string, AttributeData> copy)
    {
        foreach (var (key, added) in copy)
        {
            OpenChapter.Attributes[key] = added;
            ReLoadAttribute(key);
        }
    }

    /// <param name="attributes">What the chapter has added, and nothing else.</param>
    /// <param name="tags">The tags that the chapter knows; all others go.</param>
    public void TakeBackAdditions(Dictionary<string, AttributeData> attributes, HashSet<string> tags)
    {
        OpenChapter.Attributes = attributes;
        foreach (var tag in OpenChapter.Options.Keys.Except(tags))
            OpenChapter.Options.Remove(tag);
    }

    /// <summary>Only for the qualities that are followed.</summary>
    public void AddIntimacyEventTracking(string key, AttributeValue value)
    {
        if (value.AttributeType != AttributeType.None && value.IsLong)
            AnalyticsUtility.Intimacy(key, Code, value.AttributeType.ToString(), (int)value.LongValue, curBriefStory.CurChapterIndex);
    }

    private static IEnumerable<ChapterData> Chapters(DetailStoryData? story, int last) =>
        Enumerable.Range(1, Math.Max(last, 0)).Select(index => story?.Chapters.GetValueOrDefault(index)).OfType<ChapterData>();

    private void AddToTotal(string key, AttributeData added)
    {
        if (curAttributes.TryGetValue(key, out var total))
            _ = total + added;
        else
            curAttributes[key] = new AttributeData(added);
    }
}
