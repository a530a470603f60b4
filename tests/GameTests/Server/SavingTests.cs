using System.Diagnostics;
using Fablet.Engine;
using MessagePack;
using Quorvel;
using Quorvel.CoreUtil;
using Quorvel.UserData;
using Server.Models;
using Server.Models.Data;
using Server.Models.Response;

namespace Fablet.GameTests;

/// <summary>What a player did outlives the program, however that ends.</summary>
public sealed class SavingTests : IDisposable
{
    private const string Code = "D001";
    private readonly GameWorld world = new();

    public void Dispose() => world.Dispose();

    private static PlayerDataManager Player => PlayerDataManager.Instance;

    [Fact]
    public void KilledAtAnyMomentTheNextStartFindsTheLastCompleteState()
    {
        const int readers = 6, rounds = 3;
        var chance = new Random(20310501);
        var folders = Enumerable.Range(0, readers).Select(i => Directory.CreateDirectory(Path.Combine(world.Folder, $"reader{i}")).FullName).ToList();
        for (var round = 0; round < rounds; round++)
        {
            var patience = folders.Select(_ => (Lines: chance.Next(1, 5), Milliseconds: chance.Next(0, 12))).ToList();
            var safe = new int[readers];
            Parallel.For(0, readers, new ParallelOptions { MaxDegreeOfParallelism = readers }, i => safe[i] = ReadAndKill(folders[i], patience[i]));
            for (var i = 0; i < readers; i++)
            {
                world.Restart(folders[i]);
                GameWorld.LogIn();
                var lines = Player.GetStoryBrief(Code)!.ChapterLineCounts[1];
                Assert.True(lines >= safe[i], $"{safe[i]} lines were on the disk, {lines} are left.");
                // The two documents are of the same moment.
                Assert.Equal(Enumerable.Range(1, lines).Select(line => $"line {line}"), Player.RecallStoryDetail(Code).Chapters[1].Options.Keys);
            }
            world.Restart(world.Folder);
        }
        Assert.Empty(world.Faults);
    }

    [Fact]
    public void TwoReadersOfAStoryKeepTheirOwnPlaces()
    {
        Read(7, lines: 3);
        Read(8, lines: 1);
        world.Restart();
        Assert.Equal((3, 1), (LinesOf(7), LinesOf(8)));

        static void Read(int reader, int lines)
        {
            GameWorld.LogIn(new SimplePlayerModel { UserId = reader });
            var story = StoryDirector.Instance.SDM;
            story.InitCurStoryChapter(Code, 1);
            for (var line = 1; line <= lines; line++)
            {
                story.SetOption($"line {line}", "A");
                story.IncrExecuteLineCount();
                Player.SaveLocal();
            }
            LocalStorage.Flush();
        }

        static int LinesOf(int reader)
        {
            GameWorld.LogIn(new SimplePlayerModel { UserId = reader });
            return Player.RecallStoryDetail(Code).Chapters[1].Options.Count;
        }
    }

    /// <summary>The week's stories are noted without a mark, between two lines.</summary>
    [Fact]
    public void WhatWasNotedOnTheWayIsSavedWhenThePlayerLeaves()
    {
        GameWorld.LogIn();
        var story = StoryDirector.Instance.SDM;
        story.InitCurStoryChapter(Code, 1);
        for (var line = 0; line < 3; line++)
        {
            story.IncrExecuteLineCount();
            Player.SaveLocal();
        }
        Player.CheckChapterStoryCodeHasRead(Code);
        story.IncrExecuteLineCount();
        world.Host.Run(3);
        Player.SaveLocal();
        world.Restart();
        GameWorld.LogIn();
        Assert.True(Player.CheckChapterStoryCodeHasRead(Code));
    }

