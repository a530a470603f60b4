using Quorvel.History;

namespace Quorvel.UserData;

// What the player picked. The options of a chapter drive its replay; its history is for looking back.
public sealed partial class PlayerDataManager
{
    /// <param name="letter">Empty: only marks the tag as handled.</param>
    public void SetOption(string? code, ChapterData chapterData, string? optionTag, string? letter)
    {
        if (optionTag is null)
        {
            LogUtil.Error("PlayerDataManager.SetOption: Tag cannot be null");
            return;
        }
        var option = GetOrAdd(chapterData.Options, optionTag, static tag => new OptionData { Label = tag });
        if (string.IsNullOrEmpty(letter))
            return;
        option.Options.Add(letter);
        option.CurOption.Insert(GameCheat.isAddOptionFromBegin ? 0 : option.CurOption.Count, letter);
        UpdateDirtyFlag();
        UpdateDirtyFlag(code);
    }

    /// <summary>Notes the way on which this reading goes though nobody was asked. The option doesn't count as picked: it still costs its price.</summary>
    public void TakeOption(string? code, ChapterData chapterData, string optionTag, string letter)
    {
        GetOrAdd(chapterData.Options, optionTag, static tag => new OptionData { Label = tag }).CurOption.Add(letter);
        UpdateDirtyFlag(code);
    }

    /// <param name="optionList">Kept, not copied.</param>
    public void SetOptionList(string? code, ChapterData chapterData, string? optionTag, List<string> optionList)
    {
        if (string.IsNullOrEmpty(optionTag))
            return;
        GetOrAdd(chapterData.Options, optionTag, static tag => new OptionData { Label = tag }).CurOption = optionList;
        UpdateDirtyFlag(code);
    }

    public void DeleteOption(string? code, ChapterData chapterData, string optionTag)
    {
        chapterData.Options.Remove(optionTag);
        UpdateDirtyFlag(code);
    }

    /// <summary>Adds a confirmed choice to the history of the open chapter. Each restart of a chapter begins a new page.</summary>
    public void AddChapterHistoryOption(HistoryOptionDataEvent Data)
    {
        if (StoryDirector.Instance.SDM.CurChapter is not { } chapter)
            return;
        var page = GetOrAdd(chapter.HistoryAsset, chapter.ResetTimes, static _ => new Server.Models.Data.History());
        GetOrAdd(page.HistoryOptionsDic, ANTLRUtility.ReplaceTagName(Data.tag), static _ => new HistoryOptions()).Options.Add(new HistoryOptionAction
        {
            ChoiceLetter = Data.choiceLetter,
            RawText = Data.rawText,
            Race = Data.face,
            Hair = Data.hair,
            Outfit = Data.outfit,
            Accessories = [.. Data.accessories],
        });
    }

    /// <summary>The last choice at the tag, in this chapter or the nearest earlier one that has any.</summary>
    public HistoryOptionAction? FindNearChoiceOptionRecursively(string storyCode, int chapterIndex, string Tag)
    {
        Tag = ANTLRUtility.ReplaceTagName(Tag);
        for (var index = chapterIndex; index >= 1; index--)
            if (GetChapterData(storyCode, index) is { } chapter && GetHistoryChoiceOption(chapter.ResetTimes, chapter, Tag) is { } found)
                return found;
        return null;
    }

    /// <param name="resetTime">The page; brought into the range of those there are.</param>
    /// <param name="Tag">Without placeholders.</param>
    public HistoryOptionAction? GetHistoryChoiceOption(int resetTime, ChapterData? Chapter, string Tag) =>
        Chapter is null ? null : OptionsOn(Math.Clamp(resetTime, 0, Math.Max(Chapter.ResetTimes, 0)), Chapter, Tag)?.LastOrDefault();

    /// <returns>The list itself.</returns>
    public List<HistoryOptionAction>? GetHistoryChoiceOptions(int resetTime, ChapterData? Chapter, string Tag) =>
        Chapter is null ? null : OptionsOn(Math.Min(resetTime, Chapter.ResetTimes), Chapter, ANTLRUtility.ReplaceTagName(Tag));

    /// <summary>A paid option costs nothing again, whether it was picked then or not.</summary>
    private void OwnOption(string code, int chapterIndex, string optionTag, string letter)
    {
        if (GetChapterData(code, chapterIndex) is { } chapter
            && GetOrAdd(chapter.Options, optionTag, static tag => new OptionData { Label = tag }).Options.Add(letter))
            UpdateDirtyFlag(code);
    }

    private static List<HistoryOptionAction>? OptionsOn(int page, ChapterData chapter, string tag) =>
        chapter.HistoryAsset.GetValueOrDefault(page)?.HistoryOptionsDic.GetValueOrDefault(tag)?.Options;

    private static TValue GetOrAdd<TKey, TValue>(Dictionary<TKey, TValue> map, TKey key, Func<TKey, TValue> make) where TKey : notnull
    {
        if (!map.TryGetValue(key, out var value))
            map[key] = value = make(key);
        return value;
    }
}
