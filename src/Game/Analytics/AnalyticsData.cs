using Quorvel;

/// <summary>What several reported events have in common.</summary>
public static class AnalyticsData
{
    static AnalyticsData() => SimpleSingletons.Add(static () => ChosenLanguage = ELanguageCode.Unknown);

    public static ELanguageCode ChosenLanguage { get; set; } = ELanguageCode.Unknown;

    public static void ResetSession() { }

    public static void SetStorySessionID(string code) { }

    /// <summary>What the player does from now on belongs to another reading.</summary>
    public static void ResetStorySession() { }
}
