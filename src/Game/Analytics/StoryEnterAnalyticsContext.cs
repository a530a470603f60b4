/// <summary>Where in the lobby a story was found.</summary>
/// <param name="SlotIndex">In its row.</param>
/// <param name="SessionId">Of the visit to the page; empty when it isn't known yet.</param>
public sealed record StoryEnterAnalyticsContext(string RowType, string RowSubtype, int SlotIndex, int RowIndex, string SessionId)
{
    public static StoryEnterAnalyticsContext Empty { get; } = new("", "", 0, 0, "");

    public bool HasRowContext => !string.IsNullOrEmpty(RowType);
}
