using System.Diagnostics.CodeAnalysis;

namespace Quorvel.UserData;

// How characters are called, whether they are women or men, and what they wear.
public sealed partial class PlayerStoryDataManager
{
    public Dictionary<string, GenderChoice> GenderChoices => curDetailStory.GenderChoices;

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

    /// <summary>The whole name when this part is empty.</summary>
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

    // Looks. Characters go by the names under which these are kept.

    public void SaveClosetData(string character, string? race, string? hair, string? outfit, string? attach, IReadOnlyCollection<string> accessories) =>
        Player.SaveClosetData(Code, curDetailStory, OpenChapter, character, race, hair, outfit, attach, accessories);

    public Dictionary<string, CurClosetData>? GetAllCurClosetData() => curChapter?.CurClosets;

    public bool TryGetCurClosetData(string character, [NotNullWhen(true)] out CurClosetData? data) =>
        Player.TryGetCurClosetData(curChapter, character, out data);

    /// <summary>Dresses everybody as the chapter began.</summary>
    /// <returns>What they wore; null when they stay as they are, since nobody knows that beginning any more.</returns>
    public Dictionary<string, CurClosetData>? TakeBackChapterLooks()
    {
        if (OpenChapter.Index == 1 && curBriefStory.HasInheritedData)
            return null;
        var looks = OpenChapter.CurClosets;
        ChapterClosetLogic.CarryOver(curDetailStory.Chapters, OpenChapter.Index);
        return looks;
    }

    /// <returns>Those who wore something else until now.</returns>
    public List<string> PutBackChapterLooks(Dictionary<string, CurClosetData> looks)
    {
        var changed = looks.Where(left => !TryGetCurClosetData(left.Key, out var look) || !left.Value.IsSame(look)).ToList();
        foreach (var (character, look) in changed)
            OpenChapter.CurClosets[character] = look;
        return changed.ConvertAll(static left => left.Key);
    }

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
    public string GetCharRace(string charName)
    {
        if (TryGetCharacterRace(charName, out var race))
            return race;
        return LegacyCharacterConfigSettings.LoadComponents(StoryDirector.Instance.StoryCode, charName)?.defaultRace ?? "";
    }

    private CustomName NameOf(string charName)
    {
        if (!curDetailStory.CustomNames.TryGetValue(charName, out var name))
            curDetailStory.CustomNames[charName] = name = new CustomName();
        return name;
    }
}
