using System.Text.RegularExpressions;
using Quorvel;

/// <summary>What lines, player and story views share.</summary>
public static partial class StoryUtility
{
    public static void TrackTagEvent(string? tag) { }

    public static void TrackTagEvent(LineTag line) { }

    public static void TrackEventStoryScriptTag(LineTag line) { }

    /// <summary>Missing ones are empty.</summary>
    public static string GetStringAttribute(string key)
    {
        if (StoryDirector.Instance.SDM.TryGetAttributeValue(key, out var value))
            return value.ToString();
        LogUtil.Error("Does not contain attribute " + key);
        return "";
    }

    /// <summary>Missing ones are 0.</summary>
    public static long GetLongAttribute(string key)
    {
        if (StoryDirector.Instance.SDM.TryGetAttributeValue(key, out var value))
            return value.LongValue;
        LogUtil.Error("Does not contain attribute " + key);
        return 0;
    }

    /// <summary>Keeps what the character wears now for the chapters to come.</summary>
    public static void SaveClosetData(string charName)
    {
        if (StoryDisplayManager.Instance.CharManager.GetAppearanceData(charName) is { } look)
            StoryDirector.Instance.SDM.SaveClosetData(look.CharacterName, look.CurFace, look.CurHair, look.CurOutfit,
                look.CurAttach == "None" ? null : look.CurAttach, look.CurAccessory);
    }

    /// <summary>"A" is 0.</summary>
    public static int ConvertChoiceLetterToIndex(string letter)
    {
        if (letter.Length == 1)
            return char.ToUpperInvariant(letter[0]) - 'A';
        LogUtil.Error("Letter must be a single character : " + letter);
        return 0;
    }

    public static string ConvertIndexToChoiceLetter(int index) => ((char)('A' + index)).ToString();

    /// <summary>The text in the reader's language, with emoji as labels show them.</summary>
    public static string GetStoryDialog(string localizeId) =>
        Emoji().Replace(DataEntityManager.Instance.TranslateStoryText(localizeId), "<sprite name=emoji_$1>");

    public static string GetLocalizedString(string text) => text;

    [GeneratedRegex("<emoji_([0-9]+)>")]
    private static partial Regex Emoji();
}
