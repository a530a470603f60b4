/*
 * Pins down the rules by which story records change: looks carried from chapter to chapter,
 * arithmetic on attributes, the split of a story into brief and detail, reward bits, and the
 * values a record has when its sender left them out. Each test builds its own records, calls the
 * model code directly and compares the result. The serializer is set up first, because some tests
 * compare or read MessagePack bytes.
 */
using MessagePack;
using Server.Models;
using Server.Models.Data;

namespace Fablet.ProtocolTests;

public sealed class StoryRecordTests
{
    /// <summary>
    /// xUnit makes a new instance for each test case, so this runs many times in one process and
    /// has to bear repetition.
    /// </summary>
    public StoryRecordTests() => MessagePackInitialize.Initialize();

    /// <summary>Chapters 1, 2 and 4 have records; of these only chapter 4 has no looks.</summary>
    [Theory]
    [InlineData(3, false, 0, false, ChapterEnterAction.Created, 2, "h2")]
    [InlineData(5, false, 0, false, ChapterEnterAction.Created, 4, null)] // the nearest record counts, though it is bare
    [InlineData(2, true, 12, false, ChapterEnterAction.ReinitCleared, 1, "h1")]
    [InlineData(2, false, 0, false, ChapterEnterAction.ReinitFromLine0, 1, "h1")]
    [InlineData(2, false, 12, false, ChapterEnterAction.Resume, -1, "h2")]
    [InlineData(1, false, 0, false, ChapterEnterAction.ReinitFromLine0, 0, null)]
    [InlineData(1, false, 0, true, ChapterEnterAction.Resume, -1, "h1")] // inherited from the previous story
    public void CharactersEnterAChapterAsTheyLeftTheLast(
        int entered, bool cleared, int lines, bool inherited, ChapterEnterAction action, int source, string? hair)
    {
        // Cleared is written out for each chapter because a record read without that value has it
        // true, as the last test shows. Only the entered chapter can start as cleared here.
        var chapters = new[] { 1, 2, 4 }.ToDictionary(index => index, index => new ChapterData { Index = index, Cleared = cleared && index == entered });
        chapters[1].CurClosets["MC"] = new() { CurHair = "h1" };
        chapters[2].CurClosets["MC"] = new() { CurHair = "h2" };

        // The source is the chapter whose looks were taken over. It is 0 when there is no earlier
        // chapter and -1 when the reader resumes and nothing is copied. Entering chapter 3 finds
        // no record, makes one and copies from 2.
        Assert.Equal(action, ChapterClosetLogic.OnEnterChapter(chapters, entered, lines, inherited, out var copiedFrom));
        Assert.Equal(source, copiedFrom);
        Assert.False(chapters[entered].Cleared);
        Assert.Equal(entered, chapters[entered].Index);
        // A missing look and a missing character both read as null, so rows without hair need no
        // branch of their own.
        Assert.Equal(hair, chapters[entered].CurClosets.GetValueOrDefault("MC")?.CurHair);
    }

    [Fact]
    public void ACarriedLookLeavesTheHeldItemAndIsItsOwn()
    {
        var look = new CurClosetData { Character = "MC", CurAttach = "umbrella", CurAccessories = ["ring"] };
        var copy = ChapterClosetLogic.Clone(look);
        // Changing the copy's list would show in the original if the two shared it.
        copy.CurAccessories.Add("hat");

        Assert.Null(copy.CurAttach);
        Assert.Equal(["ring"], look.CurAccessories);
    }

    /// <summary>A server can send an entry without its record. It must not keep the reader out of the next chapter.</summary>
    [Fact]
    public void EntriesWithoutARecordAreLeftBehind()
    {
        // Chapter 2 is listed but null, so entering it must work as if it weren't there and take
        // the looks of chapter 1, without Ann's null entry.
        var chapters = new Dictionary<int, ChapterData> { [1] = new() { Index = 1, Line = 9 }, [2] = null! };
        chapters[1].CurClosets = new() { ["Ann"] = null!, ["MC"] = new() { CurHair = "h1" } };

        Assert.Equal([1], new StoryData { Chapters = chapters }.ToBrief().ChapterLineCounts.Keys);
        ChapterClosetLogic.OnEnterChapter(chapters, 2, 0, false, out _);
        Assert.Equal(["MC"], chapters[2].CurClosets.Keys);

        // A source chapter whose looks are null still counts as the source; the new chapter gets
        // an empty dictionary, not null.
        chapters[2].CurClosets = null!;
        ChapterClosetLogic.OnEnterChapter(chapters, 3, 0, false, out var copiedFrom);
        Assert.Equal(2, copiedFrom);
        Assert.Empty(chapters[3].CurClosets);
    }

