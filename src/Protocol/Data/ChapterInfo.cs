namespace Server.Models.Data;

[WireRecord]
public sealed class ChapterInfo
{
    /// <summary>Counts from 1.</summary>
    public int ID;

    public string? Title;
    public string? Desc;

    /// <summary>Names of <see cref="ELanguageCode"/>.</summary>
    public List<string>? Languages;

    public string? MinVersion;

    /// <summary>The script versions in which the chapter exists.</summary>
    public HashSet<int>? SupportedVariants;
}
