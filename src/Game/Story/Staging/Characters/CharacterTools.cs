using System.Text.RegularExpressions;
using Quorvel;

/// <summary>Who looks like whom, and which picture of a character a telephone shows.</summary>
public static class CharacterTools
{
    private static StoryDirector Director => StoryDirector.Instance;

    /// <param name="samples">Names with commas between them.</param>
    public static bool MatchName(string name, string? samples) => Entries(samples).Contains(name);

    /// <summary>Some characters are named after the one whose colours they take.</summary>
    public static bool MatchColour(string name, out string fromName)
    {
        var pattern = Entries(GlobalSettings.Current.samplesToMatchColour).FirstOrDefault(pattern => Regex.IsMatch(name, pattern));
        fromName = pattern is null ? "" : name.Replace("-" + pattern, "");
        return pattern is not null;
    }

    public static string MatchColourDefaultHair(string race) => race + CharacterRuntimeConstants.Default;

    /// <summary>As the reader chose it, for the character or for the one it takes after; else empty.</summary>
    public static string CheckAndAdoptRace(string name)
    {
        if (Director.SDM.TryGetCharacterRace(name, out var race))
            return race;
        return Director.StoryConfig is { } config && (MatchName(name, config.SamplesToMatchMC) || MatchName(name, config.RaceAndHairToMatchMC))
            && Director.SDM.TryGetCharacterRace(CommandConstants.MC, out race)
            ? race
            : "";
    }

    /// <summary>Empty for characters without that choice.</summary>
    public static string CheckAndAdoptGender(string name) => Director.SDM.TryGetCharacterGender(name, out var gender) ? gender : "";

    /// <summary>Empty, with a line in the log, for a character without a figure.</summary>
    public static string GetAvatarName(string name) => GetAvatarCustomName(name, name, CrossType.CrossAll);

    /// <summary>The picture that tells most of what the reader chose: "MC_F_W", else "MC_F", else "MC".</summary>
    public static Sprite? GetAvatarImage(string name)
    {
        var picture = GetAvatarName(name);
        while (picture.Length > name.Length && !ResourcesAsset.Has<Sprite>(PathOf(picture)))
            picture = picture[..picture.LastIndexOf('_')];
        return ResourcesAsset.Load<Sprite>(PathOf(picture));

        static string PathOf(string picture) => ResourcesRoute.ChatAvatarSprite(Director.StoryCode, picture);
    }

    /// <param name="type">What the picture depends on. The skin counts whenever there is anything but <see cref="CrossType.Empty"/>.</param>
    public static string GetAvatarCustomName(string avatarName, string charName, CrossType type)
    {
        if (type == CrossType.Empty || Director.StoryConfig?.IgnoreCheckCharacter.Contains(charName) == true)
            return avatarName;
        if (LegacyCharacterConfigSettings.LoadComponents(Director.StoryCode, charName) is not { } components)
        {
            LogUtil.Error($"GetAvatarName is null {Director.StoryCode} {charName}");
            return "";
        }
        if (Director.NeedGenderChoose(type) && CheckAndAdoptGender(charName) is { Length: > 0 } gender)
            avatarName += "_" + gender;
        if (components.raceArray.Length < 2)
            return avatarName;
        return avatarName + "_" + (CheckAndAdoptRace(charName) is { Length: > 0 } race ? race : components.defaultRace);
    }

    private static string[] Entries(string? samples) => (samples ?? "").Split(',', StringSplitOptions.RemoveEmptyEntries);
}
