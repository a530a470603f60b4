using System.Globalization;
using System.Text.RegularExpressions;
using Quorvel;
using Quorvel.Config.Remote;
using Quorvel.UI;
using Quorvel.UserData;

/// <summary>What lines, player and story views share.</summary>
public static partial class StoryUtility
{
    private static readonly Dictionary<string, ZoomType> LookPartToZoomType = new()
    {
        ["face"] = ZoomType.RaceChoice,
        ["hair"] = ZoomType.HairChoice,
        ["outfit"] = ZoomType.OutfitChoice,
        ["multi"] = ZoomType.MultiChoice,
        ["wholebody"] = ZoomType.WholeBodyChoice,
        ["pet"] = ZoomType.OutfitChoice,
    };

    private static StoryDirector Director => StoryDirector.Instance;

    private static int ReadTimes => PlayerDataManager.Instance.GetReadTimes(Director.StoryCode, Director.ChapterIndex);

    public static void TrackEventStoryChapterProgress() =>
        AnalyticsUtility.StoryChapterProgress(Director.StoryCode, GetIntimacyLeader(), Director.ChapterIndex, ReadTimes, Director.ScriptVersion);

    /// <summary>Also tells when it was the last chapter of a finished story.</summary>
    public static void TrackEventStoryChapterDone()
    {
        var (code, chapter) = (Director.StoryCode, Director.ChapterIndex);
        var total = GameConfigManager.Instance.GetTotalUpdatedChapterCount(code);
        AnalyticsUtility.StoryChapterDone(code, GetIntimacyLeader(), chapter, total, ReadTimes, Director.ScriptVersion);
        if (GameConfigManager.Instance.GetStoryData(code) is { Updating: false, Chapters: { } chapters } && chapters.Length < chapter + 1)
            AnalyticsUtility.StoryDone(code, ReadTimes < 2, total, chapter);
    }

    public static void TrackTagEvent(string? tag)
    {
        Director.SDM.GetCharacterBodyData(CommandConstants.MC, out var face, out var hair, out var outfit, out var accessories);
        AnalyticsUtility.StoryTag(tag ?? "", Director.StoryCode, Director.ChapterIndex, face, hair, outfit, accessories, Director.ScriptVersion);
    }

    public static void TrackTagEvent(LineTag line) => TrackTagEvent(line.Tag);

    public static void TrackEventStoryScriptTag(LineTag line) =>
        AnalyticsUtility.StoryScriptTag(Director.StoryCode, line.Tag ?? "", Director.ChapterIndex, Director.ScriptVersion);

    // What the reader chose. Amounts are money that was paid for this choice.

    public static void TrackEventStoryChoice(LineGroupChoice group, int index, double payAmount) =>
        TrackChoice(Look.Of(CommandConstants.MC), group.Tag, index + 1, payAmount, TotalCost(group.Options));

    public static void TrackEventStoryChoice(LineGroupConfirm group, int index, double payAmount) =>
        TrackChoice(Look.Of(group.CharName), group.Tag, index + 1, payAmount, 0);

    public static void TrackEventStoryChoice(LineSendImage line, double payAmount) =>
        TrackChoice(Look.Of(line.IDName), line.Tag, 1, payAmount, 0);

    public static void TrackEventStoryChoice(LineAddTweet line, double payAmount) =>
        TrackChoice(Look.Of(line._characterName), line._tag, 1, payAmount, 0);

    public static void TrackEventStoryChoice(LineGroupGenderChoice group) => TrackChoice(Look.Of(group.CharName), group.Tag, 1, 0, 0);

    public static void TrackEventStoryChoice(LineGroupAppearanceChoice group, int index, double payAmount)
    {
        var option = group.Options[index];
        var look = Look.Of(group.CharName);
        var file = option.FileName ?? "";
        var accessories = string.Join(',', option.Accessory);
        string resources;
        (look, resources) = group.LookPart switch
        {
            "face" => (look with { Face = file }, $"face:{file}"),
            "hair" => (look with { Hair = file }, $"hair:{file}"),
            "outfit" => (look with { Outfit = file }, $"outfit:{file}"),
            "accessory" => (look with { Accessories = option.Accessory }, $"acc:[{accessories}]"),
            "multi" => (new Look(look.Character, option.Face ?? "", option.Hair ?? "", option.Outfit ?? "", option.Accessory),
                $"face:{option.Face},hair:{option.Hair},outfit:{option.Outfit},acc:[{accessories}]"),
            "wholebody" => (look with { Face = option.Face ?? "", Hair = option.Hair ?? "", Outfit = option.Outfit ?? "" },
                $"face:{option.Face},hair:{option.Hair},outfit:{option.Outfit}"),
            "pet" => (look with { Face = "", Hair = "", Outfit = "" }, ""),
            _ => (look, ""),
        };
        if (!LookPartToZoomType.ContainsKey(group.LookPart) && group.LookPart != "accessory")
            LogUtil.Error("AddStoryChoiceEventTracking Error : LookPart is " + group.LookPart);
        TrackChoice(look, group.Tag, index + 1, payAmount, TotalCost(group.Options), resources);
    }

