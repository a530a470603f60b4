namespace Server.Models.Data;

/// <summary>What characters wear when the player enters a chapter: they come as they left the chapter before.</summary>
public static class ChapterClosetLogic
{
    /// <summary>Makes or refreshes the chapter's record.</summary>
    /// <param name="lineCount">Lines of the chapter executed so far.</param>
    /// <param name="hasInheritedData">The story took over data from the previous one of its series.</param>
    /// <param name="copiedFrom">The chapter whose looks were copied; 0 = none had a record; -1 = nothing was done.</param>
    public static ChapterEnterAction OnEnterChapter(
        Dictionary<int, ChapterData> chapters, int chapterIndex, int lineCount, bool hasInheritedData, out int copiedFrom)
    {
        ChapterEnterAction action;
        if (Find(chapters, chapterIndex) is not { } chapter)
        {
            chapters[chapterIndex] = new ChapterData { Index = chapterIndex, Cleared = false };
            action = ChapterEnterAction.Created;
        }
        else if (chapter.Cleared)
        {
            chapter.Cleared = false;
            action = ChapterEnterAction.ReinitCleared;
        }
        else if (ShouldReinitExistingChapter(lineCount, chapterIndex, hasInheritedData))
        {
            action = ChapterEnterAction.ReinitFromLine0;
        }
        else
        {
            copiedFrom = -1;
            return ChapterEnterAction.Resume;
        }

        copiedFrom = CarryOver(chapters, chapterIndex);
        return action;
    }

    /// <summary>Replaces the chapter's looks by those of the nearest earlier chapter that has a record.</summary>
    /// <returns>That chapter's number, or 0.</returns>
    public static int CarryOver(Dictionary<int, ChapterData> chapters, int chapterIndex)
    {
        var looks = chapters[chapterIndex].CurClosets = [];
        for (var index = chapterIndex - 1; index >= 1; index--)
        {
            if (Find(chapters, index) is not { } source)
                continue;

            foreach (var (character, look) in source.CurClosets ?? [])
            {
                if (look is not null)
                    looks[character] = Clone(look);
            }

            return index;
        }

        return 0;
    }

    /// <summary>A first chapter keeps the looks that it inherited, though no line of it has been read.</summary>
    public static bool ShouldReinitExistingChapter(int lineCount, int chapterIndex, bool hasInheritedData) =>
        lineCount <= 0 && (chapterIndex >= 2 || !hasInheritedData);

    /// <summary>Copies a look without the held item, which stays in its chapter.</summary>
    public static CurClosetData Clone(CurClosetData data) => new()
    {
        Character = data.Character,
        CurRace = data.CurRace,
        CurHair = data.CurHair,
        CurOutfit = data.CurOutfit,
        CurAccessories = [.. data.CurAccessories ?? []],
    };

    // A damaged document can hold an entry without a record.
    private static ChapterData? Find(Dictionary<int, ChapterData> chapters, int index) => chapters.GetValueOrDefault(index);
}

public enum ChapterEnterAction
{
    Created,
    ReinitCleared,
    ReinitFromLine0,
    Resume,
}
