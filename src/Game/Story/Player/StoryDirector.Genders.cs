// What the open story makes of the genders and faces that its reader chose.
public sealed partial class StoryDirector
{
    public bool CanChooseGender => StoryConfig?.CanChooseGender ?? false;

    public bool IsGenderChooseCharacter(string name) =>
        CanChooseGender && StoryConfig!.GenderConfig.ContainsGenderChooseCharacter(name);

    /// <summary>The gender that the reader chose; the name itself in stories without that choice.</summary>
    public string GetCharacterGender(string charName) => CanChooseGender ? SDM.GetGenderChoice(charName) : charName;

    public bool NeedGenderChoose(CrossType type) => type is CrossType.CrossGender or CrossType.CrossAll;

    /// <summary>The picture of an item as it fits the character's face, and gender where the reader chooses it.</summary>
    public string SexChooseItem(string itemName, CrossType type, string charName)
    {
        if (type == CrossType.Empty || StoryConfig is null || charName == "")
            return itemName;
        if (!NeedGenderChoose(type) || !CanChooseGender)
            return $"{itemName}_{SDM.GetCharRace(charName)}";
        var name = $"{itemName}_{SDM.GetGenderChoice(charName)}";
        return StoryDisplayManager.Instance.CharManager.GetFaces(charName).Count < 2 ? name : $"{name}_{SDM.GetCharRace(charName)}";
    }

    /// <summary>A clip or moving background as it fits the first character's gender.</summary>
    public string SexChooseAnim(string animName, CrossType type, string? charName1, string? charName2) =>
        NeedGenderChoose(type) && CanChooseGender && charName1 is not null ? $"{animName}_{SDM.GetGenderChoice(charName1)}" : animName;

    public string SexChooseAvatar(string avatar, string charName) =>
        IsGenderChooseCharacter(charName) ? $"{avatar}_{SDM.GetGenderChoice(charName)}" : avatar;
}
