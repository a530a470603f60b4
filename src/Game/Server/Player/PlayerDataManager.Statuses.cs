namespace Quorvel.UserData;

/// <summary>Numbered facts about the player. The numbers are saved.</summary>
public enum UserStatus
{
    Start,
    IsCalendarRecovered,
    CurrentYear,
    CurrentMonth,
    CurrentDay,
    SearchGameTutorial,
    FirstDiamondCostEvent,
    ResetAttribute,
    AdjustFinishChapter,
    End,
}

public sealed partial class PlayerDataManager
{
    /// <summary>By <see cref="UserStatus"/>, as the document has them.</summary>
    public Dictionary<int, long> _UserStatus => Events.UserStatuses;

    /// <summary>0 for what was never set.</summary>
    public long GetStatus(UserStatus status) => playerModel is null ? 0 : _UserStatus.GetValueOrDefault((int)status);

    public void SetStatus(UserStatus status, long value)
    {
        if (playerModel is null)
            return;
        _UserStatus[(int)status] = value;
        UpdateDirtyFlag();
    }

    /// <summary>
    /// Old versions stored in each chapter what an attribute had come to by then; now a chapter stores what it added. Done once for each player.
    /// </summary>
    public void SyncAllStoryAttribute()
    {
        if (GetStatus(UserStatus.ResetAttribute) != 0)
            return;
        SetStatus(UserStatus.ResetAttribute, 1);
        foreach (var (code, lastChapter) in CollectStoryInfo())
        {
            var chapters = storyDetails[code].Chapters;
            // From the end, so that each chapter still finds the old value of the one before.
            for (var chapter = lastChapter; chapter > 1; chapter--)
                ChapterSubAttribute(chapters[chapter], chapters[chapter - 1]);
            UpdateDirtyFlag(code);
        }
        Save();
    }

    /// <summary>The stories without a gap between their chapters, with the number of the last one.</summary>
    private Dictionary<string, int> CollectStoryInfo() =>
        storyDetails.Where(story => story.Value.Chapters is { Count: > 0 } chapters && Enumerable.Range(1, chapters.Count).All(chapters.ContainsKey))
            .ToDictionary(story => story.Key, story => story.Value.Chapters.Count);

    private static void ChapterSubAttribute(ChapterData indexChapter, ChapterData preChapter)
    {
        foreach (var (key, value) in indexChapter.Attributes)
            if (preChapter.Attributes.TryGetValue(key, out var before) && before.ValType == EValueType.Long)
                value.LongVal = Math.Max((value - before).LongVal, 0);
    }
}
