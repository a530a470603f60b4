using MessagePack;
using Quorvel.Config;
using Quorvel.UserData;
using Server.Models;
using Server.Models.Data;

namespace Fablet.GameTests;

public sealed class ReadingTests : IDisposable
{
    private readonly Chapter chapter = new();

    public void Dispose() => chapter.Dispose();

    /// <summary>What readers see stands beside each chapter. Wherever they leave, they go on from there when they return.</summary>
    [Theory]
    [InlineData("choices", "ABBC")]
    [InlineData("conditions", "")]
    [InlineData("people", "BABABAAAB")]
    [InlineData("devices", "")]
    [InlineData("every_statement", "")]
    public void ChaptersReadAsWritten(string name, string picks)
    {
        var script = Chapter.Load(name + ".fablet");
        chapter.BeginAnew(picks);
        var whole = chapter.Read(script);
        Assert.Equal(Chapter.Load(name + ".txt").TrimEnd().Split('\n'), whole);
        Assert.True(StoryDirector.Instance.IsEnding());

        for (var leaveAfter = 0; leaveAfter < whole.Length; leaveAfter++)
        {
            chapter.BeginAnew(picks);
            var read = chapter.Read(script, leaveAfter).Length;
            var resumed = chapter.Read(script);
            // A block that was about to close is closed, or open again if it was about to begin anew.
            while (read < whole.Length && (whole[read].StartsWith("[End") || whole[read].StartsWith("[RemoveAnim") || whole[Math.Max(0, read - 1)].StartsWith("[EndLook")))
                read++;
            Assert.Equal(whole[read..], resumed[Math.Max(0, resumed.Length - whole.Length + read)..]);
        }
    }

    [Fact]
    public void AnOpenPresentationIsShownAgainAtOnce()
    {
        chapter.BeginAnew();
        var script = Chapter.Load("devices.fablet");
        chapter.Read(script, leaveAfter: 4);
        Assert.Equal(["[InstantRefreshBG room]", "[InstantDisplayChat Anna Girls]", "MC: Are you awake?", "Anna: I am now."], chapter.Read(script)[..4]);
    }

    [Fact]
    public void APanelIsOpenAgainWhenItsQuestionIsAskedOnceMore()
    {
        const string script = """
            *Start
            *StartComponentDisplay
            #DisplayModule (File clock)
            #OperationModule (Type MultiChoice)
            *StartComponentChoice (Loop A)
            #Choice_D001_clock
            A. Wind it up
            B. Leave it
            A
            Narrator: It ticks.
            B
            *EndComponentChoice
            *EndComponentDisplay
            *Finish
            """;
        chapter.BeginAnew();
        Assert.Equal("Narrator: It ticks.", chapter.Read(script, leaveAfter: 4)[3]);
        Assert.Equal(["[DisplayComponentDisplay]", "> B. Leave it", "[DisplayComponentClose]"], chapter.Read(script)[..3]);
    }

    [Fact]
    public void WhatWasAddedToAnAttributeStaysWhenTheReaderReturns()
    {
        const string script = """
            *Start
            *SetAttribute Courage 1 #Attr_D001_set
            *AddAttribute Courage 2 #Attr_D001_add
            Narrator: One
            Narrator: ${Courage}
            *Finish
            """;
        chapter.BeginAnew();
        chapter.Read(script, leaveAfter: 1);
        Assert.Equal("Narrator: 3", chapter.Read(script)[^2]);
    }

