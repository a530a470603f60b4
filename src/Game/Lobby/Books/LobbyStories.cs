using Quorvel.Config.Remote;
using Quorvel.UserData;

namespace Quorvel.UI;

/// <summary>Which stories the lists of the lobby show.</summary>
internal static class LobbyStories
{
    /// <summary>Known, and not hidden by the player's choice.</summary>
    public static bool CanShow(string? code) =>
        GameConfigManager.Instance.GetStoryData(code) is { } story && (!story.AdultContent || UserDataManager.Instance.IsAdultContentOn);
}
