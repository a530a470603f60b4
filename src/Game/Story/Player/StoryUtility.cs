using System.Text.RegularExpressions;
using Quorvel;
using Quorvel.Config.Remote;
using Quorvel.UI;
using Quorvel.UserData;
using static CharacterRuntimeConstants;

/// <summary>What lines, player and story views share.</summary>
public static partial class StoryUtility
{
    private static readonly Dictionary<string, ZoomType> LookPartToZoomType = new()
    {
        [Face] = ZoomType.RaceChoice,
        [Hair] = ZoomType.HairChoice,
        [Outfit] = ZoomType.OutfitChoice,
        [Multi] = ZoomType.MultiChoice,
        [WholeBody] = ZoomType.WholeBodyChoice,
        [Pet] = ZoomType.OutfitChoice,
    };

    private static StoryDirector Director => StoryDirector.Instance;

    /// <summary>Whose clothes belong to the reader: a woman's and a man's are kept apart.</summary>
    private static string Wearer => Director.SDM.GetGenderCharacterName(CommandConstants.MC);

    /// <summary>The character of this chapter whom the reader is closest to; empty when there is none.</summary>
    public static string GetIntimacyLeader()
    {
        var (leader, most) = ("", 0L);
        if (!Director.SDM.CurChapterExists)
            return leader;
        var attributes = Director.SDM.GetChapterAttributes();
        foreach (var character in Director.ChapterConfig?._ChapterData ?? [])
            if (attributes.TryGetValue(character._name, out var attribute) && attribute.LongVal > most)
                (leader, most) = (character._name, attribute.LongVal);
        return leader;
    }

    /// <summary>A missing attribute is empty.</summary>
    public static string GetStringAttribute(string key)
    {
        if (StoryDirector.Instance.SDM.TryGetAttributeValue(key, out var value))
            return value.ToString();
        ReportUnset(key);
        return "";
    }

    /// <summary>A missing attribute is 0.</summary>
    public static long GetLongAttribute(string key)
    {
        if (StoryDirector.Instance.SDM.TryGetAttributeValue(key, out var value))
            return value.LongValue;
        ReportUnset(key);
        return 0;
    }

    private static void ReportUnset(string key) => ScriptFaults.ReportHere("Does not contain attribute " + key,
        $"{key} is asked for before it is set. Write \"*SetAttribute {key} 0 #Attr_{Director.StoryCode}_{key}\" above, where every reader comes by.");

    /// <summary>Keeps what the character wears now for the chapters to come.</summary>
    public static void SaveClosetData(string charName)
    {
        if (StoryDisplayManager.Instance.CharManager.GetAppearanceData(charName) is { } look)
            StoryDirector.Instance.SDM.SaveClosetData(look.CharacterName, look.CurFace, look.CurHair, look.CurOutfit,
                look.CurAttach == "None" ? null : look.CurAttach, look.CurAccessory);
    }

    /// <summary>The main character owns everything that the option puts on.</summary>
    public static bool IsAllInCloset(LineOption option) =>
        Director.SDM.HasHair(option.Hair ?? "", Wearer) && Director.SDM.HasOutfit(option.Outfit ?? "", Wearer);

    /// <summary>Faces are never owned.</summary>
    public static bool IsInCloset(string lookPart, string fileName)
    {
        switch (lookPart)
        {
            case Hair: return Director.SDM.HasHair(fileName, Wearer);
            case Outfit: return Director.SDM.HasOutfit(fileName, Wearer);
            case Accessory: return Director.SDM.HasAccessory(fileName, Wearer);
            case Face: return false;
            default:
                LogUtil.Error("Closet only stores hair, outfit, or face, you are checking: " + lookPart);
                return false;
        }
    }

    public static CharacterBody TransferBody(string lookPart)
    {
        switch (lookPart)
        {
            case Face: return CharacterBody.Face;
            case Hair: return CharacterBody.Hair;
            case Outfit: return CharacterBody.Outfit;
            case Accessory: return CharacterBody.Accessory;
            default:
                LogUtil.Warning("TransferBody Default: LookPart is " + lookPart);
                return CharacterBody.Suit;
        }
    }

    public static ZoomType GetZoomType(string lookPart)
    {
        if (LookPartToZoomType.TryGetValue(lookPart, out var type))
            return type;
        LogUtil.Error("LookPart is not supported: " + lookPart);
        return ZoomType.RaceChoice;
    }

    /// <summary>Every chapter that is out has been read.</summary>
    public static bool HasReachedEndOfCurStoryVersion(int chapterIndex) =>
        chapterIndex >= GameConfigManager.Instance.GetTotalUpdatedChapterCount(Director.StoryCode);

    /// <param name="trueCost">What would be paid; 0 for what is free.</param>
    public static bool HasEnoughCostItem(string costType, int costCount, out int trueCost)
    {
        trueCost = 0;
        if (costType is "" or CommandConstants.DEFAULT)
            return true;
        if (costType == CommandConstants.DIAMOND)
            return PlayerDataManager.Instance.HasEnoughDiamond(costCount, out trueCost);
        LogUtil.Error($"[StoryUtility] Choices can't cost {costType}: this one can't be taken");
        return false;
    }

    /// <summary>What the reader would pay in diamonds, written like the balance beside it.</summary>
    public static string PriceOf(int costCount) => CountText.Of(PlayerDataManager.Instance.GetTrueCost(costCount));

    /// <summary>Says why something is locked.</summary>
    public static void ShowLockTip(string tipLocalizedId)
    {
        if (tipLocalizedId != "")
            UITipCache.Instance.AddTipsDict(TextOf(tipLocalizedId), asItIs: true);
        AurivoxAudioManager.Instance.PlayClick();
    }

    /// <summary>A story's text in the reader's language, with the names that the reader gave.</summary>
    public static void SetTextLocalization(UITextLocalization label, string text)
    {
        label.AsItIs = false;
        label.text = text;
        // As words, so that they stay when the label shows again.
        label.ShowWords(ANTLRUtility.InsertCustomAttributes(label.GetTranslateText(text)) ?? "");
    }

    /// <summary>1999 is "1.9K": never more than there are.</summary>
    public static string CalculateNumberToString(long number) => CountText.Short(number);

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

    /// <summary>The same with the names that the reader gave.</summary>
    public static string TextOf(string localizeId) => localizeId == "" ? "" : ANTLRUtility.InsertCustomAttributes(GetStoryDialog(localizeId)) ?? "";

    /// <summary>For who calls or writes as somebody unknown, without any name.</summary>
    public static string UnknownName => DataEntityManager.Instance.TranslateText("PHONE_UNKNOWN");

    public static string GetLocalizedString(string text) => text;

    /// <summary>The option costs diamonds, and nothing has made it the reader's yet.</summary>
    public static bool MustPay(LineOption option, string choiceTag) => option.CostType == CommandConstants.DIAMOND
        && !StoryDirector.Instance.SDM.IsOptionsChosenBefore(choiceTag, option.ChoiceLetter!) && !ANTLRUtility.HasMetFreeCondition(option);

    [GeneratedRegex("<emoji_([0-9]+)>")]
    private static partial Regex Emoji();
}
