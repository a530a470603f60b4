using Quorvel.UI;

namespace Quorvel.Activities;

// How long an activity still runs, in words.
public sealed partial class ActivitiesManager
{
    /// <param name="isCommon">Shorter, for cards.</param>
    public void SetKeyFreeLeftDayString(UITextLocalization text, bool isCommon) => ShowLeft(text, GetKeyFreeLeftTime(), isCommon, "KEYFREE");

    public void SetLimitedPackLeftDayString(UITextLocalization text, bool isCommon) => ShowLeft(text, GetLimitedPackLeftTime(), isCommon, "LIMITEDPACK");

    public void SetLimitedProgressPackLeftDayString(UITextLocalization text, bool isCommon) => ShowLeft(text, GetLimitedProgressPackLeftTime(), isCommon, "LIMITEDPACK");

    public void SetSecretBoxLeftDayString(UITextLocalization text, bool isCommon) => ShowLeft(text, GetSecretBoxLeftTime(), isCommon, "LIMITEDPACK");

    public void SetPuzzleEventLeftDayString(UITextLocalization text, bool isCommon) => ShowLeft(text, GetPuzzleEventLeftTime(), isCommon, "LIMITEDPACK");

    public void SetReadingRewardLeftDayString(UITextLocalization text, bool isCommon) => ShowLeft(text, Player.GetaLeftReadingRewardTime(), isCommon, "READINGREWARD");

    public void SetSignInSevenDaysLeftDayString(UITextLocalization? text, bool isCommon)
    {
        if (text.Alive())
            ShowLeft(text, GetSignInSevenDaysLeftTime(), isCommon, "SIGNINSEVENDAYS");
    }

    public void SetReturnRewardLeftDayString(UITextLocalization? text, bool isCommon)
    {
        if (text.Alive())
            ShowLeft(text, Math.Max(0, GetReturnRewardLeftTime()), isCommon, "RETURNREWARD", "COUNTDOWN");
    }

    public void SetPiggyBankLeftDayString(UITextLocalization text)
    {
        var left = GetPiggyBankLeftTime();
        text.AsItIs = left < SecondsPerDay;
        if (text.AsItIs)
            text.text = Clock(left);
        else
            ShowLeft(text, left, isCommon: false, "PIGGYBANK");
    }

    /// <summary>Hours, minutes and seconds within the day.</summary>
    public static string Clock(long seconds) => $"{seconds / 3600 % 24:D2}:{seconds / 60 % 60:D2}:{seconds % 60:D2}";

    private static void ShowLeft(UITextLocalization text, long left, bool isCommon, string name, string time = "TIME")
    {
        text.AsItIs = false;
        var (key, value, form) = left < SecondsPerDay
            ? ("TIME", Clock(left), isCommon ? "TIME" : time)
            : ("DAY", $"{left / SecondsPerDay}", left < 2 * SecondsPerDay ? "DAY" : "DAYS");
        text.SetParam(key, value);
        text.text = $"{(isCommon ? "COMMON" : name)}_{form}";
    }
}
