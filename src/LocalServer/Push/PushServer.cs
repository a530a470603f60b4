using System.Security.Cryptography;
using System.Text;
using System.Text.Json;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;

namespace Fablet.LocalServer.Push;

/// <summary>
/// The push server for one machine: knows who is installed, where messages for them go and what became of them. A request that comes twice
/// is done once, and an old report never overwrites a newer one.
/// </summary>
public sealed class PushServer : IAsyncDisposable
{
    /// <summary>Where games on this machine look for it.</summary>
    public const int UsualPort = 5081;

    private const string ProjectId = "fablet-local";
    private const int MaximumBodyBytes = 1_048_576;
    private const int MaximumAnswers = 256;
    private const int MaximumEvents = 10_000;

    private readonly Lock gate = new();
    private readonly WebApplication app;
    private readonly string file;
    private readonly PushRecords records;

    /// <summary>The disk didn't take what has changed.</summary>
    private bool isUnsaved;

    private PushServer(WebApplication app, string file)
    {
        this.app = app;
        this.file = file;
        records = Load(file);
    }

    /// <summary>Ends in a slash, as the games' push settings want it.</summary>
    public string Address { get; private set; } = "";

    /// <param name="file">Where it keeps what it knows.</param>
    /// <param name="ports">The first free one counts. The same each time: installations belong to an address. 0: any.</param>
    /// <exception cref="IOException">All are taken.</exception>
    public static async Task<PushServer> Start(string file, params int[] ports)
    {
        for (var next = 0; ; next++)
        {
            var app = Guest.Build(ports[next], MaximumBodyBytes);
            var server = new PushServer(app, file);
            app.Run(server.Answer);
            try
            {
                await app.StartAsync().ConfigureAwait(false);
                server.Address = app.Urls.First() + "/";
                return server;
            }
            catch (IOException)
            {
                await app.DisposeAsync().ConfigureAwait(false);
                if (next + 1 == ports.Length)
                    throw;
            }
        }
    }

    public ValueTask DisposeAsync() => app.DisposeAsync();

    /// <summary>Looks at what the server knows. Nothing changes meanwhile.</summary>
    public T Read<T>(Func<PushRecords, T> look)
    {
        lock (gate)
            return look(records);
    }

    private async Task Answer(HttpContext context)
    {
        if (Guest.IsFromPage(context.Request))
        {
            context.Response.StatusCode = StatusCodes.Status403Forbidden;
            return;
        }
        Reply reply;
        try
        {
            using var body = new MemoryStream();
            await context.Request.Body.CopyToAsync(body, context.RequestAborted).ConfigureAwait(false);
            var path = context.Request.Path.Value!.Split('/', StringSplitOptions.RemoveEmptyEntries);
            reply = path is ["v1", "apps", var appId, .. var rest]
                ? Handle(new Call(
                    context.Request.Method, appId, rest, body.ToArray(), Header("Authorization"), Header("Idempotency-Key")))
                : Fault(404, "not_found");
        }
        catch (Exception exception) when (exception is JsonException or InvalidOperationException or KeyNotFoundException or FormatException)
        {
            reply = Fault(400, "invalid_request");
        }
        context.Response.StatusCode = reply.Status;
        context.Response.ContentType = "application/json; charset=utf-8";
        await context.Response.Body.WriteAsync(Encoding.UTF8.GetBytes(reply.Body), context.RequestAborted).ConfigureAwait(false);

        string? Header(string name) => context.Request.Headers.TryGetValue(name, out var value) ? value.ToString() : null;
    }

    private readonly record struct Reply(int Status, string Body);

    private sealed record Call(string Method, string AppId, string[] Path, byte[] Body, string? Authorization, string? Key)
    {
        public JsonElement Json => JsonDocument.Parse(Body).RootElement;

        public string Hash => Convert.ToHexStringLower(SHA256.HashData([.. Encoding.UTF8.GetBytes($"{Method} {string.Join('/', Path)}\n"), .. Body]));
    }

    private static Reply Fault(int status, string code) => new(status, Written(json => json.WriteString("code", code)));

