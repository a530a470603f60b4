/*
 * Measures how long a server program takes to answer when its database holds 1000 players and
 * 100,000 comments. A first server process creates the database, with one player and one comment
 * made through real calls; after it has ended, Multiply copies these rows by SQL. A second process
 * then serves all players, one after another: each logs in as a Reader and goes through the calls
 * in Look. The first 300 readers share one table of times, from which the figures come, and the
 * rest add load untimed.
 */
using System.Diagnostics;
using System.IO.Compression;
using MessagePack;
using Microsoft.Data.Sqlite;
using Server.Models;
using Server.Models.Data;
using Server.Models.Request;
using Server.Models.Response;

namespace Fablet.Bench;

/// <summary>A server of its own that has many players, who have talked a lot. Each of them looks at what was written.</summary>
public sealed class CrowdSubject : ISubject
{
    private const int Players = 1000, Comments = 100_000, Looking = 300;

    /// <summary>Three quarters of all comments are about one story, and a tenth of all comments answer somebody.</summary>
    private const string Topic = "S001", Other = "S002";

    private static readonly HttpClient Client = new();

    /// <summary>
    /// Milliseconds by name of call, filled by the readers that were given this table. A call that
    /// Look makes twice has two entries for each reader.
    /// </summary>
    private readonly Dictionary<string, List<double>> times = [];

    public string Name => "crowd";

    public IEnumerable<Figure> Measure()
    {
        MessagePackInitialize.Initialize();
        var folder = Directory.CreateTempSubdirectory("fablet-crowd-").FullName;
        Directory.CreateDirectory(Path.Combine(folder, "host"));
        Directory.CreateDirectory(Path.Combine(folder, "server"));
        File.WriteAllText(Path.Combine(folder, "server", "settings.json"), $$"""{ "Stories": [{ "Code": "{{Topic}}" }, { "Code": "{{Other}}" }] }""");
        // The block ends the first server before Multiply opens the database it has written.
        using (var first = new ServerProgram(folder))
        {
            // Logs in first on an empty database. Multiply relies on this player and the comment
            // below having the id 1.
            var reader = new Reader(first.Address, "reader1", null);
            var profile = new ProfileModule { Nickname = "Ada", Avatar = "3" };
            reader.Ask(new RqSyncPlayerModel
            {
                Player = new() { ProfileModule = MessagePackSerializer.Serialize(profile, MessagePackInitialize.Options), StoryModule = new byte[20_000] },
            });
            reader.Ask(new RqCommentOnTopicModel { Topic = Topic, Comment = "I would have gone back for the lantern, whatever the tide says." });
        }
        Multiply(Path.Combine(folder, "data", "game.db"));

        using (var server = new ServerProgram(folder))
        {
            // Those beyond the first 300 get null for the table and are not timed, but their
            // sessions and comments still count towards the memory read at the end.
            for (var player = 1; player <= Players; player++)
                Look(new Reader(server.Address, $"reader{player}", player <= Looking ? times : null));
            foreach (var (call, taken) in times)
            {
                taken.Sort();
                // With 300 samples this is index 297, and with 600, for the call made twice, index
                // 594.
                yield return new($"{call}, 99 of 100", taken[taken.Count * 99 / 100], 50);
            }
            yield return new("memory", server.Megabytes, 300, "MB");
        }
        Directory.Delete(folder, recursive: true);
    }

    /// <summary>
    /// What a reader does on a visit to the comments. The second request for loved comments passes
    /// on the likes and time of the last one received, to get the page after it. The first page has
    /// to hold at least four comments, as the fourth is liked. The last call writes, so the table
    /// of comments grows by one with each reader.
    /// </summary>
    private static void Look(Reader reader)
    {
        reader.Ask(new RqTopicCommentSummariesModel { Topics = [Topic, Other] });
        var loved = ((RpTopicHotCommentsModel)reader.Ask(new RqTopicHotCommentsModel { Topic = Topic, LikeAmount = -1 })).Comments!;
        reader.Ask(new RqTopicHotCommentsModel { Topic = Topic, LikeAmount = loved[^1].LikeAmount, CreateTime = loved[^1].CreateTime });
        reader.Ask(new RqTopicNewCommentsModel { Topic = Topic });
        reader.Ask(new RqCommentsModel { CommentId = loved[0].ID, IncludingMe = true });
        reader.Ask(new RqMyCommentsModel());
        reader.Ask(new RqCommentReactionModel { CommentId = loved[3].ID, Reaction = ECommentReaction.Like });
        reader.Ask(new RqCommentOnCommentModel { CommentId = loved[0].ID, Comment = "So would I." });
    }

