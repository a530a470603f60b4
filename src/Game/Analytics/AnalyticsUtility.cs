/// <summary>The events that the game reports. No service is connected: nothing is sent.</summary>
public static class AnalyticsUtility
{
    public static void StartStoryChoice(string storyName, string choiceName, int chapterIndex) { }

    public static void InputNameStart(string firstName, string lastName, string storyName, int chapterIndex) { }

    public static void Intimacy(string character, string? storyName, string type, int point, int chapterID) { }

    public static void AdjustFinishChapterMilestone(int totalCompletedChaptersAllBooks) { }

    public static void PairingChanged(EPairing previous, EPairing current, string reason) { }

    public static void UpdateBookProperties() { }

    public static void UpdatedDayReadtimeProperty() { }

    public static void UpdatePairingProperty() { }
}
