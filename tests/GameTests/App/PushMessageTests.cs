using Fablet.Engine;
using Fablet.LocalServer.Push;
using Quorvel.Analytics;
using Quorvel.Beaconry;
using Tamberly.Beaconry.FirebaseOrvane;

namespace Fablet.GameTests;

public sealed class PushMessageTests : IDisposable
{
    private readonly GameWorld world = new();
    private readonly string packaged = Storage.PackagedFolder;
    private readonly PushServer server;
    private readonly List<string> heard = [];

    public PushMessageTests()
    {
        server = Task.Run(() => PushServer.Start(Path.Combine(world.Folder, "push.json"), 0)).Result;
        MessagingService.Current = null;
        TalewispIntegration.NotificationText += Hear;
    }

    public void Dispose()
    {
        world.Host.Close();
        world.Dispose();
        Task.Run(async () => await server.DisposeAsync()).Wait();
        TalewispIntegration.NotificationText -= Hear;
        MessagingService.Current = null;
        Storage.PackagedFolder = packaged;
        TalewispHost.ServerAddress = null;
    }

    private void Hear(string? title, string? body, bool opened) => heard.Add($"{title}{(opened ? " opened" : "")}");

    [Fact]
    public void AMessageLeavesTheNotificationsOfOthersAlone()
    {
        var folder = Path.Combine(world.Folder, "Messages");
        using var service = new FolderMessagingService(folder);
        var opened = new List<string?>();
        service.MessageReceived += message => opened.AddRange(message.NotificationOpened ? [message.Title] : []);
        GameLoop.SetPaused(true);
        Send("first");
        Send("second");
        world.Notifications.Open("first");
        Send("third");
        Assert.Equal(["second", "third"], world.Notifications.Scheduled.Values.Select(one => one.Title).Order());
        Assert.Equal(["first"], opened);

        void Send(string title)
        {
            SafeFile.Replace(Path.Combine(folder, title + ".json"), $$"""{"title":"{{title}}"}""");
            world.WaitUntil(() => world.Notifications.Scheduled.Values.Any(one => one.Title == title));
        }
    }

    [Theory]
    [InlineData("""{ "title": "Hello" """, "hello.json is no message")]
    [InlineData("""{ "data": { "bcn_payload": "{\"title\":\"Hello\",}" } }""", "In \"bcn_payload\": A JSON object property name must be a string. Offset 17.")]
    [InlineData("""{ "data": { "bcn_payload": "{\"title\":5}" } }""", "hello.json is no message")]
    public void AMessageThatStaysBrokenIsTold(string text, string fault)
    {
        var folder = Path.Combine(world.Folder, "Messages");
        using var service = new FolderMessagingService(folder);
        service.MessageReceived += static _ => { };
        SafeFile.Replace(Path.Combine(folder, "hello.json"), text);
        world.WaitUntil(() => world.Faults.Any(told => told.Contains(fault)));
        Assert.True(File.Exists(Path.Combine(folder, "hello.json")));
    }

    private void StartServices()
    {
        new SceneObject("Services").Add<FirebaseInit>();
        world.WaitUntil(static () => FirebaseInit.IsFirebaseReady);
    }

    private void StartPush()
    {
        Storage.PackagedFolder = Path.Combine(ProjectFolder.Root, "src/Desktop/Push");
        TalewispHost.ServerAddress = server.Address;
        StartServices();
        TalewispIntegration.SetNotificationsEnabled(true);
        TalewispHost.Create();
        Assert.Equal("NotStarted", TalewispHost.Status);
        world.WaitUntil(static () => TalewispHost.Status == "Ready");
    }

    /// <summary>The build's settings name a place on this machine. Whoever stands there belongs to another game.</summary>
    [Fact]
    public void AGameWithoutAPushServerAsksNobodyElses()
    {
        Storage.PackagedFolder = Directory.CreateDirectory(Path.Combine(world.Folder, "packaged")).FullName;
        foreach (var file in Directory.GetFiles(Path.Combine(ProjectFolder.Root, "src/Desktop/Push")))
            File.WriteAllText(Path.Combine(Storage.PackagedFolder, Path.GetFileName(file)), File.ReadAllText(file).Replace("http://127.0.0.1:5081/", server.Address));
        StartServices();
        TalewispIntegration.SetNotificationsEnabled(true);
        TalewispHost.Create();
        for (var frame = 0; frame < 500; frame++, Thread.Sleep(1))
            world.Host.Step();
        Assert.Empty(server.Read(static records => records.Installations));
    }

    /// <summary>The whole way: a file for the messaging service, the game, and what the push server hears.</summary>
    [Fact]
    public void AMessageReachesTheGameWhetherItRunsRestsOrIsClosed()
    {
        StartPush();
        Send("runs", "d1");
        Send("runs", "d1", opened: true);
        world.WaitUntil(() => heard.Count == 2 && Events() is "d1:opened d1:received");
        GameLoop.SetPaused(true);
        Send("rests", "d2");
        Send("rests", "d2", opened: true);
        world.WaitUntil(() => Events() is "d1:opened d1:received d2:opened d2:received");
        GameLoop.SetPaused(false);
        world.WaitUntil(() => heard.Count == 4);

        Scenes.FindFirst<TalewispHost>()!.Object.Destroy();
        world.WaitUntil(static () => TalewispHost.Status == "Stopped" && TalewispHost.Stopped.IsCompletedSuccessfully);
        world.Restart();
        // The second is the player's tap, which starts the game.
        Send("closed", "d3");
        Send("closed", "d3", opened: true);
        StartServices();
        TalewispHost.Create();
        world.WaitUntil(() => heard.Count == 6);
        Assert.Equal(["closed", "closed opened", "rests", "rests opened", "runs", "runs opened"], heard.Order());
        world.WaitUntil(() => Events() is "d1:opened d1:received d2:opened d2:received d3:opened d3:received");
        Assert.Single(server.Read(records => records.Installations));

        string Events() => server.Read(records => string.Join(' ', records.Events.Select(one => $"{one.DeliveryId}:{one.Kind}").Order()));

        void Send(string title, string delivery, bool opened = false) => SafeFile.Replace(
            Path.Combine(world.Folder, "Messages", $"{title}{opened}.json"),
            $$"""{"data":{"bcn_payload":"{\"deliveryId\":\"{{delivery}}\",\"title\":\"{{title}}\"}"},"opened":{{(opened ? "true" : "false")}}}""");
    }
}