    [Theory]
    [InlineData("people", "BABABAAAB", 14)]
    [InlineData("choices", "ABBC", 7)]
    public void HalfAChapterReadIsOpenedAtTheSameLine(string name, string picks, int leaveAfter)
    {
        using var chapter = new Chapter();
        var script = Chapter.Load(name + ".fablet");
        chapter.BeginAnew(picks);
        var whole = chapter.Read(script);

        chapter.BeginAnew(picks);
        chapter.LogIn();
        var read = chapter.Read(script, leaveAfter).Length;
        var remembered = Remembered();
        chapter.ComeBack();
        Assert.Equal(remembered, Remembered());
        Assert.Equal(whole[read..], chapter.Read(script).TakeLast(whole.Length - read));

        static string Remembered()
        {
            // With each login it becomes a later reading.
            Player.GetStoryBrief(Code)!.LatestUpdateTime = 0;
            return AsJson(Player.GetStoryBrief(Code)) + AsJson(Player.GetStoryDetail(Code));
        }

        static string AsJson<T>(T record) => MessagePackSerializer.SerializeToJson(record, MessagePackInitialize.Options);
    }

    [Theory]
    [InlineData("LocalPlayerData_7.fablet.data", true, 2)]
    [InlineData("LocalPlayerData_7.fablet.data", false, 1)]
    [InlineData("LocalPlayerStoryData_7_D001.fablet.data", false, 2)]
    [InlineData("LocalSettingData.fablet.data", false, 2)]
    public void ADamagedFileIsKeptAsideAndTheGameStarts(string name, bool hasGoodCopy, int linesAfterwards)
    {
        ReadALine();
        world.Host.Close();
        var file = Path.Combine(Storage.PersistentFolder, "LocalStorage", name);
        var damaged = File.ReadAllBytes(file);
        damaged[^5] ^= 1;
        File.WriteAllBytes(file, damaged);
        if (!hasGoodCopy)
            File.WriteAllBytes(file + ".copy", damaged);

        world.Restart();
        Assert.Equal(linesAfterwards, ReadALine());
        Assert.Contains(world.Faults, fault => fault.Contains("damaged") && fault.Contains(name));
        Assert.Equal(damaged, File.ReadAllBytes(Directory.GetFiles(Path.GetDirectoryName(file)!, name + ".damaged-*").Single()));
        world.Restart();
        Assert.Equal(linesAfterwards + 1, ReadALine());

        static int ReadALine()
        {
            GameWorld.LogIn();
            UserDataManager.Instance.AddSearchHistory("lantern");
            var story = StoryDirector.Instance.SDM;
            story.InitCurStoryChapter(Code, 1);
            story.IncrExecuteLineCount();
            return story.CurChapterLine;
        }
    }

    [Theory]
    [InlineData("LocalPlayerData_7.fablet.data")]
    [InlineData("LocalPlayerStoryData_7_D001.fablet.data")]
    public void TheCopyOfALostFileStepsInUnlessAllWasDeleted(string name)
    {
        using var chapter = new Chapter();
        chapter.BeginAnew("ABBC");
        chapter.LogIn();
        chapter.Read(Chapter.Load("choices.fablet"), leaveAfter: 7);
        var read = Known();
        LoseFile(withCopy: false);
        Assert.Equal(read, Known());
        LoseFile(withCopy: true);
        Assert.NotEqual(read, Known());

        LocalStorage.DeleteAll();
        chapter.ComeBack();
        Assert.Equal((0, 0), Known());

        (int, int) Known() => (chapter.Progress.CurChapterLine, chapter.Progress.GetCurOptions().Count);

        void LoseFile(bool withCopy)
        {
            chapter.World.Host.Close();
            var file = Path.Combine(Storage.PersistentFolder, "LocalStorage", name);
            File.Delete(file);
            if (withCopy)
                File.WriteAllBytes(file + ".copy", [1]);
            chapter.ComeBack();
        }
    }

    /// <summary>The device has lost what the story remembers, with its copy. The server knows an earlier moment: its letters don't fit the later count.</summary>
    [Theory]
    [InlineData(1, "Narrator: One")]
    [InlineData(4, "Narrator: Left")] // picked at the same place, but otherwise
    public void BesideOlderLettersTheLastTagDecides(int knownAfter, string next)
    {
        const string script = """
            *Start
            #Tag_one
            Narrator: One
            Narrator: Two
            *StartChoice
            Narrator: Which?
            #Choice_D001_way
            A. Left
            B. Right
            A
            Narrator: Left
            B
            Narrator: Right
            Narrator: Far right
            *EndChoice
            Narrator: Three
            Narrator: Four
            *Finish
            """;
        using var chapter = new Chapter();
        chapter.BeginAnew(knownAfter == 1 ? "B" : "AB");
        chapter.LogIn();
        chapter.Read(script, knownAfter);
        var known = Encode(Player.GetStoryDetail(Code)!);
        Player.PostRestartChapter(Code, 1, isSave: false);
        chapter.Progress.InitCurStoryChapter(Code, 1);
        chapter.Read(script, leaveAfter: 7);
        Player.InitStoryDetail(Code, MessagePackSerializer.Deserialize<DetailStoryData>(known, MessagePackInitialize.Options));
        chapter.Progress.InitCurStoryChapter(Code, 1);
        Assert.Equal(next, chapter.Read(script, leaveAfter: 1)[0]);
    }

