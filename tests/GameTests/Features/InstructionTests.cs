using Quorvel.Instruction;
using Quorvel.UserData;
using Server.Models.Data;

namespace Fablet.GameTests;

/// <summary>The server puts a reader to another place of a story.</summary>
public sealed class InstructionTests : IDisposable
{
    private readonly ReadingScreen screen = new();

    public void Dispose() => screen.Dispose();

    [Theory]
    [InlineData(2, 14, 2, 14)]
    [InlineData(0, 14, 1, 0)]
    [InlineData(3, 14, 1, 0)] // the story has two chapters
    public void AReaderIsMoved(int chapter, int line, int nowAt, int nowLine)
    {
        var instruction = new InstructionModel { Id = 5, UserId = PlayerDataManager.Instance.UserId, Data = new MoveStoryProgressInstruction { StoryCode = "S001", ChapterIndex = chapter, ChapterLine = line } };
        InstructionController.Instance.SyncServerInstruction([null!, instruction]);
        var brief = PlayerDataManager.Instance.GetStoryBrief("S001")!;
        Assert.Equal((nowAt, nowLine, InstructionState.Close), (brief.CurChapterIndex, brief.ChapterLineCounts.GetValueOrDefault(nowAt), instruction.State));
    }

    /// <summary>The questions on the way there were never asked.</summary>
    [Fact]
    public void AMovedReaderStandsThereAlsoTheNextTime()
    {
        const string script = """
            *Start
            #Tag_one
            *AddAttribute Courage 1 #Attr_one
            Narrator: One
            *StartChoice
            Narrator: Which?
            #Choice_S001_way
            A. Left
            B. Right
            A
            Narrator: Left
            Narrator: Far left
            B
            Narrator: Right
            *EndChoice
            #Tag_two
            Narrator: Two
            Narrator: Three
            *Finish
            """;
        using var chapter = new Chapter();
        chapter.LogIn();
        chapter.Read(script, leaveAfter: 1);
        Quorvel.Config.Remote.GameConfigManager.Instance.InitializeBaseInfo(new() { Stories = [new() { Code = "D001", Stacking = true, Chapters = [new() { ID = 1 }] }] });
        new StoryProgressAction().Action(new() { Data = new MoveStoryProgressInstruction { StoryCode = "D001", ChapterIndex = 1, ChapterLine = 11 } });
        foreach (var version in (string[])[script, script, script.Replace("Far left", "Left again")])
        {
            chapter.ComeBack();
            chapter.Read(version, leaveAfter: 0);
            Assert.Equal("Narrator: Two", StoryDirector.Instance.ScriptInterpreter.CurLineComp?.ToString());
        }
    }

    [Fact]
    public void WhoWasMovedAndReadOnIsNotMovedAgainWhenTheServerMissedTheFirstTime()
    {
        var brief = PlayerDataManager.Instance.GetStoryBrief("S001")!;
        using (TestServer.LoseReplies())
            Move();
        PlayerDataManager.Instance.SetCurChapterIndex(brief, 2);
        Move();
        Assert.Equal(2, brief.CurChapterIndex);

        void Move()
        {
            InstructionController.Instance.SyncServerInstruction(
                [new() { Id = 6, UserId = PlayerDataManager.Instance.UserId, Data = new MoveStoryProgressInstruction { StoryCode = "S001", ChapterIndex = 1, ChapterLine = 9 } }]);
            Assert.Equal(9, brief.ChapterLineCounts[1]);
            screen.World.WaitUntil(static () => RequestManager.Instance.PendingCount == 0);
        }
    }

    [Fact]
    public void WhatIsForAnotherPlayerStaysOpen()
    {
        var instruction = new InstructionModel { Id = 5, UserId = 99, Data = new MoveStoryProgressInstruction { StoryCode = "S001", ChapterIndex = 2 } };
        InstructionController.Instance.DoInstruction(instruction);
        Assert.Equal((InstructionState.Open, 1), (instruction.State, PlayerDataManager.Instance.GetStoryBrief("S001")!.CurChapterIndex));
    }
}
