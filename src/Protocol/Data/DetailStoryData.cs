namespace Server.Models.Data;

/// <summary>What one story remembers of its reader. Saved in a file of its own.</summary>
[WireRecord]
public sealed class DetailStoryData
{
    /// <summary>By number, counted from 1.</summary>
    public Dictionary<int, ChapterData> Chapters = [];

    /// <summary>By character.</summary>
    public Dictionary<string, ChosenClosetData> ChosenClosets = [];

    /// <summary>By item id.</summary>
    public Dictionary<string, StoryItem> StoryItems = [];

    /// <summary>By character.</summary>
    public Dictionary<string, CustomName> CustomNames = [];

    /// <summary>By character.</summary>
    public Dictionary<string, GenderChoice> GenderChoices = [];
}
