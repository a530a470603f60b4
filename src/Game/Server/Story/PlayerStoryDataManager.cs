using System.Diagnostics.CodeAnalysis;
using Quorvel.Config.Remote;

namespace Quorvel.UserData;

/// <summary>
/// What the reader has reached in the open story: position, choices, attributes, names, looks and items. Works on the records of the
/// player's documents, in place, and marks them; only the totals of the attributes are its own. Lives as long as the story director.
/// </summary>
public sealed class PlayerStoryDataManager
{
    private readonly Dictionary<string, OptionData> tempOptions = [];
    private readonly Dictionary<string, AttributeData> curAttributes = [];
    private BriefStoryData curBriefStory = new();
    private DetailStoryData curDetailStory = new();
    private ChapterData? curChapter;
    private bool isInFastComplete;

    public int CurChapterIndex => curBriefStory.CurChapterIndex;

    public int CurScriptVersion => curBriefStory.CurScriptVersion;

    public ChapterData? CurChapter => curChapter;

    public bool CurChapterExists => curChapter is not null;

    public int CurChapterReadTimes => curChapter?.ReadTimes ?? 0;

    /// <summary>Seconds.</summary>
    public long CurChapterReadDuration => curChapter?.ReadDuration ?? 0;

    public string? CurChapterLastPositionTag => curChapter?.LastPositionTag;

    public bool IsChapterAdDisplayed => curChapter?.IsAdDisplayed ?? false;

    /// <summary>Lines executed so far.</summary>
    public int CurChapterLine => GetChapterLineCount(OpenChapter.Index);

    public Dictionary<string, GenderChoice> GenderChoices => curDetailStory.GenderChoices;

    private static PlayerDataManager Player => PlayerDataManager.Instance;

    private string? Code => curBriefStory.Code;

    private ChapterData OpenChapter => curChapter ?? throw new InvalidOperationException("No chapter has been selected.");

    /// <summary>Selects a chapter. The details of a story that was read before should have been fetched: another device may have been there.</summary>
    public void InitCurStoryChapter(string storyCode, int chapterIndex)
    {
        Player.InitStory(storyCode);
        curBriefStory = Player.GetStoryBrief(storyCode) ?? throw new ArgumentException("A story needs a code.", nameof(storyCode));
        curDetailStory = Player.GetStoryDetail(storyCode) ?? Player.RecallStoryDetail(storyCode);
        var action = ChapterClosetLogic.OnEnterChapter(
            curDetailStory.Chapters, chapterIndex, GetChapterLineCount(chapterIndex), curBriefStory.HasInheritedData, out var copiedFrom);
        if (action != ChapterEnterAction.Resume)
            PlayerDataManager.LogClosetCarryOver(storyCode, chapterIndex, copiedFrom);
        curChapter = curDetailStory.Chapters[chapterIndex];
        UpdateDirtyFlag(withMain: true);
    }

    public void SetCurDetailStory(DetailStoryData detail) => curDetailStory = detail;

    public int GetChapterLineCount(int chapterIndex) => curBriefStory.ChapterLineCounts.GetValueOrDefault(chapterIndex);

    public void SetCurChapterLine(int line) => Player.SetChapterLine(curBriefStory, OpenChapter.Index, line);

    public void SetCurChapterIndex(int index) => Player.SetCurChapterIndex(curBriefStory, index);

    public void IncrExecuteLineCount() => Player.IncrementExecuteLineCount(curBriefStory, OpenChapter.Index);

    public void ClearExecuteLineCount() => Player.ClearExecuteLineCount(curBriefStory, OpenChapter.Index);

    public void IncrCurChapterIndex() => Player.IncrCurChapterIndex(curBriefStory);

    public string? GetCurChapterContentMD5() => Player.GetChapterContentMD5(curChapter);