    /// <summary>After the day's first login: how long the player read on the day before.</summary>
    public static void CheckDayReadTimeState(bool isTodayFirstLogin)
    {
        var player = PlayerDataManager.Instance;
        if (!isTodayFirstLogin)
            return;
        if (player.DailyReadDurationRecordTime is var day && day != DateTime.UnixEpoch)
            AnalyticsUtility.DayReadTime(player.DailyReadDuration, day.Year * 10000 + day.Month * 100 + day.Day);
        player.ResetDailyReadDuration();
    }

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

    /// <summary>The main character owns everything that the option puts on.</summary>
    public static bool IsAllInCloset(LineOption option) =>
        Director.SDM.HasHair(option.Hair ?? "", CommandConstants.MC) && Director.SDM.HasOutfit(option.Outfit ?? "", CommandConstants.MC);

    /// <summary>Faces are never owned.</summary>
    public static bool IsInCloset(string lookPart, string fileName)
    {
        switch (lookPart)
        {
            case "hair": return Director.SDM.HasHair(fileName, CommandConstants.MC);
            case "outfit": return Director.SDM.HasOutfit(fileName, CommandConstants.MC);
            case "accessory": return Director.SDM.HasAccessory(fileName, CommandConstants.MC);
            case "face": return false;
            default:
                LogUtil.Error("Closet only stores hair, outfit, or face, you are checking: " + lookPart);
                return false;
        }
    }

    public static CharacterBody TransferBody(string lookPart)
    {
        switch (lookPart)
        {
            case "face": return CharacterBody.Face;
            case "hair": return CharacterBody.Hair;
            case "outfit": return CharacterBody.Outfit;
            case "accessory": return CharacterBody.Accessory;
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
        if (costType == "Diamond")
            return PlayerDataManager.Instance.HasEnoughDiamond(costCount, out trueCost);
        LogUtil.Error($"[StoryUtility] Choices can't cost {costType}: this one can't be taken");
        return false;
    }

    /// <summary>Says why something is locked.</summary>
    public static void ShowLockTip(string tipLocalizedId)
    {
        if (tipLocalizedId != "")
            UITipCache.Instance.AddTipsDict(tipLocalizedId, asItIs: true);
        AurivoxAudioManager.Instance.PostUISfxPlay("UI_BtnConfirm");
    }

    /// <summary>A story's text in the reader's language, with the names that the reader gave.</summary>
    public static void SetTextLocalization(UITextLocalization label, string text)
    {
        label.text = text;
        label.SetTextDirect(ANTLRUtility.InsertCustomAttributes(label.GetTranslateText(text)) ?? "");
    }

    /// <summary>1999 is "1.9K": never more than there are.</summary>
    public static string CalculateNumberToString(long number) => number switch
    {
        <= 1000 => number.ToString(CultureInfo.CurrentCulture),
        <= 1000000 => (number / 100 / 10.0).ToString("0.0", CultureInfo.CurrentCulture) + "K",
        _ => (number / 100000 / 10.0).ToString("0.0", CultureInfo.CurrentCulture) + "M",
    };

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

    public static string GetLocalizedString(string text) => text;

    /// <summary>The option costs diamonds, and nothing has made it the reader's yet.</summary>
    public static bool MustPay(LineOption option, string choiceTag) => option.CostType == CommandConstants.DIAMOND
        && !StoryDirector.Instance.SDM.IsOptionsChosenBefore(choiceTag, option.ChoiceLetter!) && !ANTLRUtility.HasMetFreeCondition(option);

    [GeneratedRegex("<emoji_([0-9]+)>")]
    private static partial Regex Emoji();

    private static int TotalCost(List<LineOption> options) => options.Where(option => option.CostType == "Diamond").Sum(option => option.CostAmount);

    private static void TrackChoice(Look look, string? choiceName, int optionID, double payAmount, int totalCost, string resources = "") =>
        AnalyticsUtility.StoryChoice(look.Character, look.Face, look.Hair, Director.StoryCode, choiceName ?? "", look.Outfit, look.Accessories,
            optionID, Director.ChapterIndex, payAmount, totalCost, Director.ScriptVersion, resources);

    private sealed record Look(string Character, string Face, string Hair, string Outfit, IReadOnlyList<string> Accessories)
    {
        public static Look Of(string character)
        {
            Director.SDM.GetCharacterBodyData(character, out var face, out var hair, out var outfit, out var accessories);
            return new Look(character, face, hair, outfit, accessories);
        }
    }
}
