using Quorvel.Config.Remote;

namespace Quorvel.UserData;

// A part of a series begins with what the part before has left: choices, looks, names and things.
public sealed partial class PlayerStoryDataManager
{
    /// <summary>Once for each story, when its first chapter is entered. Both parts' details have to be there.</summary>
    public void TryCheckInheritData()
    {
        if (OpenChapter.Index > 1 || curBriefStory.HasInheritedData
            || GameConfigManager.Instance.GetStoryData(Code)?.Series is not { Id.Length: > 0, Order: not 1, CompletePrevious: true, DataInherit: true }
            || GameConfigManager.Instance.GetPreviousStoryInSeries(Code) is not { } previous
            || Player.GetStoryBrief(previous) is not { } brief || Player.GetStoryDetail(previous) is not { } original)
            return;
        // A copy: what is read here must not change the part before.
        var detail = PlayerDataManager.Copy(original);
        curBriefStory.CustomName = brief.CustomName;
        (curDetailStory.ChosenClosets, curDetailStory.StoryItems) = (detail.ChosenClosets, detail.StoryItems);
        (curDetailStory.CustomNames, curDetailStory.GenderChoices) = (detail.CustomNames, detail.GenderChoices);
        var chapters = GameConfigManager.Instance.GetStoryData(previous)?.Chapters ?? [];
        var read = chapters.Select(static chapter => chapter.ID).Where(detail.Chapters.ContainsKey).ToList();
        if (read.Count > 0)
        {
            var last = detail.Chapters[read.Max()];
            (OpenChapter.Attributes, OpenChapter.Options, OpenChapter.CurClosets) = (last.Attributes, last.Options, last.CurClosets);
            (OpenChapter.HistoryAsset, OpenChapter.AcquiredItems) = (last.HistoryAsset, last.AcquiredItems);
        }
        curBriefStory.HasInheritedData = true;
        UpdateDirtyFlag(withMain: true);
    }
}
