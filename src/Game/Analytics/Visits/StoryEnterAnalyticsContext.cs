/// <summary>Where in the lobby a story was found.</summary>
/// <param name="RowType">Kind of row or popup; empty when it isn't known.</param>
/// <param name="SlotIndex">In its row.</param>
/// <param name="SessionId">Of the visit to the page; empty when it isn't known yet.</param>
public sealed record StoryEnterAnalyticsContext(string RowType, string RowSubtype, int SlotIndex, string SessionId, int RowIndex)
{
    public static StoryEnterAnalyticsContext Empty { get; } = new("", "", 0, "", 0);

    public bool HasRowContext => !string.IsNullOrEmpty(RowType);

    public StoryEnterAnalyticsContext WithSlotIndex(int slotIndex) => this with { SlotIndex = slotIndex };

    public StoryEnterAnalyticsContext WithRowIndex(int rowIndex) => this with { RowIndex = rowIndex };

    public StoryEnterAnalyticsContext WithSessionId(string sessionId) => this with { SessionId = sessionId };
}