    public void SetCurChapterContentMD5(string md5)
    {
        if (curChapter is null)
        {
            LogUtil.Error("[PlayerDataManager] Story CurChapter is NULL!");
            return;
        }
        curChapter.ContentMD5 = md5;
        UpdateDirtyFlag();
    }

    public void SaveLastPositionTag(string? positionTag)
    {
        OpenChapter.LastPositionTag = positionTag;
        UpdateDirtyFlag();
    }

    /// <param name="changeTime">Seconds, added to what was read before.</param>
    public void SetReadDuration(long changeTime) => Player.SetReadDuration(Code, curChapter, changeTime);

    public void AddReadTimes() => Player.AddReadTimes(Code, curChapter);

    public void SetChapterAdDisplayed() => OpenChapter.IsAdDisplayed = true;

    /// <summary>The chapter's completion reward has been booked.</summary>
    public void CompleteChapter(int index)
    {
        (curBriefStory.ChapterReadProgress ??= [])[index] = true;
        Player.UpdateDirtyFlag();
        AnalyticsUtility.UpdateBookProperties();
    }

    public bool IsCompleteChapter(int index) => curBriefStory.ChapterReadProgress?.GetValueOrDefault(index) ?? false;

    /// <param name="progress">0 = known but not gained.</param>
    public void AddOrSetStoryItem(StoryConfigItem configItem, int progress) =>
        Player.AddOrSetStoryItem(Code, curDetailStory, OpenChapter, configItem, progress);

    public bool IsActiveStoryItem(string itemId) => Player.IsActiveStoryItem(Code ?? "", itemId);

    public int GetActiveStoryItemCount() => Player.GetActiveStoryItemCount(Code ?? "").Active;

    // Choices. The tag of a choice keeps the letters of this reading in order, and all that were ever picked.

    /// <summary>Also true for a tag that only marks an addition as done.</summary>
    public bool HasOption(string optionTag) => GetCurOptions().ContainsKey(optionTag);

    /// <summary>In any reading: it costs nothing again.</summary>
    public bool IsOptionsChosenBefore(string optionTag, string letter) =>
        GetCurOptions().TryGetValue(optionTag, out var option) && option.Options.Contains(letter);

    /// <summary>The letter picked last, or empty.</summary>
    public string GetOption(string optionTag, bool bMax = false) => GetOptionList(optionTag)?[^1] ?? "";

    /// <summary>The list itself; null when nothing was picked.</summary>
    public List<string>? GetOptionList(string optionTag) =>
        GetCurOptions().TryGetValue(optionTag, out var option) && option.CurOption.Count > 0 ? option.CurOption : null;

    public Dictionary<string, OptionData> GetCurOptions() => isInFastComplete ? tempOptions : OpenChapter.Options;

    /// <param name="index">The how manieth visit of the tag, counted from 0.</param>
    /// <returns>The letter picked then, or empty.</returns>
    public string GetOptionInFastComplete(string optionTag, int index)
    {
        if (GetOptionList(optionTag) is not { } letters || index >= letters.Count)
            return "";
        var letter = letters[index];
        if (isInFastComplete)
            SetOption(optionTag, letter);
        return letter;
    }

    /// <param name="letter">Empty only marks the tag.</param>
    public void SetOption(string? optionTag, string letter) => Player.SetOption(Code, OpenChapter, optionTag, letter);

    /// <param name="optionList">Kept, not copied.</param>
    public void SetOptionList(string optionTag, List<string> optionList) => Player.SetOptionList(Code, OpenChapter, optionTag, optionList);

