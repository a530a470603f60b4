namespace Server.Models.Data;

/// <summary>Where the player stands in one story. Chapters go by their number, counted from 1.</summary>
[WireRecord]
public sealed class BriefStoryData
{
    public string? Code;

    /// <summary>The chapter to read now or next; past the last one, the story is finished.</summary>
    public int CurChapterIndex = 1;

    /// <summary>Chapters whose completion reward has been booked.</summary>
    public Dictionary<int, bool>? ChapterReadProgress;

    public long LatestUpdateTime;
    public string? CustomName;
    public int ResetTimes;

    /// <summary>The length of <see cref="CompletedChapterList"/>.</summary>
    public int CompletedChapters;

    /// <summary>The variant of the scripts that the player reads.</summary>
    public int CurScriptVersion;

    /// <summary>Lines executed in this reading; a reopened chapter is replayed so far. No entry = not begun.</summary>
    public Dictionary<int, int> ChapterLineCounts = [];

    /// <summary>Chapters that the player has paid to enter.</summary>
    public Dictionary<int, bool> TicketCheckedStatus = [];

    /// <summary>In the order of completion.</summary>
    public List<int>? CompletedChapterList;

    /// <summary>The first chapter has taken over what the previous story of its series left.</summary>
    public bool HasInheritedData;

    /// <summary><see cref="ChapterData.LettersMark"/>, or minus the line to which the server has moved the reader, until the chapter is opened.</summary>
    [OnlyIfSet] public Dictionary<int, int> LettersMarks = [];
}
