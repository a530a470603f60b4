using Quorvel;
using Quorvel.CoreUtil;
using Quorvel.UserData;
using Server.Models.Data;
using Server.Models.Response;

namespace Fablet.GameTests;

/// <summary>One player with two devices, each in turns begun anew and left open.</summary>
public sealed class TwoDevicesTests : IDisposable
{
    private const int Turns = 7;

    private static readonly string[] Codes = ["D001", "D002", "D003"];
    private static readonly DateTime Start = new(2031, 5, 1, 12, 0, 0, DateTimeKind.Utc);

    private readonly GameWorld world = new();

    public void Dispose() => world.Dispose();

    private static PlayerDataManager Player => PlayerDataManager.Instance;

    private static PlayerStoryDataManager Story => StoryDirector.Instance.SDM;

    [Fact]
    public void WhatWasUploadedIsOnlyReadOnAndNothingPaidIsLost() => Live(first: 34, histories: 12);

    [Fact(Explicit = true)]
    public void SoInHundredsOfHistories() => Live(first: 0, histories: 500);

    private void Live(int first, int histories)
    {
        for (var seed = first; seed < first + histories; seed++)
            new History(world, seed).Live();
    }

    private sealed class History(GameWorld world, int seed)
    {
        private readonly Random random = new(seed);
        private readonly Device[] devices = [new("phone"), new("tablet")];

        /// <summary>What the server has of each story: the marks of all readings that led there, one after the other.</summary>
        private readonly Dictionary<string, string> uploaded = [];

        /// <summary>By the marks.</summary>
        private readonly Dictionary<string, int> lines = [];

        private readonly HashSet<(string Code, int Chapter)> tickets = [];
        private readonly HashSet<(string Code, string Letter)> options = [];
        private readonly HashSet<string> passes = [];
        private readonly List<string> events = [];
        private int diamonds, minutes;

        /// <summary>It logged in last: the other one's session is over.</summary>
        private Device? current;

        public void Live()
        {
            for (var turn = 0; turn < Turns; turn++)
                Play(devices[random.Next(2)], turn);
            // Each has told what it knows, and then each must know all.
            foreach (var device in devices)
                Meet(device);
            foreach (var device in devices)
            {
                Meet(device);
                Compare(device);
            }
        }

        private void Meet(Device device)
        {
            LogIn(device);
            foreach (var code in Codes.Where(Player.HasReadStory))
                Fetch(device, code);
            Upload(device);
        }

        private void Play(Device device, int turn)
        {
            var isBegun = device.Token is null || random.Next(2) == 0;
            events.Add($"{device.Name} {(isBegun ? "begins anew" : "was left open")}");
            if (isBegun)
                LogIn(device);
            else
                GoOn(device);

            for (var reading = random.Next(1, 3); reading > 0; reading--)
            {
                var code = Codes[random.Next(Codes.Length)];
                if (isBegun && Player.HasReadStory(code))
                    Fetch(device, code);
                else if (!isBegun && !device.Opened.Contains(code))
                    continue;
                device.Opened.Add(code);
                if (Player.HasReadStory(code) && random.Next(4) == 0)
                    LookInto(code);
                else
                    Read(device, code, $"{turn}{device.Name[0]}{reading} ");
                if (device == current)
                    Pay(device, code);
            }
            // The program can end before anything was uploaded.
            if (random.Next(3) > 0)
                Upload(device);
            Player.SaveLocal();
            device.Waiting = [.. UserDataManager.Instance.GetToUploadDataManifest(device.Player)];
        }

        private void Read(Device device, string code, string mark)
        {
            world.Device.Elapsed += 60_000;
            minutes++;
            Story.InitCurStoryChapter(code, 1);
            for (var left = random.Next(1, 5); left > 0; left--)
                Story.IncrExecuteLineCount();
            var marks = Story.CurChapterLastPositionTag + mark;
            Story.SaveLastPositionTag(marks);
            (device.Readings[code], lines[marks]) = (marks, Story.CurChapterLine);
            device.Kept.Add(code);
            events.Add($"  {code} {marks}");
        }

        /// <summary>Opened and closed: that is no reading.</summary>
        private void LookInto(string code)
        {
            Story.InitCurStoryChapter(code, 1);
            Story.SetCurChapterLine(Story.CurChapterLine);
            events.Add($"  {code} opened");
        }

        private void Pay(Device device, string code)
        {
            var chapter = random.Next(2, 6);
            Player.SetTicketChecked(code, chapter, true);
            Player.UpdateDirtyFlag(code);
            tickets.Add((code, chapter));
            if (random.Next(3) == 0)
            {
                Player.AddDayPassCard(code);
                passes.Add(code);
            }
            Wait(done => Player.AddDiamond(5, true, _ => done(), null, ItemSource.res_purchase));
            diamonds += 5;
            var option = random.Next(2) == 0 ? "A" : "B";
            Wait(done => Player.SpendDecentHatInStory(3, code, 1, "door", option, false, _ => done(), null));
            // An option is paid for once, on whichever device.
            if (options.Add((code, option)))
                diamonds -= 3;
            // Some of it is uploaded at once.
            Note(device);
        }