    /// <summary>Lets all others have done what one player has. By calls of theirs this would take minutes.</summary>
    private static void Multiply(string file)
    {
        // Without pooling, disposing of the connection really closes the file, before the second
        // server opens it.
        using var database = new SqliteConnection($"Data Source={file};Pooling=False");
        database.Open();
        using var command = database.CreateCommand();
        // Builds the numbers 2 to 100,000 and joins them with row 1 of each table, all in one
        // transaction to save a commit for each row. The identities are named reader2, reader3 and
        // so on, which are the devices Measure logs in with. Comment 251 shows the arithmetic: 251
        // * 7 % 1000 + 1 makes player 758 its author, the remainder 1 of 251 % 10 makes it an
        // answer, and 1 + 251 / 100 * 2 makes it one to comment 5. Answers and the comments they
        // answer have odd numbers, so both stay with the first topic. Likes run from 0 to 19.
        command.CommandText = $"""
            BEGIN;
            CREATE TEMP TABLE numbers AS WITH RECURSIVE counted(n) AS (SELECT 2 UNION ALL SELECT n + 1 FROM counted WHERE n < {Comments}) SELECT n FROM counted;
            INSERT INTO players (id, account, document, id_token, invitation, last_login)
                SELECT n, account, document, 'token' || n, 'code' || n, last_login FROM players, numbers WHERE id = 1 AND n <= {Players};
            INSERT INTO identities SELECT 0, 'reader' || n, n FROM numbers WHERE n <= {Players};
            INSERT INTO comments (id, topic, player, thread, reply_to, time, likes, record)
                SELECT n, CASE WHEN n % 4 = 0 THEN '{Other}' ELSE topic END, 1 + n * 7 % {Players}, CASE WHEN n % 10 = 1 THEN 1 + n / 100 * 2 ELSE 0 END,
                    CASE WHEN n % 10 = 1 THEN 1 + n / 100 * 2 ELSE 0 END, time + n, n * 31 % 997 / 50, record FROM comments, numbers WHERE id = 1;
            COMMIT;
            """;
        command.ExecuteNonQuery();
    }

    /// <summary>
    /// One player's session. Creating it logs in, and the player's number and token from that reply
    /// go into each later request.
    /// </summary>
    private sealed class Reader
    {
        private readonly string address, device;
        private readonly Dictionary<string, List<double>>? times;
        private readonly int player;
        private readonly string token;

        public Reader(string address, string device, Dictionary<string, List<double>>? times)
        {
            (this.address, this.device, this.times) = (address, device, times);
            // This first request goes out with player 0 and no token, as both fields are set from
            // its answer. It is timed like any other call, under the name Login.
            var answer = Send(new RqLoginModel { LoginId = device, LoginType = ELoginType.Device });
            (player, token) = (((RpLoginModel)answer.Data!).UserId, answer.Token!);
        }

        /// <summary>
        /// A reply without data counts as a refusal and throws, so that refused calls cannot pass
        /// for quick ones.
        /// </summary>
        public ResponseModelBase Ask(RequestModelBase call) => Send(call).Data ?? throw new InvalidOperationException($"{call.GetType().Name} was refused.");

        private ResponseModel Send(RequestModelBase call)
        {
            var request = new RequestModel
            {
                RequestId = Guid.NewGuid().ToString(),
                UserId = player,
                CommonData = new() { Token = token, Device = new() { FixedDeviceId = device } },
                Data = call,
            };
            var packed = new MemoryStream();
            using (var target = new GZipStream(packed, CompressionLevel.Fastest))
                target.Write(MessagePackSerializer.Serialize(request, MessagePackInitialize.Options));
            using var message = new HttpRequestMessage(HttpMethod.Post, address) { Content = new ByteArrayContent(packed.ToArray()) };
            message.Headers.Add("Custom-Content-Type", "text/msgpack");
            // Starts after packing, so the time covers sending, the server's work, and unpacking
            // and decoding of the reply.
            var start = Stopwatch.GetTimestamp();
            using var answer = Client.Send(message);
            answer.EnsureSuccessStatusCode();
            using var body = new GZipStream(answer.Content.ReadAsStream(), CompressionMode.Decompress);
            var reply = MessagePackSerializer.Deserialize<ResponseModel>(body, MessagePackInitialize.Options);
            if (times is not null)
            {
                // Takes off the leading Rq and the trailing Model: RqMyCommentsModel becomes
                // MyComments.
                var name = call.GetType().Name[2..^"Model".Length];
                if (!times.TryGetValue(name, out var taken))
                    times.Add(name, taken = []);
                taken.Add(Stopwatch.GetElapsedTime(start).TotalMilliseconds);
            }
            return reply;
        }
    }

    /// <summary>
    /// The server as a process of its own, so that its memory can be read apart from the bench's.
    /// </summary>
    private sealed class ServerProgram : IDisposable
    {
        private readonly Process process;

        public ServerProgram(string folder)
        {
            var program = Path.Combine(AppContext.BaseDirectory, "fablet-server");
            var start = new ProcessStartInfo(program, [folder, Path.Combine(folder, "data"), "0"]) { RedirectStandardOutput = true };
            process = Process.Start(start)!;
            // Waits for the first line the program prints and takes its last word as the address.
            // The program must therefore print the address at the end of that line.
            Address = process.StandardOutput.ReadLine()!.Split(' ')[^1];
        }

        public string Address { get; }

        public double Megabytes
        {
            get
            {
                // Process keeps the values it has read once, so without a refresh an old working
                // set could be returned.
                process.Refresh();
                return process.WorkingSet64 / 1048576.0;
            }
        }

        public void Dispose()
        {
            process.Kill();
            // Kill does not wait for the end. Waiting here means the process is gone, and its
            // files with it closed, before they are opened or deleted.
            process.WaitForExit();
            process.Dispose();
        }
    }
}