    public void DeleteOption(string optionTag) => Player.DeleteOption(Code, OpenChapter, optionTag);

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
        if (!HasOption(tag))
            ActivitiesManager.Instance.TriggeActivityTask(
                isPaid ? ActivityTaskTriggerType.ChoicePaymentOption : ActivityTaskTriggerType.ChoiceFreeOption, targetObject);
        if (!IsOptionsChosenBefore(tag, option.ChoiceLetter!))
            TaskManager.TriggerTask(new ChoiceOptionTaskEvent(isPaid ? ChooseType.Consume : ChooseType.Free));
    }

    // Attributes. Each chapter keeps what it added; the story's values are the sum of its chapters up to the open one.

    public void InitCurrentChapterAttributes(string storyCode, int chapterIndex)
    {
        curAttributes.Clear();
        foreach (var key in Chapters(chapterIndex).SelectMany(chapter => chapter.Attributes.Keys).ToHashSet())
            AddUp(key, chapterIndex);
    }

    public void ReLoadAttribute(string key) => AddUp(key, OpenChapter.Index);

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

    /// <summary>Once a tag, also over restarts of the chapter.</summary>
    public void AddAttribute(string key, string optionTag, AttributeValue value)
    {
        if (HasOption(optionTag))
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

    /// <summary>Only for the qualities that are followed.</summary>
    public void AddIntimacyEventTracking(string key, AttributeValue value)
    {
        if (value.AttributeType != AttributeType.None && value.IsLong)
            AnalyticsUtility.Intimacy(key, Code, value.AttributeType.ToString(), (int)value.LongValue, curBriefStory.CurChapterIndex);
    }

    // Names and genders

    public void SetFirstNameCustom(string charName, string customName)
    {
        NameOf(charName).FirstName = customName;
        UpdateDirtyFlag();
    }

    public void SetLastNameCustom(string charName, string customName)
    {
        NameOf(charName).LastName = customName;
        UpdateDirtyFlag();
    }

    public void SetSameCharacterCustomName(string charName, string fromCharName)
    {
        if (!curDetailStory.CustomNames.TryGetValue(fromCharName, out var from))
            return;
        var name = NameOf(charName);
        (name.FirstName, name.LastName) = (from.FirstName, from.LastName);
        UpdateDirtyFlag();
    }

    /// <summary>As the reader named the character, else the default of its gender, else its id.</summary>
    public string GetCustomName(string charName) => Player.GetCustomName(curDetailStory, charName);

    /// <summary>The whole name when the reader left this part empty.</summary>
    public string GetFirstName(string charName) => Player.GetFirstName(curDetailStory, charName);

    /// <summary>Likewise.</summary>
    public string GetLastName(string charName) => Player.GetLastName(curDetailStory, charName);

    public void SetGenderChoice(string name, string sex)
    {
        GenderChoices[name] = new GenderChoice { Name = name, Gender = sex };
        UpdateDirtyFlag();
    }

    public bool GenderContians(string name) => GenderChoices.ContainsKey(name);

    /// <summary>"M" or "F"; empty for a character without that choice.</summary>
    public string GetGenderChoice(string name)
    {
        if (!TryGetCharacterGender(name, out var gender))
            LogUtil.Error("[PlayerDataManager] Character " + name + " can't choose gender!");
        return gender;
    }

    public bool TryGetCharacterGender(string name, out string gender)
    {
        gender = "";
        if (StoryDirector.Instance.StoryConfig is not { CanChooseGender: true } config
            || config.GenderConfig.GetGenderChooseCharacter(name) is not { } character)
            return false;
        gender = GenderChoices.GetValueOrDefault(name)?.Gender ?? character.DefaultGender;
        return true;
    }

    /// <summary>The name under which the character's looks are kept.</summary>
    public string GetGenderCharacterName(string name) => TryGetCharacterGender(name, out var gender) ? name + "_" + gender : name;

    // Looks. Characters go by the names under which their looks are kept.

    public void SaveClosetData(string character, string? race, string? hair, string? outfit, string? attach, IReadOnlyCollection<string> accessories) =>
        Player.SaveClosetData(Code, curDetailStory, OpenChapter, character, race, hair, outfit, attach, accessories);

    public Dictionary<string, CurClosetData>? GetAllCurClosetData() => curChapter?.CurClosets;

    public bool TryGetCurClosetData(string character, [NotNullWhen(true)] out CurClosetData? data) =>
        Player.TryGetCurClosetData(curChapter, character, out data);

    public bool HasClosetDataEntry() => OpenChapter.CurClosets.Count > 0;

    /// <summary>Empty texts and an empty list for a character without a look.</summary>
    public void GetCharacterBodyData(string character, out string race, out string hair, out string outfit, out List<string> accessories) =>
        Player.GetCharacterBodyData(curChapter, character, out race, out hair, out outfit, out accessories);

    public bool HasOutfit(string outfit, string character) => Player.HasOutfit(curDetailStory, outfit, character);

    public bool HasHair(string hair, string character) => Player.HasHair(curDetailStory, hair, character);

    public bool HasAccessory(string accessory, string character) => Player.HasAccessory(curDetailStory, accessory, character);

    /// <param name="character">The name that scripts use.</param>
    /// <param name="race">"A" for a character without a look.</param>
    public bool TryGetCharacterRace(string character, out string race) => Player.TryGetCharacterRace(curChapter, character, out race);

    /// <summary>The face that the character wears in this chapter, else its usual one.</summary>
    /// <param name="charName">The name that scripts use.</param>
    public string GetCharRace(string charName) =>
        TryGetCharacterRace(charName, out var race) ? race : LegacyCharacterConfigSettings.LoadComponents(StoryDirector.Instance.StoryCode, charName)?.defaultRace ?? "";

    // Beginning anew

    public void RestartChapter(string storyCode, int chapterIndex, bool isSave) =>
        Player.PostRestartChapter(storyCode, BackToLastChapter(storyCode, chapterIndex), isSave);

    /// <returns>The chapter that begins anew.</returns>
    public int RestartLastChapter(string code, bool isSave)
    {
        if (Player.GetStoryBrief(code) is not { } brief)
            return 1;
        brief.CurChapterIndex = Math.Max(brief.CurChapterIndex - 1, 1);
        var restarted = brief.CurChapterIndex;
        RestartChapter(code, restarted, isSave);
        return restarted;
    }

    /// <summary>For a developer's jump, which ends with <see cref="OptionsSetDefault"/>.</summary>
    public void ResetChapter(string code, int index, bool isSave)
    {
        index = BackToLastChapter(code, index);
        Player.PostResetChapter(code, index, isSave);
        InitCurrentChapterAttributes(code, index);
        OptionsSetFastComplete();
        UpdateDirtyFlag(withMain: true);
    }

    /// <summary>Who has read all that is out stands behind the last chapter.</summary>
    private int BackToLastChapter(string storyCode, int chapterIndex)
    {
        var last = GameConfigManager.Instance.GetTotalUpdatedChapterCount(storyCode);
        if (last < 1 || chapterIndex <= last || Player.GetStoryBrief(storyCode) is not { } brief)
            return chapterIndex;
        curBriefStory = brief;
        return brief.CurChapterIndex = last;
    }

    private void UpdateDirtyFlag(bool withMain = false)
    {
        Player.UpdateDirtyFlag(Code);
        if (withMain)
            Player.UpdateDirtyFlag();
    }

    private IEnumerable<ChapterData> Chapters(int last) =>
        Enumerable.Range(1, Math.Max(last, 0)).Select(index => curDetailStory.Chapters.GetValueOrDefault(index)).OfType<ChapterData>();

    private void AddUp(string key, int lastChapter)
    {
        curAttributes.Remove(key);
        foreach (var chapter in Chapters(lastChapter))
        {
            if (!chapter.Attributes.TryGetValue(key, out var added))
                continue;
            if (curAttributes.TryGetValue(key, out var total))
                _ = total + added;
            else
                curAttributes[key] = new AttributeData(added);
        }
    }

    private CustomName NameOf(string charName)
    {
        if (!curDetailStory.CustomNames.TryGetValue(charName, out var name))
            curDetailStory.CustomNames[charName] = name = new CustomName();
        return name;
    }
}
