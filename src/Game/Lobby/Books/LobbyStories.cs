using Quorvel.Config.Remote;
using Quorvel.UserData;

namespace Quorvel.UI;

/// <summary>What all lists of the lobby have in common: which stories show, and cells that are used again.</summary>
internal static class LobbyStories
{
    /// <summary>Known, and not hidden by the player's choice.</summary>
    public static bool CanShow(string? code) =>
        GameConfigManager.Instance.GetStoryData(code) is { } story && (!story.AdultContent || UserDataManager.Instance.IsAdultContentOn);

    /// <summary>The cell of that number, made from the first when there are too few.</summary>
    public static T CellAt<T>(List<T> cells, int index) where T : Component
    {
        if (index >= cells.Count)
            cells.Add(cells[0].Instantiate(cells[0].Object.Parent));
        cells[index].Object.SetActive(true);
        return cells[index];
    }

    public static void HideFrom<T>(List<T> cells, int index) where T : Component
    {
        for (; index < cells.Count; index++)
            cells[index].Object.SetActive(false);
    }
}
