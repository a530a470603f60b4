namespace Quorvel.UserData;

// What the player collects in a story: things and ideas, some of them in several steps.
public sealed partial class PlayerDataManager
{
    /// <summary>Every item that the story's configuration knows gets a record, as soon as the configuration is on this device.</summary>
    public void InitStoryItem(string storyCode)
    {
        if (GetStoryDetail(storyCode) is not { } detail || ResourcesAsset.Find<StoryConfig>(ResourcesRoute.StoryConfig(storyCode)) is not { } config)
            return;
        var known = detail.StoryItems.Count;
        foreach (var item in config.StoryItems)
            detail.StoryItems.TryAdd(item._id, new StoryItem { ItemId = item._id });
        if (detail.StoryItems.Count > known)
            UpdateDirtyFlag(storyCode);
    }

    /// <param name="progress">0 = known, but not gained.</param>
    public void AddOrSetStoryItem(string? code, DetailStoryData storyData, ChapterData chapterData, StoryConfigItem configItem, int progress)
    {
        if (!storyData.StoryItems.TryGetValue(configItem._id, out var item))
        {
            storyData.StoryItems[configItem._id] = new StoryItem { ItemId = configItem._id, ItemProgress = progress, ItemNew = progress >= 1 ? 1 : 0 };
            chapterData.AcquiredItems.Add(configItem._id);
        }
        else
        {
            var earlier = item.ItemProgress;
            if (progress >= 1 && earlier == 0)
                chapterData.AcquiredItems.Add(configItem._id);
            item.ItemProgress = Math.Max(Math.Min(progress, configItem._maxProgress), 0);
            if (item.ItemProgress == earlier || item.ItemProgress == 0)
                item.ItemNew = 0;
            else if (earlier >= 0)
                item.ItemNew = earlier == 0 ? 1 : 2;
        }
        UpdateDirtyFlag(code);
    }

    /// <summary>Null for an item that the story doesn't know.</summary>
    public StoryItem? GetStoryItem(string storyCode, string itemId)
    {
        if (FindStoryItem(storyCode, itemId) is { } item)
            return item;
        InitStoryItem(storyCode);
        item = FindStoryItem(storyCode, itemId);
        if (item is null)
            LogUtil.Error("Story Try to find Item " + itemId + ", but " + storyCode + ".config Items is null");
        return item;
    }

    public (int Active, int All) GetActiveStoryItemCount(string storyCode)
    {
        var items = GetStoryDetail(storyCode)?.StoryItems;
        return (items?.Values.Count(item => item.ItemProgress > 0) ?? 0, items?.Count ?? 0);
    }

    public bool IsActiveStoryItem(string storyCode, string itemId) => FindStoryItem(storyCode, itemId)?.ItemProgress > 0;

    /// <summary>The player has nothing that this menu of the open story would show.</summary>
    public bool IsStoryItemEmpty(string storyCode, StoryBottomMenuItem type)
    {
        var known = StoryDirector.Instance.StoryConfig?.StoryItems ?? [];
        return !known.Any(item => item.BottomMenuType == type && IsActiveStoryItem(storyCode, item._id));
    }

    private StoryItem? FindStoryItem(string storyCode, string itemId) => GetStoryDetail(storyCode)?.StoryItems.GetValueOrDefault(itemId);
}
