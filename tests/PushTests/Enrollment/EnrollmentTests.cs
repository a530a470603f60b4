using Fablet.PushTests.Server;
using Tamberly.Beaconry.ServerClient;

namespace Fablet.PushTests.Enrollment;

public class EnrollmentTests
{
    private static readonly PushServerClientOptions Options = new("https://push.example/api", maxResponseBodyBytes: 4096);

    private static PushInstallationEnrollment Enrollment(MemoryVault vault, IPushHttpTransport? transport = null) =>
        new(Options, "app", new SecurePushInstallationEnrollmentStore(vault, Options, "app"), transport ?? new EnrollServer());

    private static async Task<string> Code(Func<Task> call) => (await Assert.ThrowsAsync<PushInstallationEnrollmentException>(call)).SafeCode;

    [Fact]
    public async Task ACrashBetweenRequestAndReplyLeadsBackToTheSameInstallation()
    {
        await using var host = await PushHost.Start();
        // The answer arrives, but storing it fails: as after a kill.
        var exchanges = 0;
        host.Vault.BeforeExchange = () =>
        {
            if (++exchanges == 2)
                throw new IOException();
        };
        Assert.Equal("enrollment_secure_storage_failed", await Code(() => host.Enrollment.EnsureEnrolledAsync()));
        var id = host.Server.Read(records => Assert.Single(records.Installations).Id);
        Assert.Equal(id, (await host.Enrollment.EnsureEnrolledAsync()).InstallationId);
    }

    [Fact]
    public async Task SequencesAreNeverGivenTwiceAndKeysNeverChange()
    {
        var vault = new MemoryVault();
        var store = new SecurePushInstallationEnrollmentStore(vault, Options, "app");
        using var first = await store.GetOutboxProtectorAsync();
        var enrollment = Enrollment(vault);
        Assert.Equal("enrollment_required", await Code(() => enrollment.NextClientSequenceAsync()));
        await enrollment.EnsureEnrolledAsync();
        var numbers = await Task.WhenAll(Enumerable.Range(0, 20).Select(_ => Task.Run(() => Enrollment(vault).NextClientSequenceAsync())));
        Assert.Equal(Enumerable.Range(1, 20).Select(i => (long)i), numbers.Order());
        await enrollment.RotateInstallationIdAsync();
        await enrollment.TombstoneAsync();
        using var last = await store.GetOutboxProtectorAsync();
        Assert.Equal([7], last.Unprotect(first.Protect([7])));
        Assert.Equal("enrollment_deleted", await Code(() => enrollment.NextClientSequenceAsync()));
    }

    [Theory]
    [InlineData(202, "{\"projectId\":\"p\",\"appId\":\"app\",\"installationId\":\"i\"}", "enrollment_http_202")]
    [InlineData(200, "{\"projectId\":\"p\",\"appId\":\"app\",\"installationId\":\"i\",\"x\":1}", "enrollment_invalid_response")]
    [InlineData(200, "{\"projectId\":\"p\",\"appId\":\"other\",\"installationId\":\"i\"}", "enrollment_invalid_response")]
    [InlineData(200, "{\"projectId\":\"p\",\"appId\":\"app\",\"installationId\":\"a/b\"}", "enrollment_invalid_response")]
    [InlineData(200, "{\"projectId\":\"p\",\"appId\":\"app\",\"installationId\":\"CREDENTIAL\"}", "enrollment_invalid_response")]
    public async Task AnAnswerThatIsNotQuiteRightEnrollsNobody(int status, string body, string code)
    {
        var vault = new MemoryVault();
        var server = new EnrollServer { Status = status, Body = body };
        Assert.Equal(code, await Code(() => Enrollment(vault, server).EnsureEnrolledAsync()));
        server.Status = 200;
        server.Body = null;
        await Enrollment(vault, server).EnsureEnrolledAsync();
        Assert.Single(server.Credentials.Distinct());
    }

