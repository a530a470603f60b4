/// <summary>The events that the game reports. No service is connected: nothing is sent.</summary>
public static class AnalyticsUtility
{
    public static void StartStoryChoice(string storyName, string choiceName, int chapterIndex) { }

    public static void InputNameStart(string firstName, string lastName, string storyName, int chapterIndex) { }
}