    /// <summary>What stands behind the last tag is read once more when the script has changed, and all of it when the chapter begins again.</summary>
    [Theory]
    [InlineData("*SetAttribute Courage 0 #Attr_set\n*AddAttribute Courage 1 #Attr_add", "1")]
    [InlineData("*AddAttribute Courage 1 #Attr_add", "1")]
    [InlineData("*StartInsertGroup\n*StartInsertOption one\n*AddAttribute Courage 1 #Attr_add\n*EndInsertOption\n*EndInsertGroup\n*SetAttribute Courage 0 #Attr_set\n*OpenInsertOption one", "1")]
    [InlineData("*GainItem Courage\n*GainItem Courage", "2")]
    public void WhatIsReadOnceMoreCountsOnce(string statements, string courage)
    {
        var script = $"*Start\n#Tag_one\n{statements}\nNarrator: One\nNarrator: ${{Courage}}\n*Finish\n";
        chapter.BeginAnew();
        chapter.Read(script, leaveAfter: 1);
        Assert.Equal("Narrator: " + courage, chapter.Read(script.Replace("#Tag_one", "#Tag_one\nNarrator: New"))[^2]);
        chapter.Progress.RestartChapter("D001", 1, isSave: false);
        chapter.Progress.InitCurStoryChapter("D001", 1);
        Assert.Equal("Narrator: " + courage, chapter.Read(script)[^2]);
    }

    /// <summary>Points stay until the chapter sets them.</summary>
    [Theory]
    [InlineData("*SetAttribute Courage 0 #Attr_courage\n*SetAttribute Patience 0 #Attr_patience", "Patience")]
    [InlineData("", "Courage")]
    public void WhoBeginsAgainAndAnswersOtherwiseIsToldOtherwiseWhereValuesAreSetFirst(string first, string nature)
    {
        var script = $$"""
            *Start
            {{first}}
            *StartChoice
            Narrator: The ice cracks.
            #Choice_D001_ice
            A. Run
            B. Wait
            A
            *AddAttribute Courage 2 #Attr_run
            B
            *AddAttribute Patience 1 #Attr_wait
            *EndChoice
            *FoldAttributes MaxKey [Courage,Patience] nature
            Narrator: ${nature}
            *Finish
            """;
        chapter.BeginAnew("AB");
        Assert.Equal("Narrator: Courage", chapter.Read(script)[^2]);
        PlayerDataManager.Instance.RestartStory("D001");
        chapter.Progress.InitCurStoryChapter("D001", 1);
        Assert.Equal("Narrator: " + nature, chapter.Read(script)[^2]);
    }

    [Fact]
    public void TheSearchForALostPlaceLeavesNothingBehind()
    {
        const string script = """
            *Start
            #Tag_one
            Narrator: One
            *AddAttribute Courage 1 #Attr_begin
            *StartChoice
            Narrator: The ice cracks.
            #Choice_D001_ice
            A. Run
            B. Wait
            A
            *AddAttribute Courage 2 #Attr_run
            B
            Narrator: You wait.
            *EndChoice
            Narrator: ${Courage}
            *Finish
            """;
        chapter.BeginAnew("B");
        chapter.Read(script, leaveAfter: 0);
        Assert.Equal("Narrator: 1", chapter.Read(script.Replace("#Tag_one\n", ""))[^2]);
    }

    [Fact]
    public void ABranchWithoutATagIsFoundAgainWhenLinesAreAddedAboveIt()
    {
        const string script = """
            *Start
            *SetAttribute Courage 0 #Attr_set
            *AddAttribute Courage 1 #Attr_add
            *If (Courage == 1)
            *StartChoice
            Narrator: Which?
            #Choice_D001_way
            A. Left
            B. Right
            A
            Narrator: Left
            B
            Narrator: Right
            *EndChoice
            *Endif
            *Finish
            """;
        chapter.BeginAnew("B");
        chapter.Read(script, leaveAfter: 3);
        Assert.Equal("Narrator: Right", chapter.Read(script.Replace("*If", "Narrator: New\n*If"))[0]);
    }

    [Theory]
    [InlineData("Two", "Two", 0, "Three")]
    [InlineData("Two", "2", 0, "2")] // the script has changed: the last tag is the surer place
    [InlineData("#Tag_two", "#Tag_2", 0, "One")] // the tag is gone, too
    [InlineData("Two", "Two", 900, "Two")] // a damaged count
    public void ReadersReturnToTheSurestPlace(string text, string changed, int damagedCount, string next)
    {
        const string script = "*Start\nNarrator: One\n#Tag_two\nNarrator: Two\nNarrator: Three\n*Finish\n";
        chapter.BeginAnew();
        chapter.Read(script, leaveAfter: 2);
        if (damagedCount > 0)
            chapter.Progress.SetCurChapterLine(damagedCount);
        Assert.Equal("Narrator: " + next, chapter.Read(script.Replace(text, changed))[0]);
        Assert.True(StoryDirector.Instance.IsEnding());
    }