        private void LogIn(Device device)
        {
            Begin(device);
            RequestManager.Instance.GetRequestModel().CommonData!.Device = new DeviceInfo { FixedDeviceId = device.Name };
            RpLoginModel? reply = null;
            var (id, token, _) = TestServer.SignIn(ELoginType.Google, $"reader {seed}").GetAwaiter().GetResult();
            RequestManager.Instance.Login(id, ELoginType.Google, new GoogleData { IdToken = token }, answer => reply = answer, null);
            world.WaitUntil(() => reply is not null);
            GameWorld.LogIn(reply!.PlayerData, reply.OverrideByServerData);
            (device.Player, device.Token, device.Session) = (reply.UserId, RequestManager.Instance.GetRequestModel().CommonData!.Token, Player.Session);
            device.Opened.Clear();
            device.Kept = [.. UserDataManager.Instance.GetToUploadDataManifest(device.Player).Where(device.Readings.ContainsKey)];
            current = device;
        }

        /// <summary>The game that has been running all the time, and doesn't know who has logged in since.</summary>
        private void GoOn(Device device)
        {
            Begin(device);
            RequestManager.Instance.GetRequestModel().CommonData!.Token = device.Token;
            Assert.True(Player.LoadLocalPlayerData(device.Player, out var saved));
            Player.Init(Player.GetLocalPlayerModel(saved));
            Player.Session = device.Session;
            UserDataManager.Instance.PushToUploadDataManifest(device.Player, device.Waiting);
        }

        private void Upload(Device device)
        {
            Player.Save();
            Note(device);
        }

        /// <summary>What doesn't wait for its upload any more has arrived.</summary>
        private void Note(Device device)
        {
            world.WaitUntil(() => RequestManager.Instance.PendingCount == 0);
            Player.SaveLocal();
            if (device != current)
                return;
            var queue = UserDataManager.Instance;
            foreach (var code in device.Kept.Except(queue.GetToUploadDataManifest(device.Player)).Except(queue.GetUploadingDataManifest(device.Player)))
            {
                Assert.True(device.Readings[code].StartsWith(uploaded.GetValueOrDefault(code, "")), $"{Told(device)}{code} was {uploaded.GetValueOrDefault(code)}.");
                uploaded[code] = device.Readings[code];
            }
        }

        private void Fetch(Device device, string code)
        {
            if (!device.Opened.Add(code))
                return;
            Wait(done => Player.FetchStoryDetail(code, (_, isFetched) =>
            {
                Assert.True(isFetched);
                done();
            }));
            var (here, found) = (device.Readings.GetValueOrDefault(code, ""), Player.GetChapterData(code, 1)?.LastPositionTag ?? "");
            Assert.True(found.StartsWith(uploaded.GetValueOrDefault(code, "")), $"{Told(device)}{code} is {found} and was {uploaded.GetValueOrDefault(code)}.");
            // Only who has read on another way gives way.
            Assert.True(found == here || !here.StartsWith(found), $"{Told(device)}{code} is back from {here} to {found}.");
            if (found != here)
                device.Readings[code] = uploaded[code] = found;
            device.Kept.Add(code);
            CheckPlace(device, code);
        }

        private void CheckPlace(Device device, string code)
        {
            var marks = device.Readings[code];
            var found = (Player.GetChapterData(code, 1)?.LastPositionTag, Player.GetStoryBrief(code)?.ChapterLineCounts.GetValueOrDefault(1));
            Assert.True(found == (marks, lines.GetValueOrDefault(marks)), $"{Told(device)}{code} is {found} instead of {marks}.");
        }

        private void Compare(Device device)
        {
            foreach (var code in uploaded.Keys)
            {
                Assert.Equal(uploaded[code], device.Readings[code]);
                CheckPlace(device, code);
            }
            foreach (var (code, chapter) in tickets)
                Assert.True(Player.GetStoryBrief(code)!.TicketCheckedStatus.GetValueOrDefault(chapter), $"{Told(device)}The ticket for {code}, {chapter} is gone.");
            foreach (var (code, letter) in options)
                Assert.True(Player.GetChapterData(code, 1)!.Options["door"].Options.Contains(letter), $"{Told(device)}Answer {letter} in {code} costs again.");
            Assert.True(passes.IsSubsetOf(Player.DayPasses.Keys), Told(device) + "A day pass is gone.");
            Assert.True(Player.Diamond == diamonds, $"{Told(device)}{Player.Diamond} diamonds instead of {diamonds}.");
        }

