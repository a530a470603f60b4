/*
 * Measures what the game's request layer adds to a sync call, by sending the same kind of request
 * through RequestManager and through a bare HttpClient to one local server. Measure starts the
 * server on a temporary folder, points the game at it and logs in, since both ways need the user's
 * number. The local function Call drives the game's frames until a reply is in, while SendPlainly
 * simply blocks. The server is stopped before its folder is deleted.
 */
using System.IO.Compression;
using Fablet.Engine;
using Fablet.LocalServer;
using Quorvel;
using Server;
using Server.Models;
using Server.Models.Data;
using Server.Models.Request;

namespace Fablet.Bench;

/// <summary>A call of the game to its server, against the same request from a bare client.</summary>
public sealed class CallSubject : ISubject
{
    private const int Rounds = 200;

    public string Name => "calls";

    public IEnumerable<Figure> Measure()
    {
        var earlierFolder = Storage.PersistentFolder;
        var folder = Directory.CreateTempSubdirectory("fablet-bench-").FullName;
        Storage.PersistentFolder = folder;
        using var game = new HeadlessHost();
        MessagePackInitialize.Initialize();
        var host = LocalHost.Start(folder, Path.Combine(folder, "server")).GetAwaiter().GetResult();
        GameServerAddress.Current = host.Address;
        var requests = RequestManager.Instance;
        requests.Init();

        var userId = 0;
        Call(done => requests.Login("bench", ELoginType.Device, null, reply => { userId = reply.UserId; done(); }, null));
        using var client = new HttpClient();
        var (bare, own) = (new List<double>(), new List<double>());
        // In turn, so that both meet the machine in the same mood. What is on the way costs a frame in any case: here frames take no time.
        for (var round = 0; round < Rounds; round++)
        {
            // The bare request starts from the game's own envelope, so that both ways send the
            // same surrounding data.
            bare.Add(Figure.Time(() => SendPlainly(client, host.Address, requests.GetRequestModel(), userId)));
            own.Add(Figure.Time(() => Call(done => requests.SyncData(userId, null, [], _ => done(), null))));
        }
        bare.Sort();
        own.Sort();
        // Each list is sorted by itself, so this is a difference of medians and not the median of
        // paired differences. With 200 rounds the indices are 100 and 198.
        yield return new("more than a bare client takes, median", own[Rounds / 2] - bare[Rounds / 2], 5);
        yield return new("more than a bare client takes, 99 of 100", own[Rounds * 99 / 100] - bare[Rounds * 99 / 100], 5);

        host.DisposeAsync().AsTask().GetAwaiter().GetResult();
        GameServerAddress.Current = GameServerAddress.Usual;
        Storage.PersistentFolder = earlierFolder;
        Directory.Delete(folder, recursive: true);

        // Makes a blocking call of one with a callback: the flag is set by the reply, and until
        // then the host is stepped with a frame time of 0.
        void Call(Action<Action> send)
        {
            var isDone = false;
            send(() => isDone = true);
            while (!isDone)
            {
                Thread.Yield();
                game.Step(0);
            }
        }
    }

    private static void SendPlainly(HttpClient client, string address, RequestModel envelope, int userId)
    {
        (envelope.RequestId, envelope.UserId, envelope.Data) = (Guid.NewGuid().ToString(), userId, new RqSyncPlayerModel { StoryDetails = [] });
        // The inner using closes the gzip stream before ToArray is called, because its last block
        // is written on closing. A MemoryStream can still give its array after that.
        var packed = new MemoryStream();
        using (var target = new GZipStream(packed, CompressionLevel.Fastest))
            target.Write(envelope.GetRawBytes());
        using var request = new HttpRequestMessage(HttpMethod.Post, address + "/Player/Sync") { Content = new ByteArrayContent(packed.ToArray()) };
        request.Headers.Add("Custom-Content-Type", "text/msgpack");
        using var answer = client.Send(request);
        answer.EnsureSuccessStatusCode();
        answer.Content.ReadAsStream().CopyTo(Stream.Null);
    }
}
