public enum StoryHUDMenuState
{
    /// <summary>With the names of story and chapter.</summary>
    ShowTitle,

    /// <summary>Only the way out, for a reader who has stopped reading.</summary>
    ShowHome,

    Hide,
}

/// <summary>The menu at the top of the story screen.</summary>
public abstract class UIStoryHUDMenu : StoryAnimBase;
