using System.Diagnostics.CodeAnalysis;
using Quorvel.Config;

namespace Quorvel.UserData;

/// <summary>
/// What the reader has reached in the open story: position, choices, attributes, names, looks and items. Works on the records of the
/// player's documents, in place.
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

    private ChapterData OpenChapter => curChapter ?? throw new InvalidOperationException("No chapter has been selected.");

    /// <summary>Selects a chapter; the story's records must have been loaded.</summary>
    public void InitCurStoryChapter(string storyCode, int chapterIndex)
    {
        curBriefStory.Code = storyCode;
        if (!curDetailStory.Chapters.TryGetValue(chapterIndex, out curChapter))
            curDetailStory.Chapters[chapterIndex] = curChapter = new ChapterData { Index = chapterIndex };
    }

    /// <summary>Works on these records from now on.</summary>
    public void Use(BriefStoryData brief, DetailStoryData detail) => (curBriefStory, curDetailStory, curChapter) = (brief, detail, null);

    public void SetCurDetailStory(DetailStoryData detail) => curDetailStory = detail;

    public int GetChapterLineCount(int chapterIndex) => curBriefStory.ChapterLineCounts.GetValueOrDefault(chapterIndex);

    public void SetCurChapterLine(int line) => curBriefStory.ChapterLineCounts[OpenChapter.Index] = line;

    public void SetCurChapterIndex(int index) => curBriefStory.CurChapterIndex = index;

    public void IncrExecuteLineCount() => SetCurChapterLine(CurChapterLine + 1);

    public void ClearExecuteLineCount() => curBriefStory.ChapterLineCounts.Remove(OpenChapter.Index);

    public void IncrCurChapterIndex() => curBriefStory.CurChapterIndex++;

    public string? GetCurChapterContentMD5() => curChapter?.ContentMD5;

    public void SetCurChapterContentMD5(string md5)
    {
        if (curChapter is null)
            LogUtil.Error("[PlayerDataManager] Story CurChapter is NULL!");
        else
            curChapter.ContentMD5 = md5;
    }

    public void SaveLastPositionTag(string? positionTag) => OpenChapter.LastPositionTag = positionTag;

    /// <param name="changeTime">Seconds, added to what was read before.</param>
    public void SetReadDuration(long changeTime) => OpenChapter.ReadDuration += changeTime;

    public void AddReadTimes() => OpenChapter.ReadTimes++;

    public void SetChapterAdDisplayed() => OpenChapter.IsAdDisplayed = true;

    public void CompleteChapter(int index) => (curBriefStory.ChapterReadProgress ??= [])[index] = true;

    public bool IsCompleteChapter(int index) => curBriefStory.ChapterReadProgress?.GetValueOrDefault(index) ?? false;

    /// <param name="progress">0 = known but not gained.</param>
    public void AddOrSetStoryItem(StoryConfigItem configItem, int progress)
    {
        if (!curDetailStory.StoryItems.TryGetValue(configItem._id, out var item))
            curDetailStory.StoryItems[configItem._id] = item = new StoryItem { ItemId = configItem._id, ItemNew = progress > 0 ? 1 : 0 };
        item.ItemProgress = Math.Clamp(progress, 0, configItem._maxProgress);
    }

    public bool IsActiveStoryItem(string itemId) => curDetailStory.StoryItems.GetValueOrDefault(itemId)?.ItemProgress > 0;

    public int GetActiveStoryItemCount() => curDetailStory.StoryItems.Values.Count(item => item.ItemProgress > 0);

    // Choices. The tag of a choice keeps the letters of this reading in order, and all that were ever picked.

    /// <summary>Also true for a tag that only marks an addition as done.</summary>
    public bool HasOption(string optionTag) => GetCurOptions().ContainsKey(optionTag);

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
    public void SetOption(string? optionTag, string letter)
    {
        if (optionTag is null)
        {
            LogUtil.Error("PlayerDataManager.SetOption: Tag cannot be null");
            return;
        }
        if (!OpenChapter.Options.TryGetValue(optionTag, out var option))
            OpenChapter.Options[optionTag] = option = new OptionData { Label = optionTag };
        if (letter == "")
            return;
        option.Options.Add(letter);
        option.CurOption.Insert(GameCheat.isAddOptionFromBegin ? 0 : option.CurOption.Count, letter);
    }

    public void SetOptionList(string optionTag, List<string> optionList)
    {
        SetOption(optionTag, "");
        OpenChapter.Options[optionTag].CurOption = optionList;
    }

    public void DeleteOption(string optionTag) => OpenChapter.Options.Remove(optionTag);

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
            OpenChapter.Attributes[key] = entry = new AttributeData { Key = key };
        switch (value.ValType)
        {
            case AttributeValue.ValueType.Long: (entry.ValType, entry.LongVal) = (EValueType.Long, value.LongValue); break;
            case AttributeValue.ValueType.Bool: (entry.ValType, entry.BoolVal) = (EValueType.Bool, value.BoolValue); break;
            case AttributeValue.ValueType.String: (entry.ValType, entry.StrVal) = (EValueType.String, value.StrValue); break;
        }
        ReLoadAttribute(key);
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
        _ = entry + value;
        ReLoadAttribute(key);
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

    // Names and genders

    public void SetFirstNameCustom(string charName, string customName) => NameOf(charName).FirstName = customName;

    public void SetLastNameCustom(string charName, string customName) => NameOf(charName).LastName = customName;

    public void SetSameCharacterCustomName(string charName, string fromCharName)
    {
        if (!curDetailStory.CustomNames.TryGetValue(fromCharName, out var from))
            return;
        var name = NameOf(charName);
        (name.FirstName, name.LastName) = (from.FirstName, from.LastName);
    }

    /// <summary>As the reader named the character, else the default of its gender, else its id.</summary>
    public string GetCustomName(string charName)
    {
        if (curDetailStory.CustomNames.TryGetValue(charName, out var name))
            return $"{name.FirstName} {name.LastName}".Trim();
        if (!TryGetCharacterGender(charName, out var gender))
            return charName;
        var character = StoryDirector.Instance.StoryConfig!.GenderConfig.GetGenderChooseCharacter(charName)!;
        return (gender == "M" ? character.DefaultName_Male : character.DefaultName_Female).Trim();
    }

    /// <summary>The whole name when the reader left this part empty.</summary>
    public string GetFirstName(string charName) => GetPartOfName(charName, name => name.FirstName);

    /// <summary>Likewise.</summary>
    public string GetLastName(string charName) => GetPartOfName(charName, name => name.LastName);

    public void SetGenderChoice(string name, string sex) => GenderChoices[name] = new GenderChoice { Name = name, Gender = sex };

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

    // Looks

    public void SaveClosetData(string character, string? race, string? hair, string? outfit, string? attach, IReadOnlyCollection<string> accessories) { }

    public Dictionary<string, CurClosetData>? GetAllCurClosetData() => curChapter?.CurClosets;

    public bool TryGetCurClosetData(string character, [NotNullWhen(true)] out CurClosetData? data) =>
        OpenChapter.CurClosets.TryGetValue(GetGenderCharacterName(character), out data);

    public bool HasClosetDataEntry() => OpenChapter.CurClosets.Count > 0;

    public bool HasOutfit(string outfit, string character) => false;

    public bool HasHair(string hair, string character) => false;

    public bool HasAccessory(string accessory, string character) => false;

    public bool TryGetCharacterRace(string character, [NotNullWhen(true)] out string? race) =>
        (race = TryGetCurClosetData(character, out var data) ? data.CurRace : null) is not null;

    /// <summary>The face that the character wears in this chapter.</summary>
    public string GetCharRace(string charName) => TryGetCharacterRace(charName, out var race) ? race : "";

    // Beginning anew

    /// <summary>Letters once picked stay paid for, and additions stay done.</summary>
    public void RestartChapter(string storyCode, int chapterIndex, bool isSave)
    {
        if (!curDetailStory.Chapters.TryGetValue(chapterIndex, out var chapter))
            return;
        curBriefStory.ChapterLineCounts.Remove(chapterIndex);
        chapter.ReadDuration = 0;
        chapter.LastPositionTag = null;
        chapter.AcquiredItems.Clear();
        chapter.Cleared = true;
        chapter.ResetTimes++;
        chapter.ReadTimes++;
        foreach (var option in chapter.Options.Values)
            option.CurOption.Clear();
    }

    /// <returns>The chapter that begins anew.</returns>
    public int RestartLastChapter(string code, bool isSave) => CurChapterIndex;

    public void ResetChapter(string code, int index, bool isSave) { }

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

    private string GetPartOfName(string charName, Func<CustomName, string?> part) =>
        !curDetailStory.CustomNames.TryGetValue(charName, out var name) ? charName
        : part(name) is { Length: > 0 } given ? given
        : GetCustomName(charName);

    private CustomName NameOf(string charName)
    {
        if (!curDetailStory.CustomNames.TryGetValue(charName, out var name))
            curDetailStory.CustomNames[charName] = name = new CustomName();
        return name;
    }
}
