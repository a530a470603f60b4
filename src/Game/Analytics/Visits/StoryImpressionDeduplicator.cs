/// <summary>What has been seen in the open visit: a story counts once for each place.</summary>
public static class StoryImpressionDeduplicator
{
    private static readonly HashSet<string> reportedKeys = new(StringComparer.Ordinal);

    public static string GetKey(string? sessionId, EnterStorySource source, string? rowType, string? rowSubtype, string? storyCode, int slotIndex) =>
        $"{sessionId}|{source}|{rowType}|{rowSubtype}|{storyCode}|{slotIndex}";

    /// <summary>True the first time.</summary>
    public static bool TryMarkReported(string? sessionId, EnterStorySource source, string? rowType, string? rowSubtype, string? storyCode, int slotIndex) =>
        reportedKeys.Add(GetKey(sessionId, source, rowType, rowSubtype, storyCode, slotIndex));

    public static void Clear() => reportedKeys.Clear();
}