    [Fact]
    public async Task OnlyOwnRequestsAreAuthorized()
    {
        var vault = new MemoryVault();
        var enrollment = Enrollment(vault);
        var old = (await enrollment.EnsureEnrolledAsync()).InstallationId;
        var oldCredential = (await Ask(PushHttpMethod.Delete, $"installations/{old}"))!.Parameter;
        var id = await enrollment.RotateInstallationIdAsync();
        await enrollment.TombstoneAsync();

        foreach (var (method, path, installation, isOwn) in new[]
        {
            (PushHttpMethod.Patch, $"installations/{id}", null, true),
            (PushHttpMethod.Delete, $"installations/{id}", null, true),
            (PushHttpMethod.Put, $"installations/{id}/endpoints", null, true),
            (PushHttpMethod.Post, $"installations/{id}/endpoints/deactivate", null, true),
            (PushHttpMethod.Post, "events/opened", id, true),
            (PushHttpMethod.Post, "events/opened", old, false),
            (PushHttpMethod.Get, $"installations/{id}", null, false),
            (PushHttpMethod.Post, $"installations/{id}/tags", null, false),
            (PushHttpMethod.Patch, $"installations/{id}?a=1", null, false),
            (PushHttpMethod.Patch, $"installations/{id}0", null, false),
            (PushHttpMethod.Patch, $"../other/installations/{id}", (string?)null, false),
        })
            Assert.True(isOwn == await Ask(method, path, installation) is not null, $"{method} {path}");
        Assert.Equal(oldCredential, (await Ask(PushHttpMethod.Delete, $"installations/{old}"))!.Parameter);
        Assert.Null(await Ask(PushHttpMethod.Patch, $"installations/{old}"));

        Task<PushAuthorizationValue?> Ask(PushHttpMethod method, string path, string? installation = null) => enrollment.GetAuthorizationAsync(
            new PushAuthorizationContext(method, new Uri("https://push.example/api/v1/apps/app/" + path), installation));
    }

    [Fact]
    public async Task ADamagedRecordIsRefusedAndLeftAlone()
    {
        var vault = new MemoryVault();
        var store = new SecurePushInstallationEnrollmentStore(vault, Options, "app");
        var enrollment = Enrollment(vault);
        await enrollment.EnsureEnrolledAsync();
        await enrollment.RotateInstallationIdAsync();
        var sound = Convert.FromBase64String(vault.Text!);
        var random = new Random(3);
        for (var round = 0; round < 20_000; round++)
        {
            var bytes = (byte[])sound.Clone();
            for (var i = random.Next(3); i >= 0; i--)
                bytes[random.Next(bytes.Length)] = (byte)random.Next(256);
            vault.Text = Convert.ToBase64String(random.Next(4) == 0 ? bytes[..random.Next(bytes.Length)] : bytes);
            try
            {
                await store.LoadAsync(store.StorageKey);
            }
            catch (PushInstallationEnrollmentException exception)
            {
                Assert.Equal("enrollment_secure_storage_invalid", exception.SafeCode);
            }
        }
        var other = new SecurePushInstallationEnrollmentStore(vault, new PushServerClientOptions("https://other.example"), "app");
        vault.Text = Convert.ToBase64String(sound);
        Assert.Equal("enrollment_secure_storage_invalid", await Code(() => other.LoadAsync(other.StorageKey)));
    }

    [Fact]
    public async Task TheRecordOfAnEarlierBuildIsConverted()
    {
        var vault = new MemoryVault();
        using var bytes = new MemoryStream();
        using var writer = new BinaryWriter(bytes);
        var credential = "bcn_i_" + new string('a', 64);
        writer.Write(2);
        foreach (var text in new[] { "app", Options.BaseUri.AbsoluteUri, "i1", credential })
            writer.Write(text);
        writer.Write(5L);
        writer.Write(false);
        writer.Write(Enumerable.Range(0, 64).Select(i => (byte)i).ToArray());
        writer.Write("p1");
        vault.Text = Convert.ToBase64String(bytes.ToArray());

        var strict = new SecurePushInstallationEnrollmentStore(vault, Options, "app");
        Assert.Equal("enrollment_secure_storage_invalid", await Code(() => strict.LoadAsync(strict.StorageKey)));
        var store = new SecurePushInstallationEnrollmentStore(vault, Options, "app", true, "old-key");
        var snapshot = await store.LoadAsync(store.StorageKey);
        Assert.Equal(("i1", 5, 1), (snapshot!.InstallationId, snapshot.ClientSequence, snapshot.Revision));
        Assert.Equal("i1", (await strict.LoadAsync(strict.StorageKey))!.InstallationId);
        using var protector = await strict.GetOutboxProtectorAsync();
        Assert.EndsWith("old-key", protector.ProtectorId);
    }

    private sealed class EnrollServer : IPushHttpTransport
    {
        public int Status { get; set; } = 200;

        public string? Body { get; set; }

        public List<string> Credentials { get; } = [];

        public Task<PushHttpResponse> SendAsync(PushHttpRequest request, CancellationToken cancellationToken)
        {
            var credential = (string)PushJson.ParseObject(request.JsonBody!)["credential"]!;
            Credentials.Add(credential);
            var body = (Body ?? $$"""{"projectId":"p","appId":"app","installationId":"i{{Credentials.Distinct().Count()}}"}""")
                .Replace("CREDENTIAL", credential);
            return Task.FromResult(new PushHttpResponse(Status, body, body.Length, new Dictionary<string, string>()));
        }
    }
}