        private string Told(Device device) => $"History {seed}, on the {device.Name}:\n{string.Join('\n', events)}\n";

        private void Wait(Action<Action> ask)
        {
            var isDone = false;
            ask(() => isDone = true);
            world.WaitUntil(() => isDone);
        }

        private void Begin(Device device)
        {
            world.Restart(device.FolderIn(world, seed));
            TimeUtil.SetupStartPoint(Start.AddMinutes(++minutes));
            TestServer.Connect();
        }
    }

    private sealed class Device(string name)
    {
        public string Name => name;

        public int Player { get; set; }

        /// <summary>Of its latest login.</summary>
        public string? Token { get; set; }

        /// <summary>Likewise.</summary>
        public long Session { get; set; }

        /// <summary>Since then: only these can be read in a game that was left open.</summary>
        public HashSet<string> Opened { get; } = [];

        /// <summary>Stories of which it has what is right.</summary>
        public HashSet<string> Kept { get; set; } = [];

        /// <summary>By story, as the server's.</summary>
        public Dictionary<string, string> Readings { get; } = [];

        /// <summary>For the next upload.</summary>
        public string[] Waiting { get; set; } = [];

        public string FolderIn(GameWorld world, int seed) => Directory.CreateDirectory(Path.Combine(world.Folder, $"{seed} {name}")).FullName;
    }

    /// <summary>Another device has read the first chapter since, and this one had come further before.</summary>
    [Fact]
    public void AChapterThatGivesWayBeginsAnewWithWhatWasPaidThere()
    {
        GameWorld.LogIn();
        foreach (var chapter in (int[])[1, 2])
        {
            Story.InitCurStoryChapter("D001", chapter);
            Story.SetOption("door", "B");
            Story.AddAttribute("Courage", "quay", 2);
            Story.SaveLastPositionTag("quay");
        }
        Player.GetStoryDetail("D001")!.ChosenClosets["MC"] = new() { Hairs = ["bob"], Outfits = ["gown"], Accessories = ["ear_gold"] };
        Player.SaveLocal();
        var elsewhere = new DetailStoryData
        {
            Chapters = { [1] = new ChapterData { LastPositionTag = "lamp", Options = { ["door"] = new() { Options = ["A"], CurOption = ["A"] } } } },
            ChosenClosets = { ["MC"] = new() { Accessories = ["ear_pen"] } },
        };
        var merged = Player.MergeLocalStoryDataAndServerStoryData("D001", elsewhere, overrideWithServerData: true)!;
        Assert.Equal(("lamp", "A", "AB"), ReadingOf(1));
        Assert.Equal(("", "", "B"), ReadingOf(2));
        // Nobody has been brave there yet.
        Assert.Empty(merged.Chapters[2].Attributes);
        var wardrobe = merged.ChosenClosets["MC"];
        Assert.Equal(["bob", "ear_gold", "ear_pen", "gown"], wardrobe.Hairs.Concat(wardrobe.Outfits).Concat(wardrobe.Accessories).Order());

        (string? Place, string Picked, string Owned) ReadingOf(int chapter) => merged.Chapters[chapter] is var record
            ? (record.LastPositionTag, string.Concat(record.Options["door"].CurOption), string.Concat(record.Options["door"].Options.Order())) : default;
    }

    [Fact]
    public void NothingIsLeftOfThePlayerBefore()
    {
        var (document, brief, detail) = ReadAs(7);
        GameWorld.LogIn(new SimplePlayerModel { UserId = 8 });
        Assert.Equal((false, 0), (Player.HasReadStory("D001"), Player.Diamond));
        world.Host.Run(0.5f);
        GC.Collect();
        GC.WaitForPendingFinalizers();
        GC.Collect();
        Assert.Equal((false, false, false), (document.IsAlive, brief.IsAlive, detail.IsAlive));

        GameWorld.LogIn();
        Assert.Equal(1, Player.GetStoryBrief("D001")!.ChapterLineCounts[1]);
        Assert.Equal("quay", Player.RecallStoryDetail("D001").Chapters[1].LastPositionTag);
    }

    /// <summary>A method of its own: its caller must not hold what it looks for.</summary>
    [System.Runtime.CompilerServices.MethodImpl(System.Runtime.CompilerServices.MethodImplOptions.NoInlining)]
    private static (WeakReference Document, WeakReference Brief, WeakReference Detail) ReadAs(int player)
    {
        GameWorld.LogIn(new SimplePlayerModel { UserId = player, AssetModule = new AssetModule { Diamond = 40 } });
        Story.InitCurStoryChapter("D001", 1);
        Story.IncrExecuteLineCount();
        Story.SaveLastPositionTag("quay");
        return (new(Player.DayPasses), new(Player.GetStoryBrief("D001")), new(Player.GetStoryDetail("D001")));
    }
}
