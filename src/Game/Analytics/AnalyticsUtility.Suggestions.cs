// What the game recommends, and what players make of it.
public static partial class AnalyticsUtility
{
    /// <param name="picked">Empty while they are only shown.</param>
    /// <param name="type">1: different from the trigger, 2: like it.</param>
    public static void Recommend(string triggerStory, string picked, int type, IReadOnlyList<string> stories, int displayCount) { }

    public static void NewPlayerTag(IReadOnlyList<string> tags) { }

    public static void UpdatedNewPlayerChooseTagProperty(string tag) { }

    public static void UpdateNewPlayerTestId(int id) { }

    /// <param name="storyCode">"Lobby" when the player took none.</param>
    public static void ClickNewPlayerChoose(string storyCode) { }
}
