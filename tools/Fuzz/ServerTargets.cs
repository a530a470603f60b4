using System.Net;
using System.Reflection;
using Fablet.LocalServer;
using Fablet.LocalServer.Push;
using Fablet.ProtocolTests;
using MessagePack;
using Server.Models;
using Server.Models.Data;
using Server.Models.Request;
using Server.Models.Response;

namespace Fablet.Fuzz;

/// <summary>What players and programs on the same machine send to the local servers.</summary>
internal sealed class ServerTargets : IDisposable
{
    private const string Story = "S001";

    private readonly string folder = Directory.CreateTempSubdirectory("fablet-fuzz-").FullName;
    private readonly HttpClient client = new();
    private readonly GameServer game;
    private readonly PushServer push;
    private (int Player, string? Token) session;

    public ServerTargets()
    {
        var settings = new ServerSettings { Stories = [new() { Code = Story }], Players = new() { Diamonds = 1000 } };
        var versionInfo = new VersionInfoModel { GameServer = new() { Url = "http://127.0.0.1" } };
        game = new GameServer(folder, settings, versionInfo, TimeProvider.System, isDebug: true, static _ => { });
        session = LogIn();
        push = PushServer.Start(Path.Combine(folder, "push.json"), 0).GetAwaiter().GetResult();
    }

    public IEnumerable<Target> All =>
    [
        .. Sample.Records.Where(static type => type.IsSubclassOf(typeof(RequestModelBase))).Select(type =>
            new Target($"Server's {type.Name}", new RequestModel { CommonData = new(), Data = Call(type) }.GetRawBytes(), Ask)),
        new("Push server", """{"credential":"c","a":[1,{"b":null}]}"""u8.ToArray(), Enroll),
    ];

    public void Dispose()
    {
        push.DisposeAsync().AsTask().GetAwaiter().GetResult();
        game.Dispose();
        client.Dispose();
        Directory.Delete(folder, recursive: true);
    }

    /// <summary>About something that exists.</summary>
    private static RequestModelBase Call(Type type)
    {
        var call = (RequestModelBase)Sample.Of(type)!;
        foreach (var field in type.GetFields(BindingFlags.Instance | BindingFlags.Public).Where(static field => field.FieldType == typeof(string)))
            if (field.Name is "Topic" or "Code" or "StoryCode")
                field.SetValue(call, Story);
            else if (field.Name == "CommentId")
                field.SetValue(call, "1");
        return call;
    }

    /// <summary>As a player who is logged in: everything else is refused before it does anything.</summary>
    private bool Ask(byte[] input)
    {
        RequestModel? request;
        try
        {
            request = MessagePackSerializer.Deserialize<RequestModel?>(input);
        }
        catch (MessagePackSerializationException)
        {
            return false;
        }
        if (request is null)
            return false;
        request.RequestId = Guid.NewGuid().ToString();
        (request.UserId, (request.CommonData ??= new()).Token) = session;
        // Some calls end the session.
        if (game.Answer(request).ReturnCode == ECode.InvalidToken)
            session = LogIn();
        return true;
    }

    private (int, string?) LogIn()
    {
        var answer = game.Answer(new RequestModel { RequestId = Guid.NewGuid().ToString(), Data = new RqLoginModel { LoginId = "fuzz", LoginType = ELoginType.Device } });
        return (((RpLoginModel)answer.Data!).UserId, answer.Token);
    }

    private bool Enroll(byte[] input)
    {
        using var answer = client.PostAsync($"{push.Address}v1/apps/fablet/installations/enroll", new ByteArrayContent(input)).GetAwaiter().GetResult();
        return answer.StatusCode switch
        {
            HttpStatusCode.OK => true,
            HttpStatusCode.BadRequest => false,
            var status => throw new FindingException($"answers with {status}"),
        };
    }
}