    /// <summary>The first versions counted the lines in the chapter's record. Later ones had the mark of the letters there, and among the counts.</summary>
    [Theory]
    [InlineData(2, null, "Three")]
    [InlineData(7, 1655586073, "One")] // letters of another moment
    public void ASaveOfAnOldVersionOpensAtItsPlace(int inChapter, int? inBrief, string next)
    {
        const string script = "*Start\n#Tag_one\nNarrator: One\nNarrator: Two\nNarrator: Three\n*Finish\n";
        chapter.BeginAnew();
        chapter.Read(script, leaveAfter: 2);
        var (brief, story) = (PlayerDataManager.Instance.GetStoryBrief("D001")!, PlayerDataManager.Instance.GetStoryDetail("D001")!);
        brief.LettersMarks = null!;
        if (inBrief is { } mark)
            brief.ChapterLineCounts[-1] = mark;
        (story.Chapters[1].LettersMark, story.Chapters[1].Line) = (null, inChapter);
        PlayerDataManager.Instance.Init(new PlayerModel { SimpleStoryModule = new() { StoryBriefs = { ["D001"] = brief } } });
        PlayerDataManager.Instance.InitStoryDetail("D001", story);
        Assert.Equal("Narrator: " + next, chapter.Read(script)[0]);
        Assert.Equal([1], brief.ChapterLineCounts.Keys);
    }

    /// <summary>What such a later version wrote when its reader had taken the way on the right.</summary>
    [Fact]
    public void ItsBytesLeadToItsPlace()
    {
        const string script = "*Start\n*StartChoice\nNarrator: Which?\n#door\nA. Left\nB. Right\nA\nNarrator: Left\nB\nNarrator: Right\n*EndChoice\nNarrator: Two\nNarrator: Three\n*Finish\n";
        const string brief = "jKRDb2RlpEQwMDGvQ3VyQ2hhcHRlckluZGV4AbNDaGFwdGVyUmVhZFByb2dyZXNzwLBMYXRlc3RVcGRhdGVUaW1lDapDdXN0b21OYW1lwKpSZXNldFRpbWVzALFDb21wbGV0ZWRDaGFw"
            + "dGVycwCwQ3VyU2NyaXB0VmVyc2lvbgCxQ2hhcHRlckxpbmVDb3VudHOC/85D/PD3AQazVGlja2V0Q2hlY2tlZFN0YXR1c4C0Q29tcGxldGVkQ2hhcHRlckxpc3TAsEhhc0luaGVyaXRl"
            + "ZERhdGHC";
        const string story = "hahDaGFwdGVyc4EB3gASpUluZGV4AaRMaW5lzkP88PenT3B0aW9uc4GkZG9vcoOlTGFiZWykZG9vcqdPcHRpb25zkaFCqUN1ck9wdGlvbpGhQqdWZXJzaW9uALBMYXRlc3RVcGRhdGVU"
            + "aW1lAKdDbGVhcmVkwqpBdHRyaWJ1dGVzgKlSZWFkVGltZXMArVRpY2tldENoZWNrZWTCqkNvbnRlbnRNRDXZIDY5M2IzOTQyMTQxOWM3MjQ1N2Y4OTBhM2VkY2M1OTZkr0xhc3RQb3Np"
            + "dGlvblRhZ6Rkb29yqkN1ckNsb3NldHOAqlJlc2V0VGltZXMArEhpc3RvcnlBc3NldICtQWNxdWlyZWRJdGVtc5CsSXNFdmVyTG9hZGVkwqxSZWFkRHVyYXRpb24ArUlzQWREaXNwbGF5"
            + "ZWTCrUNob3NlbkNsb3NldHOAqlN0b3J5SXRlbXOAq0N1c3RvbU5hbWVzgK1HZW5kZXJDaG9pY2VzgA==";
        PlayerDataManager.Instance.Init(new PlayerModel { SimpleStoryModule = new() { StoryBriefs = { ["D001"] = Read<BriefStoryData>(brief) } } });
        PlayerDataManager.Instance.InitStoryDetail("D001", Read<DetailStoryData>(story));
        chapter.Progress.InitCurStoryChapter("D001", 1);
        Assert.Equal("Narrator: Two", chapter.Read(script)[0]);
        Assert.Equal("B", chapter.Progress.GetOption("door"));

        static T Read<T>(string bytes) => MessagePackSerializer.Deserialize<T>(Convert.FromBase64String(bytes), MessagePackInitialize.Options);
    }

