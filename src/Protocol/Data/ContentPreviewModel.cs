namespace Server.Models.Data;

/// <summary>Chapters that are announced.</summary>
[WireRecord]
public sealed class ContentPreviewModel
{
    public string? Code;
    public int ChapterStart;
    public int ChapterEnd;

    /// <summary>Unix milliseconds.</summary>
    public long WhenAvailable;

    public DayOfWeek DayOfWeek;
}
