using Quorvel;
using Quorvel.CoreUtil;
using Quorvel.UserData;
using Server.Models.Data;
using Server.Models.Response;

namespace Fablet.GameTests;

/// <summary>One player with two devices, each with and without a connection in turns.</summary>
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
    public void TheLaterReadingOfEachStoryWinsAndNothingPaidIsLost() => Live(histories: 25);

    [Fact(Explicit = true)]
    public void SoInHundredsOfHistories() => Live(histories: 500);

    private void Live(int histories)
    {
        for (var seed = 0; seed < histories; seed++)
            new History(world, seed).Live();
    }

    private sealed class History(GameWorld world, int seed)
    {
        private readonly Random random = new(seed);
        private readonly Device[] devices = [new("phone"), new("tablet")];
        private readonly Dictionary<string, (string Mark, int Lines)> readings = [];
        private readonly HashSet<(string Code, int Chapter)> tickets = [];
        private readonly HashSet<string> passes = [], options = [];
        private readonly List<string> events = [];
        private int diamonds, minutes;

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
            foreach (var code in readings.Keys.Where(Player.HasReadStory))
                Fetch(code);
            Upload();
        }

        private void Play(Device device, int turn)
        {
            var isOnline = device.Token is null || random.Next(2) == 0;
            events.Add($"{device.Name} {(isOnline ? "online" : "offline")}");
            if (isOnline)
                LogIn(device);
            else
                GoOnWithoutConnection(device);

            for (var reading = random.Next(1, 3); reading > 0; reading--)
            {
                var code = Codes[random.Next(Codes.Length)];
                if (isOnline && Player.HasReadStory(code))
                    Fetch(code);
                else if (!isOnline && !device.Opened.Contains(code))
                    continue;
                device.Opened.Add(code);
                Read(code, $"{turn}{device.Name}{reading}");
                if (isOnline)
                    Pay(code);
            }
            // The program can end before anything was uploaded.
            if (isOnline ? random.Next(3) > 0 : random.Next(3) == 0)
                Upload();
            Player.SaveLocal();
            device.Waiting = [.. UserDataManager.Instance.GetToUploadDataManifest(device.Player)];
        }

        private void Read(string code, string mark)
        {
            world.Device.Elapsed += 60_000;
            minutes++;
            Story.InitCurStoryChapter(code, 1);
            for (var lines = random.Next(1, 5); lines > 0; lines--)
                Story.IncrExecuteLineCount();
            Story.SaveLastPositionTag(mark);
            readings[code] = (mark, Story.CurChapterLine);
            events.Add($"  {code} {readings[code]}");
        }

        private void Pay(string code)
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
            if (options.Add(code + option))
                diamonds -= 3;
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
            (device.Player, device.Token) = (reply.UserId, RequestManager.Instance.GetRequestModel().CommonData!.Token);
            device.Opened.Clear();
        }

        /// <summary>The game that has been running all the time.</summary>
        private void GoOnWithoutConnection(Device device)
        {
            Begin(device);
            RequestManager.Instance.GetRequestModel().CommonData!.Token = device.Token;
            Assert.True(Player.LoadLocalPlayerData(device.Player, out var saved));
            Player.Init(Player.GetLocalPlayerModel(saved));
            UserDataManager.Instance.PushToUploadDataManifest(device.Player, device.Waiting);
        }

        private void Upload()
        {
            Player.Save();
            world.WaitUntil(() => RequestManager.Instance.PendingCount == 0);
        }

        private void Fetch(string code)
        {
            if (!Player.ContainsStoryDetail(code))
                Wait(done => Player.FetchStoryDetail(code, (_, isFetched) =>
                {
                    Assert.True(isFetched);
                    done();
                }));
        }

        private void Compare(Device device)
        {
            var history = $"History {seed}, on the {device.Name}:\n{string.Join('\n', events)}\n";
            foreach (var (code, reading) in readings)
            {
                var found = (Player.GetChapterData(code, 1)?.LastPositionTag, Player.GetStoryBrief(code)?.ChapterLineCounts.GetValueOrDefault(1));
                Assert.True(found == reading, $"{history}{code} is {found}.");
            }
            foreach (var (code, chapter) in tickets)
                Assert.True(Player.GetStoryBrief(code)!.TicketCheckedStatus.GetValueOrDefault(chapter), $"{history}The ticket for {code}, {chapter} is gone.");
            Assert.True(passes.IsSubsetOf(Player.DayPasses.Keys), history + "A day pass is gone.");
            Assert.True(Player.Diamond == diamonds, $"{history}{Player.Diamond} diamonds instead of {diamonds}.");
        }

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

        /// <summary>Since then: only these can be read without a connection.</summary>
        public HashSet<string> Opened { get; } = [];

        /// <summary>For the next upload.</summary>
        public string[] Waiting { get; set; } = [];

        public string FolderIn(GameWorld world, int seed) => Directory.CreateDirectory(Path.Combine(world.Folder, $"{seed} {name}")).FullName;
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