    /// <summary>The replay answers in their place, each time the same.</summary>
    [Fact]
    public void WhoseLettersAreLostStaysWhereTheFirstReturnLed()
    {
        var script = Chapter.Load("choices.fablet");
        chapter.BeginAnew("ABBD");
        chapter.Read(script, leaveAfter: 16);
        chapter.Progress.GetCurOptions().Clear();
        chapter.Read(script, leaveAfter: 3);
        for (var place = Place(); !StoryDirector.Instance.IsEnding(); place = Place())
        {
            chapter.Read(script, leaveAfter: 0);
            Assert.Equal(place, Place());
            chapter.Read(script, leaveAfter: 2);
        }

        (int?, int) Place() => (StoryDirector.Instance.ScriptInterpreter.CurLineComp?.TextLineCount, chapter.Progress.CurChapterLine);
    }

    /// <summary>The writer adds it while readers stand further on.</summary>
    [Fact]
    public void WhoMetNoConditionHasNotReadANewBranch()
    {
        const string script = "*Start\n*Scene home\n*If (Courage == 9)\n#If_D001_brave\nNarrator: Nine\n*Endif\n#Tag_D001_here\nNarrator: One\nNarrator: Two\n*Finish\n";
        chapter.BeginAnew();
        chapter.Read(script, leaveAfter: 2);
        Assert.Equal("[InstantRefreshBG home]", chapter.Read(script.Replace("*Endif", "*Elseif (Courage == 8)\n*Scene cellar\n*Endif"))[0]);
    }

    /// <summary>An older version saved none, or the script has changed.</summary>
    [Fact]
    public void ABranchWithoutASavedLetterIsFoundByItsCondition()
    {
        const string script = "*Start\n*SetAttribute Mood good #Attr_D001_mood\n*If (Mood == good)\nNarrator: One\nNarrator: Two\nNarrator: Three\n*Endif\nNarrator: Four\n*Finish\n";
        chapter.BeginAnew();
        chapter.Read(script, leaveAfter: 2);
        chapter.Progress.GetCurOptions().Clear();
        Assert.Equal("Narrator: Three", chapter.Read(script)[0]);
    }

    /// <summary>The last face of other characters may only switch their gender.</summary>
    [Fact]
    public void TheMainCharactersLastFaceIsAFaceLikeTheOthers()
    {
        const string script = """
            *Start
            *StartLookChoice MC
            *StartFaceChoice
            #Choice_D001_face
            A. Blue eyes (File W)
            B. Brown eyes (File B)
            A
            Narrator: Blue
            B
            Narrator: Brown
            Narrator: Very brown
            *EndFaceChoice
            *StartConfirm
            MC: Is that me?
            #Choice_D001_look
            A. Yes
            B. No
            *EndConfirm
            *EndLookChoice
            Narrator: One
            Narrator: Two
            *Finish
            """;
        StoryDirector.Instance.StoryConfig = new StoryConfig
        {
            _GenderConfig = new StoryGenderConfig { ChooseGender = true, Character = [new GenderChooseCharacter { Name = CommandConstants.MC }] },
        };
        chapter.BeginAnew(picks: "BBAA");
        chapter.Progress.SetGenderChoice(CommandConstants.MC, CommandConstants.FEMALE);
        Assert.Equal("Narrator: One", chapter.Read(script, leaveAfter: 18)[^1]);
        Assert.Equal("Narrator: Two", chapter.Read(script)[0]);
    }
}
