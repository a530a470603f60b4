using System.Diagnostics.CodeAnalysis;

namespace Quorvel.UserData;

// What characters wear and how they are called.
public sealed partial class PlayerDataManager
{
    /// <summary>The look holds for this chapter and those after it; its pieces belong to the character for the whole story.</summary>
    public void SaveClosetData(string? code, DetailStoryData storyData, ChapterData chapterData, string character,
        string? race, string? hair, string? outfit, string? attach, IReadOnlyCollection<string> accessories)
    {
        var look = GetOrAdd(chapterData.CurClosets, character, static name => new CurClosetData { Character = name });
        (look.CurRace, look.CurHair, look.CurOutfit, look.CurAttach, look.CurAccessories) = (race, hair, outfit, attach, [.. accessories]);

        var wardrobe = GetOrAdd(storyData.ChosenClosets, character, static name => new ChosenClosetData { Character = name });
        if (hair is not null)
            wardrobe.Hairs.Add(hair);
        if (outfit is not null)
            wardrobe.Outfits.Add(outfit);
        wardrobe.Accessories.UnionWith(accessories);
        UpdateDirtyFlag(code);
    }

    public bool TryGetCurClosetData(ChapterData? chapterData, string character, [NotNullWhen(true)] out CurClosetData? data)
    {
        data = chapterData?.CurClosets?.GetValueOrDefault(character);
        return data is not null;
    }

    /// <summary>Empty texts and an empty list for a character without a look.</summary>
    public void GetCharacterBodyData(
        ChapterData? chapterData, string character, out string race, out string hair, out string outfit, out List<string> accessories)
    {
        TryGetCurClosetData(chapterData, character, out var look);
        (race, hair, outfit) = (look?.CurRace ?? "", look?.CurHair ?? "", look?.CurOutfit ?? "");
        accessories = [.. look?.CurAccessories ?? []];
    }

    /// <summary>"A" for a character without a look.</summary>
    public bool TryGetCharacterRace(ChapterData? chapterData, string character, out string race)
    {
        var hasLook = TryGetCurClosetData(chapterData, StoryDirector.Instance.SDM.GetGenderCharacterName(character), out var look);
        race = hasLook ? look!.CurRace ?? "" : "A";
        return hasLook;
    }

    public bool HasOutfit(DetailStoryData storyData, string outfit, string character) =>
        !IsNullOrEmptyOrCharacterNotInClosetDic(storyData, outfit, character) && storyData.ChosenClosets[character].Outfits.Contains(outfit);

    public bool HasHair(DetailStoryData storyData, string hair, string character) =>
        !IsNullOrEmptyOrCharacterNotInClosetDic(storyData, hair, character) && storyData.ChosenClosets[character].Hairs.Contains(hair);

    public bool HasAccessory(DetailStoryData storyData, string accessory, string character) =>
        !IsNullOrEmptyOrCharacterNotInClosetDic(storyData, accessory, character)
        && storyData.ChosenClosets[character].Accessories?.Contains(accessory) == true;

    public bool IsNullOrEmptyOrCharacterNotInClosetDic(DetailStoryData storyData, string? cName, string? character) =>
        string.IsNullOrEmpty(cName) || string.IsNullOrEmpty(character) || !storyData.ChosenClosets.ContainsKey(character);

    /// <summary>As the player named the character, else the default of its gender, else its id.</summary>
    public string GetCustomName(DetailStoryData storyData, string charName)
    {
        if (storyData.CustomNames.TryGetValue(charName, out var name))
            return $"{name.FirstName} {name.LastName}".Trim();
        var director = StoryDirector.Instance;
        if (!director.SDM.TryGetCharacterGender(charName, out var gender))
            return charName.Trim();
        var character = director.StoryConfig!.GenderConfig.GetGenderChooseCharacter(charName)!;
        if (gender == "")
            gender = character.DefaultGender;
        return (gender == "M" ? character.DefaultName_Male : character.DefaultName_Female).Trim();
    }

    /// <summary>The whole name when the player left this part empty.</summary>
    public string GetFirstName(DetailStoryData? storyData, string charName) => GetPartOfName(storyData, charName, static name => name.FirstName);

    /// <summary>The whole name when this part is empty.</summary>
    public string GetLastName(DetailStoryData? storyData, string charName) => GetPartOfName(storyData, charName, static name => name.LastName);

    private string GetPartOfName(DetailStoryData? storyData, string charName, Func<CustomName, string?> part)
    {
        if (storyData is null)
            return "";
        if (!storyData.CustomNames.TryGetValue(charName, out var name))
            return charName;
        return part(name) is { Length: > 0 } given ? given : GetCustomName(storyData, charName);
    }
}
