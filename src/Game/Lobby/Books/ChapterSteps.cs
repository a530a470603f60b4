using Quorvel.Config.Remote;

namespace Quorvel.UI;

/// <summary>Where the reader of a story stands: a step for each chapter that is out, the present one marked. It doesn't tell how much has been read of it.</summary>
public sealed class ChapterSteps : Component
{
    /// <summary>The first is the pattern for all.</summary>
    [Field] private List<Image> steps = [];

    [Field] private Image mark = null!;

    /// <summary>Of the steps behind the reader and of those to come.</summary>
    [Field] private Color read, ahead;

    public void Show(string storyCode)
    {
        var chapters = Math.Max(1, GameConfigManager.Instance.GetStoryAvailableChapterLength(storyCode));
        var isOver = !LobbyStories.HasMore(storyCode);
        var present = LobbyStories.ChapterOf(storyCode) - 1;
        for (var i = 0; i < chapters; i++)
        {
            var step = CellList.At(steps, i);
            step.Color = i < present || isOver ? read : ahead;
            SetSides(step.Box, (float)i / chapters, (i + 1f) / chapters);
        }
        CellList.HideFrom(steps, chapters);
        mark.Object.SetActive(!isOver);
        mark.Object.SetAsLastSibling();
        SetSides(mark.Box, (present + 0.5f) / chapters, (present + 0.5f) / chapters);
    }

    private static void SetSides(UIRect part, float left, float right)
    {
        part.AnchorMin = part.AnchorMin with { X = left };
        part.AnchorMax = part.AnchorMax with { X = right };
    }
}
