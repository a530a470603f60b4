using Quorvel.Config.Remote;
using Quorvel.UserData;

namespace Quorvel.UI;

/// <summary>Which stories the lists of the lobby show, and where their reader stands.</summary>
internal static class LobbyStories
{
    /// <summary>Known, and not hidden by the player's choice.</summary>
    public static bool CanShow(string? code) =>
        GameConfigManager.Instance.GetStoryData(code) is { } story && (!story.AdultContent || UserDataManager.Instance.IsAdultContentOn);

    /// <summary>There is something to read on.</summary>
    public static bool HasMore(string code) => NextChapterOf(code) <= GameConfigManager.Instance.GetStoryAvailableChapterLength(code);

    /// <summary>Whoever has read all that there is stands at the last chapter.</summary>
    public static int ChapterOf(string code) => Math.Clamp(NextChapterOf(code), 1, Math.Max(1, GameConfigManager.Instance.GetStoryAvailableChapterLength(code)));

    /// <summary>Whoever reads on pays for the next chapter.</summary>
    public static bool CostsTicket(string code) => HasMore(code) && PlayerDataManager.Instance.CostsTicket(code, NextChapterOf(code));

    /// <summary>The story that the player reads comes first, if there is more of it to read.</summary>
    public static List<string> WithOwnFirst(List<string> codes) =>
        PlayerDataManager.Instance.VisitedStories.FirstOrDefault() is { } own && PlayerDataManager.Instance.HasReadStory(own) && CanShow(own) && HasMore(own)
            ? [own, .. codes.Where(code => code != own)] : codes;

    private static int NextChapterOf(string code) => PlayerDataManager.Instance.GetStoryBrief(code)?.CurChapterIndex ?? 1;
}