    [Fact]
    public void AnotherPlayersFileIsDamageAndNotAPlayerWithoutProgress()
    {
        foreach (var player in (int[])[7, 8])
        {
            GameWorld.LogIn(new SimplePlayerModel { UserId = player });
            StoryDirector.Instance.SDM.InitCurStoryChapter(Code, 1);
            world.Restart();
        }
        var (mine, others) = (PathOf(7), PathOf(8));
        File.Copy(others, mine, overwrite: true);
        Assert.Equal(7, LocalPlayerData.Create(7).UserId);
        File.Delete(mine + ".copy");
        File.Copy(others, mine, overwrite: true);
        Assert.ThrowsAny<System.Security.Cryptography.CryptographicException>(() => LocalPlayerData.Create(7));

        static string PathOf(int player) => Path.Combine(Storage.PersistentFolder, "LocalStorage", $"LocalPlayerData_{player}.fablet.data");
    }

    [Fact]
    public void WhileOneReadsTheSaveIsNeverFarBehind()
    {
        GameWorld.LogIn(new SimplePlayerModel
        {
            UserId = 7, SimpleStoryModule = Encode(new StoryModule { StoryBriefs = { ["D000"] = new BriefStoryData { Code = "D000" } } }),
        });
        var story = StoryDirector.Instance.SDM;
        story.InitCurStoryChapter(Code, 1);
        for (var line = 1; line <= 140; line++)
        {
            story.IncrExecuteLineCount();
            world.Host.Run(0.5f);
            var saved = Player.GetLocalPlayerModel(LocalPlayerData.Create(7)).SimpleStoryModule.StoryBriefs;
            Assert.Equal(["D000", Code], saved.Keys);
            Assert.InRange(saved[Code].ChapterLineCounts.GetValueOrDefault(1), line - 2, line);
        }
        story.IncrExecuteLineCount();
        GameLoop.SetPaused(true);
        Assert.Equal(141, Player.GetLocalPlayerModel(LocalPlayerData.Create(7)).SimpleStoryModule.StoryBriefs[Code].ChapterLineCounts[1]);
    }

    [Fact]
    public void WhatTheDiskRefusedIsSavedOnceItIsWell()
    {
        var obstacle = Path.Combine(world.Folder, "LocalStorage");
        File.WriteAllText(obstacle, "a file where the folder should be");
        // The second is saved while the first, which is long, is still on its way.
        foreach (var length in (int[])[20_000_000, 1])
        {
            var notes = new SaveDocument();
            notes.Put("Notes", new byte[length]);
            LocalStorage.Write("notes", notes);
            world.Host.Step();
        }
        UserDataManager.Instance.SetLastPosition("Lobby");
        LocalStorage.Flush();
        Assert.Single(world.Faults, fault => fault.Contains("Could not save"));

        File.Delete(obstacle);
        world.Restart();
        Assert.Equal("Lobby", UserDataManager.Instance.LastPosition);
        Assert.Single(LocalStorage.Read("notes")!.GetBytes("Notes"));
    }

