using Quorvel.UI;

namespace Quorvel.Activities;

// How long an activity still runs, in words.
public sealed partial class ActivitiesManager
{
    // The texts: within the last day, for one day, for more. The common ones are shorter, for cards.

    public const string CommonTimeTip = "COMMON_TIME", CommonDayTip = "COMMON_DAY", CommonDaysTip = "COMMON_DAYS";
    public const string KeyFreeTimeTip = "KEYFREE_TIME", KeyFreeDayTip = "KEYFREE_DAY", KeyFreeDaysTip = "KEYFREE_DAYS";
    public const string LimitedPackTimeTip = "LIMITEDPACK_TIME", LimitedPackDayTip = "LIMITEDPACK_DAY", LimitedPackDaysTip = "LIMITEDPACK_DAYS";
    public const string PiggyBankDayTip = "PIGGYBANK_DAY", PiggyBankDaysTip = "PIGGYBANK_DAYS";
    public const string ReadingRewardTimeTip = "READINGREWARD_TIME", ReadingRewardDayTip = "READINGREWARD_DAY", ReadingRewardDaysTip = "READINGREWARD_DAYS";
    public const string ReturnRewardTimeTip = "RETURNREWARD_COUNTDOWN", ReturnRewardDayTip = "RETURNREWARD_DAY", ReturnRewardDaysTip = "RETURNREWARD_DAYS";
    public const string SignInSevenTimeTip = "SIGNINSEVENDAYS_TIME", SignInSevenDayTip = "SIGNINSEVENDAYS_DAY", SignInSevenDaysTip = "SIGNINSEVENDAYS_DAYS";
    public const string FinishTip = "READINGREWARD_ACTIVITY_FINISH";

    public void SetKeyFreeLeftDayString(UITextLocalization text, bool isCommon) =>
        ShowLeft(text, GetKeyFreeLeftTime(), isCommon, KeyFreeTimeTip, KeyFreeDayTip, KeyFreeDaysTip);

    public void SetLimitedPackLeftDayString(UITextLocalization text, bool isCommon) => ShowOfferLeft(text, GetLimitedPackLeftTime(), isCommon);

    public void SetLimitedProgressPackLeftDayString(UITextLocalization text, bool isCommon) => ShowOfferLeft(text, GetLimitedProgressPackLeftTime(), isCommon);

    public void SetSecretBoxLeftDayString(UITextLocalization text, bool isCommon) => ShowOfferLeft(text, GetSecretBoxLeftTime(), isCommon);

    public void SetPuzzleEventLeftDayString(UITextLocalization text, bool isCommon) => ShowOfferLeft(text, GetPuzzleEventLeftTime(), isCommon);

    public void SetReadingRewardLeftDayString(UITextLocalization text, bool isCommon) =>
        ShowLeft(text, Player.GetaLeftReadingRewardTime(), isCommon, ReadingRewardTimeTip, ReadingRewardDayTip, ReadingRewardDaysTip);

    public void SetSignInSevenDaysLeftDayString(UITextLocalization? text, bool isCommon)
    {
        if (text.Alive())
            ShowLeft(text, GetSignInSevenDaysLeftTime(), isCommon, SignInSevenTimeTip, SignInSevenDayTip, SignInSevenDaysTip);
    }

    public void SetReturnRewardLeftDayString(UITextLocalization? text, bool isCommon)
    {
        if (text.Alive())
            ShowLeft(text, Math.Max(0, GetReturnRewardLeftTime()), isCommon, ReturnRewardTimeTip, ReturnRewardDayTip, ReturnRewardDaysTip);
    }

    public void SetPiggyBankLeftDayString(UITextLocalization text)
    {
        var left = GetPiggyBankLeftTime();
        text.AsItIs = left < SecondsPerDay;
        if (text.AsItIs)
            text.text = Clock(left);
        else
            ShowLeft(text, left, isCommon: false, "", PiggyBankDayTip, PiggyBankDaysTip);
    }

    /// <summary>Hours, minutes and seconds within the day.</summary>
    public static string Clock(long seconds) => $"{seconds / 3600 % 24:D2}:{seconds / 60 % 60:D2}:{seconds % 60:D2}";

    /// <summary>Offers and the jigsaw share their words.</summary>
    private static void ShowOfferLeft(UITextLocalization text, long left, bool isCommon) =>
        ShowLeft(text, left, isCommon, LimitedPackTimeTip, LimitedPackDayTip, LimitedPackDaysTip);

    private static void ShowLeft(UITextLocalization text, long left, bool isCommon, string timeTip, string dayTip, string daysTip)
    {
        if (isCommon)
            (timeTip, dayTip, daysTip) = (CommonTimeTip, CommonDayTip, CommonDaysTip);
        text.AsItIs = false;
        var (key, value, tip) = left < SecondsPerDay
            ? ("TIME", Clock(left), timeTip)
            : ("DAY", $"{left / SecondsPerDay}", left < 2 * SecondsPerDay ? dayTip : daysTip);
        text.SetParam(key, value);
        text.text = tip;
    }
}