    private static string Written(Action<Utf8JsonWriter> members)
    {
        using var stream = new MemoryStream();
        using (var json = new Utf8JsonWriter(stream))
        {
            json.WriteStartObject();
            members(json);
            json.WriteEndObject();
        }
        return Encoding.UTF8.GetString(stream.ToArray());
    }

    private Reply Handle(Call call)
    {
        lock (gate)
        {
            // The last change wasn't saved. Its request will come again, and would be told that all is done.
            if (isUnsaved)
                Save();
            return (call.Method, call.Path) switch
            {
                ("POST", ["installations", "enroll"]) => Enroll(call),
                ("POST", ["events", "received" or "opened" or "converted"]) => RecordEvent(call),
                (_, ["installations", var id, .. var what]) => HandleInstallation(call, id, what),
                _ => Fault(404, "not_found"),
            };
        }
    }

    private static string HashOf(string credential) => Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(credential)));

    private Reply Enroll(Call call)
    {
        var credential = call.Json.GetProperty("credential").GetString();
        if (string.IsNullOrEmpty(credential) || credential.Length > 256)
            return Fault(400, "invalid_request");
        var hash = HashOf(credential);
        var installation = records.Installations.Find(one => one.CredentialHash == hash && one.AppId == call.AppId);
        if (installation is null)
        {
            installation = new PushInstallation { Id = Guid.NewGuid().ToString("N"), AppId = call.AppId, CredentialHash = hash };
            records.Installations.Add(installation);
            Save();
        }
        if (installation.IsDeleted)
            return Fault(410, "installation_deleted");
        return new Reply(200, Written(json =>
        {
            json.WriteString("projectId", ProjectId);
            json.WriteString("appId", call.AppId);
            json.WriteString("installationId", installation.Id);
        }));
    }

    /// <summary>Null: the request isn't that installation's.</summary>
    private PushInstallation? Authorized(Call call, string? installationId)
    {
        const string scheme = "Bearer ";
        if (call.Authorization?.StartsWith(scheme, StringComparison.Ordinal) != true)
            return null;
        var hash = Encoding.ASCII.GetBytes(HashOf(call.Authorization[scheme.Length..]));
        return records.Installations.Find(one => one.Id == installationId && one.AppId == call.AppId
            && CryptographicOperations.FixedTimeEquals(Encoding.ASCII.GetBytes(one.CredentialHash), hash));
    }

    private Reply HandleInstallation(Call call, string id, string[] what)
    {
        if (Authorized(call, id) is not { } installation)
            return Fault(401, "unauthorized");
        if (call.Key is not null && installation.Answers.Find(answer => answer.Key == call.Key) is { } known)
            return known.RequestHash == call.Hash ? new Reply(known.Status, known.Body) : Fault(409, "idempotency_key_reused");
        var isDeletion = call.Method == "DELETE" && what.Length == 0;
        if (installation.IsDeleted && !isDeletion)
            return Fault(410, "installation_deleted");
        var reply = (call.Method, what) switch
        {
            ("PATCH", []) => Change(installation, () =>
            {
                foreach (var member in call.Json.EnumerateObject())
                    installation.Metadata[member.Name] = member.Value.ToString();
            }),
            ("PUT", ["tags"]) => Change(installation, () => installation.Tags = Map(call.Json.GetProperty("tags"), tag => tag.GetString()!)),
            ("PUT", ["subscriptions"]) => Change(
                installation, () => installation.Subscriptions = Map(call.Json.GetProperty("subscriptions"), one => one.GetBoolean())),
            ("PUT", ["endpoints"]) => ChangeEndpoint(
                call, installation, call.Json.GetProperty("registrationId").GetString() ?? throw new FormatException()),
            ("POST", ["endpoints", "deactivate"]) => ChangeEndpoint(call, installation, null),
            _ when isDeletion => Delete(installation),
            _ => Fault(404, "not_found"),
        };
        if (reply.Status != 200)
            return reply;
        if (call.Key is not null)
        {
            installation.Answers.Add(new PushAnswer(call.Key, call.Hash, reply.Status, reply.Body));
            if (installation.Answers.Count > MaximumAnswers)
                installation.Answers.RemoveAt(0);
        }
        Save();
        return reply;
    }

    private static SortedDictionary<string, T> Map<T>(JsonElement members, Func<JsonElement, T> read)
    {
        var map = new SortedDictionary<string, T>(StringComparer.Ordinal);
        foreach (var member in members.EnumerateObject())
            map[member.Name] = read(member.Value);
        return map;
    }

    private static Reply Change(PushInstallation installation, Action change)
    {
        change();
        installation.Revision++;
        return new Reply(200, Written(json =>
        {
            json.WriteNumber("revision", installation.Revision);
            json.WriteString("status", "active");
        }));
    }

    /// <param name="registrationId">Null: no messages any more.</param>
    private static Reply ChangeEndpoint(Call call, PushInstallation installation, string? registrationId)
    {
        var sequence = call.Json.GetProperty("clientSequence").GetInt64();
        // A report that comes again, since its answer was lost, isn't stale and changes nothing.
        var isStale = sequence < installation.ClientSequence;
        if (sequence > installation.ClientSequence)
        {
            installation.ClientSequence = sequence;
            installation.RegistrationId = registrationId;
            installation.IsActive = registrationId is not null;
            installation.Revision++;
        }
        return new Reply(200, Written(json =>
        {
            json.WriteBoolean("stale", isStale);
            json.WriteNumber("revision", installation.Revision);
            json.WriteString("status", installation.IsActive ? "active" : "disabled");
        }));
    }

    private static Reply Delete(PushInstallation installation)
    {
        var wasThere = !installation.IsDeleted;
        installation.IsDeleted = true;
        installation.IsActive = false;
        installation.RegistrationId = null;
        installation.Metadata.Clear();
        installation.Tags.Clear();
        installation.Subscriptions.Clear();
        return new Reply(200, Written(json => json.WriteBoolean("deleted", wasThere)));
    }

    private Reply RecordEvent(Call call)
    {
        var body = call.Json;
        if (Authorized(call, body.GetProperty("installationId").GetString()) is not { } installation)
            return Fault(401, "unauthorized");
        if (installation.IsDeleted)
            return Fault(410, "installation_deleted");
        var kind = call.Path[1];
        var deliveryId = body.GetProperty("deliveryId").GetString() ?? throw new FormatException();
        var isNew = !records.Events.Exists(
            one => one.InstallationId == installation.Id && one.Kind == kind && one.DeliveryId == deliveryId);
        if (isNew)
        {
            records.Events.Add(new PushEvent(installation.Id, kind, deliveryId, body.GetProperty("occurredAt").GetString() ?? ""));
            if (records.Events.Count > MaximumEvents)
                records.Events.RemoveAt(0);
            Save();
        }
        return new Reply(isNew ? 202 : 200, Written(json =>
        {
            json.WriteString("deliveryId", deliveryId);
            json.WriteString("kind", kind);
            json.WriteBoolean("accepted", isNew);
            json.WriteBoolean("replayed", !isNew);
        }));
    }

    private static PushRecords Load(string file)
    {
        if (!File.Exists(file))
            return new PushRecords();
        try
        {
            return JsonSerializer.Deserialize(File.ReadAllBytes(file), PushRecordsFormat.Default.PushRecords) ?? new PushRecords();
        }
        catch (JsonException)
        {
            File.Move(file, file + ".damaged", overwrite: true);
            return new PushRecords();
        }
    }

    /// <summary>Before the answer, which is a promise.</summary>
    private void Save()
    {
        isUnsaved = true;
        Directory.CreateDirectory(Path.GetDirectoryName(Path.GetFullPath(file))!);
        var temporary = file + ".tmp";
        using (var stream = PrivateFile.Open(temporary, FileMode.Create))
        {
            JsonSerializer.Serialize(stream, records, PushRecordsFormat.Default.PushRecords);
            stream.Flush(flushToDisk: true);
        }
        File.Move(temporary, file, overwrite: true);
        isUnsaved = false;
    }
}