    /// <summary>The server decides on balances, and on all else only when the device has nothing or the server says so. Read stories stay.</summary>
    [Theory]
    [InlineData(true, false, "here")]
    [InlineData(true, true, "there", "here")]
    [InlineData(false, false, "there")]
    public void ALoginBringsDeviceAndServerTogether(bool hasSave, bool isServerRight, params string[] visited)
    {
        if (hasSave)
        {
            GameWorld.LogIn();
            StoryDirector.Instance.SDM.InitCurStoryChapter("here", 1);
            world.Restart();
        }
        GameWorld.LogIn(new SimplePlayerModel
        {
            UserId = 7,
            AssetModule = new AssetModule { Diamond = 40 },
            ProfileModule = Encode(new ProfileModule { Pairing = EPairing.MM }),
            SimpleStoryModule = Encode(new StoryModule { StoryBriefs = { ["there"] = new BriefStoryData { Code = "there" } } }),
        }, isServerRight);

        var player = Player.ConvertToSimple();
        Assert.Equal(visited, MessagePackSerializer.Deserialize<StoryModule>(player.SimpleStoryModule, MessagePackInitialize.Options).StoryBriefs.Keys);
        Assert.Equal((40, EPairing.MM), (player.AssetModule.Diamond, Player.Pairing));
    }

    [Fact]
    public void OfTwoCopiesOfAStoryTheDevicesHoldsUnlessTheServerSaysOtherwise()
    {
        GameWorld.LogIn();
        var codes = (string[])["here", "replaced", "unreadable", "there"];
        foreach (var code in codes.SkipLast(1))
        {
            StoryDirector.Instance.SDM.InitCurStoryChapter(code, 1);
            StoryDirector.Instance.SDM.SaveLastPositionTag("device");
        }
        Player.CreateNewStory("there");
        Player.SaveLocal();
        Player.ClearStoryDetailStatus();

        var server = Encode(new DetailStoryData { Chapters = { [1] = new ChapterData { LastPositionTag = "server" } } });
        Assert.True(Player.MergeAll(new RpUserStoryDetailsModel
        {
            Codes = [null!, .. codes], StoryDetails = [server, server, server, [0x92, 1], server], OverrideByServerData = [true, false, true, false, true],
        }));
        Assert.Equal(["device", "server", null, "server"], codes.Select(code => Player.GetChapterData(code, 1)?.LastPositionTag));
    }

    /// <summary>The game would stand still at each start, and before each chapter.</summary>
    [Fact]
    public void WhatAServerLeavesOutStopsNobody()
    {
        GameWorld.LogIn(new SimplePlayerModel
        {
            UserId = 7,
            TaskModule = Encode(new TaskModule { DailyTasks = { [1] = null! }, WeeklyTasks = null! }),
            SimpleStoryModule = Encode(new StoryModule { StoryBriefs = { ["S001"] = new() { Code = "S001", ChapterLineCounts = null! }, ["S002"] = null! } }),
        });
        Assert.Empty(Player.DailyTaskDict);
        Assert.False(Player.HasReadStory("S002"));

        var details = Encode(new DetailStoryData { Chapters = { [1] = new ChapterData { Index = 1, Attributes = null! }, [2] = new ChapterData { Index = 3 }, [3] = null! }, StoryItems = null! });
        Assert.True(Player.MergeAll(new RpUserStoryDetailsModel { Codes = ["S001"], StoryDetails = [details], OverrideByServerData = [true] }));
        var story = StoryDirector.Instance.SDM;
        story.InitCurStoryChapter("S001", 2);
        story.InitCurrentChapterAttributes("S001", 2);
        Assert.Equal((2, 0), (story.CurChapter!.Index, Player.GetActiveStoryItemCount("S001").All));

        // Another device has played since.
        GameWorld.LogIn(new SimplePlayerModel { UserId = 7, SimpleStoryModule = Encode(new StoryModule { StoryBriefs = null! }) }, isServerRight: true);
        Assert.True(Player.HasReadStory("S001"));
    }

    /// <summary>By it the later reading is found.</summary>
    [Fact]
    public void AReadingIsLaterThanTheOneBeforeWhateverTheClockSaid()
    {
        GameWorld.LogIn();
        Player.InitStory("S001");
        var brief = Player.GetStoryBrief("S001")!;
        var ahead = brief.LatestUpdateTime = TimeUtil.MilliTimestamp + 1000 * TimeUtil.MillisPerDay;
        Player.UpdateDirtyFlag(brief);
        Assert.True(brief.LatestUpdateTime > ahead);
    }

