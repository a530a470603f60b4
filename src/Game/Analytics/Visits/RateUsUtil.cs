using Quorvel.CoreUtil;
using Quorvel.UI;
using Quorvel.UserData;

namespace Quorvel.Analytics;

/// <summary>When players are asked whether they like the game: after two chapters, and then now and again while they read on.</summary>
public static class RateUsUtil
{
    private const int ChaptersBeforeTheFirst = 2;

    private static UserDataManager Settings => UserDataManager.Instance;

    private static int Chapters => PlayerDataManager.Instance.TotalCompleteChapterCount();

    /// <returns>Whether it asked.</returns>
    public static bool CheckFirstPopRateUs() => !Settings.IsRateUs && Settings.RateUsPopTime == DateTime.UnixEpoch && Chapters >= ChaptersBeforeTheFirst && Ask();

    /// <summary>Once a day at most, at an even number of chapters that is new since the last time.</summary>
    /// <returns>Whether it asked.</returns>
    public static bool CheckRateUs() => !Settings.IsRateUs && !TimeUtil.IsSameDayUtc(Settings.RateUsPopTime, TimeUtil.UtcNow)
        && Chapters % 2 == 0 && Chapters > Settings.RateUsProgress && Ask();

    public static void PopUpRateUs() => WindowManager.Instance?.LoadPanel<UIPopRateUs>(nameof(UIPopRateUs))?.Open();

    public static void SaveRateUsData(int progress)
    {
        Settings.SetRateUsPopTime();
        Settings.SetRateUsProgress(progress);
    }

    private static bool Ask()
    {
        PopUpRateUs();
        SaveRateUsData(Chapters);
        return true;
    }
}
