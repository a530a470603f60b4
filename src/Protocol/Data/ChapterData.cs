namespace Server.Models.Data;

/// <summary>What one chapter remembers of its reader.</summary>
[WireRecord]
public sealed class ChapterData
{
    /// <summary>Counted from 1.</summary>
    public int Index;

    /// <summary>In documents of old versions only; the story's brief counts the lines now.</summary>
    public int Line;

    /// <summary>By choice tag.</summary>
    public Dictionary<string, OptionData> Options = [];

    public int Version;
    public long LatestUpdateTime;

    /// <summary>The progress was reset: the chapter is prepared afresh when it is next entered.</summary>
    public bool Cleared = true;

    /// <summary>What this chapter added to the story's attributes, by name.</summary>
    public Dictionary<string, AttributeData> Attributes = [];

    /// <summary>One more at each end and at each restart.</summary>
    public int ReadTimes;

    /// <summary>In documents of old versions only; the story's brief remembers the tickets now.</summary>
    public bool TicketChecked;

    /// <summary>The digest of the script that was read, in lower-case hexadecimal digits.</summary>
    public string? ContentMD5;

    /// <summary>Where to resume when the script has changed since.</summary>
    public string? LastPositionTag;

    /// <summary>Each character's look, by name.</summary>
    public Dictionary<string, CurClosetData> CurClosets = [];

    /// <summary>How often the chapter was restarted; picks the reading in <see cref="HistoryAsset"/>.</summary>
    public int ResetTimes;

    public Dictionary<int, History> HistoryAsset = [];

    /// <summary>Story items gained here, in that order.</summary>
    public List<string> AcquiredItems = [];

    public bool IsEverLoaded;

    /// <summary>Seconds.</summary>
    public long ReadDuration;

    /// <summary>The advert popup has been offered after this chapter.</summary>
    public bool IsAdDisplayed;

    /// <summary>
    /// Drawn when a letter was last recorded. The story's brief has the same mark: the two records are saved apart, and one of them may be lost.
    /// </summary>
    [OnlyIfSet] public int? LettersMark;
}