    /// <summary>Another device has played since the last upload, but not this story.</summary>
    [Fact]
    public void AChapterFinishedAfterTheLastUploadStaysFinished()
    {
        GameWorld.LogIn();
        var story = StoryDirector.Instance.SDM;
        story.InitCurStoryChapter(Code, 1);
        story.IncrExecuteLineCount();
        var uploaded = Player.ConvertToSimple().SimpleStoryModule;
        world.Device.Elapsed += 1000;
        story.IncrCurChapterIndex();
        GameWorld.LogIn(new SimplePlayerModel { UserId = 7, SimpleStoryModule = uploaded }, isServerRight: true);
        Assert.Equal(2, Player.GetStoryBrief(Code)!.CurChapterIndex);
    }

    [Fact]
    public void WhatCouldNotBeUploadedGoesWithTheNextUpload()
    {
        GameWorld.LogIn();
        RequestManager.GameServerInfo = new() { Url = "http://127.0.0.1:9" };
        var story = StoryDirector.Instance.SDM;
        story.InitCurStoryChapter(Code, 1);
        Player.Save();
        story.InitCurStoryChapter("D002", 1);
        Player.Save();
        world.WaitUntil(() => UserDataManager.Instance.GetUploadingDataManifest(7).Count == 0);
        Assert.Equal(["", Code, "D002"], UserDataManager.Instance.GetToUploadDataManifest(7).Order());
    }

    /// <summary>The first version kept all stories in the player's document.</summary>
    [Fact]
    public void ASaveOfTheFirstVersionIsSplitIntoStories()
    {
        var old = new PlayerModel { UserId = 7, StoryModule = new StoryModule { Stories = [] } };
        foreach (var code in (string[])["D001", "D002"])
            old.StoryModule.Stories[code] = new StoryData
            {
                Code = code, CurChapterIndex = 2, Chapters = { [1] = new ChapterData { Index = 1, Line = 30, LastPositionTag = "quay" } },
            };
        foreach (var (order, product, status, tokens) in ((string, string, IAPState, string[])[])
            [("vip", "com.quorvelgame.halcyra.free.shopvip.999", IAPState.Failed, []), ("rewarded", "p", IAPState.VerifiedEndReward, ["a"]),
                ("unpaid", "p", IAPState.Failed, ["DayPassStoryCode"]), ("disputed", "p", IAPState.Failed, ["DayPassStoryCode", "a"]), ("verified", "p", IAPState.Verified, [])])
            old.PaymentModule.UnhandledPayment[order] = new IAPData { ProductId = product, Status = status, Tokens = tokens.ToDictionary(token => token) };
        var file = new SaveDocument();
        file.Put("DataVersion", 0);
        file.Put("UserId", 7);
        file.Put("Data", Encode(old));
        file.Put("Unknown", "kept");
        LocalStorage.Write("LocalPlayerData_7.fablet.data", file);

        GameWorld.LogIn();
        world.Restart();
        GameWorld.LogIn();
        Assert.Equal((2, 30), (Player.GetStoryBrief("D002")!.CurChapterIndex, Player.GetStoryBrief("D002")!.ChapterLineCounts[1]));
        Assert.Equal("quay", Player.RecallStoryDetail("D002").Chapters[1].LastPositionTag);
        var saved = LocalPlayerData.Create(7);
        Assert.Equal((1, true), (saved.DataVersion, saved.Exists("Unknown")));
        Assert.Equal(["vip", "disputed", "verified"], Player.GetLocalPlayerModel(saved).PaymentModule.UnhandledPayment.Keys);
    }

    private static byte[] Encode<T>(T value) => MessagePackSerializer.Serialize(value, MessagePackInitialize.Options);

    private static int ReadAndKill(string folder, (int Lines, int Milliseconds) patience)
    {
        using var reader = Process.Start(new ProcessStartInfo(Environment.ProcessPath!, ["--read", folder]) { RedirectStandardOutput = true })!;
        var safe = 0;
        for (var i = 0; i < patience.Lines; i++)
            safe = int.Parse(reader.StandardOutput.ReadLine() ?? throw new InvalidOperationException("The reader ended by itself."));
        Thread.Sleep(patience.Milliseconds);
        reader.Kill();
        reader.WaitForExit();
        return safe;
    }
}
