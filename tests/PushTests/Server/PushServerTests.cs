/*
 * Sends enrollments over HTTP to a running server and compares the status of the answer with the
 * records that the server then holds. Each test starts a host of its own, and Enroll sends the
 * same request every time unless the test changes it. xUnit makes a new instance for each test, so
 * the client isn't shared either.
 */
using System.Net;
using Fablet.LocalServer.Push;

namespace Fablet.PushTests.Server;

public sealed class PushServerTests : IDisposable
{
    private readonly HttpClient client = new();

    public void Dispose() => client.Dispose();

    [Fact]
    public async Task WhatTheDiskDoesNotTakeIsNeverPromised()
    {
        await using var host = await PushHost.Start();
        // A folder with this name stands where the server wants to write a file, so saving fails
        // until it is deleted.
        var inTheWay = Directory.CreateDirectory(host.ServerFile + ".tmp");
        // The second try shows that the first left nothing in memory that would be answered with
        // OK.
        for (var time = 0; time < 2; time++)
            Assert.Equal(HttpStatusCode.InternalServerError, await Enroll(host));
        inTheWay.Delete();
        Assert.Equal(HttpStatusCode.OK, await Enroll(host));
        // Only what is on the disk survives this, so the count of 1 proves that the enrollment
        // answered with OK was stored.
        await host.StopServer();
        await host.RestartServer();
        Assert.Equal(1, host.Server.Read(static records => records.Installations.Count));
    }

    [Fact]
    public async Task TwoGamesOnOneMachineHaveAServerEach()
    {
        await using var host = await PushHost.Start();
        // It asks for the port that the first one holds and must start all the same. Declared
        // after the host, it is disposed before the folder with its file goes.
        await using var second = await PushServer.Start(host.ServerFile + ".second", new Uri(host.Server.Address).Port, 0);
        Assert.Equal(HttpStatusCode.OK, await Enroll(host));
        Assert.Empty(second.Read(static records => records.Installations));
    }

    /// <summary>Any page in a browser can send to this machine, and names can be bent to lead here.</summary>
    [Theory]
    [InlineData("Origin", "http://elsewhere.example")]
    [InlineData("Host", "elsewhere.example")]
    public async Task APageInABrowserChangesNothing(string header, string value)
    {
        await using var host = await PushHost.Start();
        // A Host header set by hand replaces the one from the address, while the connection still
        // goes to the local server.
        Assert.Equal(HttpStatusCode.Forbidden, await Enroll(host, request => request.Headers.Add(header, value)));
        Assert.Empty(host.Server.Read(static records => records.Installations));
    }

    private async Task<HttpStatusCode> Enroll(PushHost host, Action<HttpRequestMessage>? change = null)
    {
        // The path is appended as it stands, so Address has to end in a slash.
        using var request = new HttpRequestMessage(HttpMethod.Post, host.Server.Address + "v1/apps/fablet/installations/enroll") { Content = new StringContent("""{"credential":"c"}""") };
        change?.Invoke(request);
        using var answer = await client.SendAsync(request);
        return answer.StatusCode;
    }
}