    [Fact]
    public void AddingChangesTheLeftAttributeByTheTypeOfTheRight()
    {
        var courage = new AttributeData { Key = "Courage", LongVal = 5 };
        // The left operand itself is changed and returned, so the following lines build on each
        // other: 5 + 3 = 8, then 8 - 10 = -2, with no stop at zero.
        Assert.Same(courage, courage + new AttributeData { LongVal = 3 });
        Assert.Equal("8", courage.ToString());
        // A right side of type String takes nothing from a number, although its LongVal is 2.
        Assert.Equal("8", (courage - new AttributeData { ValType = EValueType.String, LongVal = 2 }).ToString());
        Assert.Equal("-2", (courage - new AttributeData { LongVal = 10 }).ToString());

        var title = new AttributeData { ValType = EValueType.String, StrVal = "Lady" };
        // For texts, adding replaces the left value and doesn't append to it.
        Assert.Equal("Queen", (title + new AttributeData { ValType = EValueType.String, StrVal = "Queen" }).ToString());
    }

    [Fact]
    public void AnOldStoryRecordSplitsIntoBriefAndDetail()
    {
        var story = new StoryData { Code = "rain", CurChapterIndex = 3 };
        story.Chapters[1] = new() { Index = 1, Line = 40 };
        // The number in the record counts, not the one it is kept under.
        story.Chapters[3] = new() { Index = 4, Line = 7, TicketChecked = true };

        var brief = story.ToBrief();
        Assert.Equal(("rain", 3), (brief.Code, brief.CurChapterIndex));
        Assert.Equal(new() { [1] = 40, [4] = 7 }, brief.ChapterLineCounts);
        Assert.Equal(new() { [1] = false, [4] = true }, brief.TicketCheckedStatus);
        // The detail shares the dictionary with the story, so a change to one shows in the other.
        Assert.Same(story.Chapters, story.ToDetail().Chapters);

        var merged = new StoryData();
        merged.Merge(brief, story.ToDetail());
        // Comparing the bytes covers whatever is serialized, so a value lost in the split or the
        // merge shows up without being named here.
        Assert.Equal(MessagePackSerializer.Serialize(story), MessagePackSerializer.Serialize(merged));
    }

    /// <summary>
    /// Level n has bit n - 1, so 64 is the last that fits. C# uses only the low six bits of a shift
    /// count on a ulong: without a range check, level 65 would shift by 64, which counts as 0, and
    /// mark level 1.
    /// </summary>
    [Theory]
    [InlineData(1, 1UL)]
    [InlineData(64, 1UL << 63)]
    [InlineData(0, 0UL)]
    [InlineData(65, 0UL)]
    [InlineData(int.MinValue, 0UL)]
    public void ALevelIsRewardedOnceAndOnlyWhenThereIsSuchALevel(int level, ulong rewards)
    {
        var licence = new ReadingLicenseEvent();
        Assert.Equal(rewards != 0, licence.SetAdvancedRewarded(level));
        // The second call is refused for a valid level because its bit is set, and for an invalid
        // one because there is no bit.
        Assert.False(licence.SetAdvancedRewarded(level));
        Assert.Equal((rewards, 0UL), (licence.AdvancedLicenseRewards, licence.FreeLicenseRewards));
        Assert.Equal(rewards != 0, licence.IsAdvancedRewarded(level));
    }

    [Fact]
    public void WhatASenderLeavesOutIsNotZeroEverywhere()
    {
        // This one byte is an empty map in MessagePack, so each record is read with no member
        // present.
        byte[] nothing = [0x80];
        Assert.True(MessagePackSerializer.Deserialize<ChapterData>(nothing).Cleared);
        Assert.Equal(1, MessagePackSerializer.Deserialize<BriefStoryData>(nothing).CurChapterIndex);
        // The full name is needed because System.Threading.Tasks has a TaskStatus too.
        Assert.Equal(Server.Models.Data.TaskStatus.Ongoing, MessagePackSerializer.Deserialize<TaskData>(nothing).CurrentStatus);
        // The same member has two defaults: a player's own profile starts as Empty, while a
        // profile read alone starts as Undefined.
        Assert.Equal(EPairing.Empty, MessagePackSerializer.Deserialize<PlayerModel>(nothing).ProfileModule.Pairing);
        Assert.Equal(EPairing.Undefined, MessagePackSerializer.Deserialize<ProfileModule>(nothing).Pairing);
    }
}
