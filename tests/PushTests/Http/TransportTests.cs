using System.Net;
using System.Net.Sockets;
using System.Text;
using Tamberly.Beaconry.ServerClient;

namespace Fablet.PushTests.Http;

public class TransportTests
{
    private static readonly PushServerClientOptions Options =
        new("https://push.example/api", requestTimeout: TimeSpan.FromSeconds(1), maxRequestBodyBytes: 20, maxResponseBodyBytes: 10);

    private static Task<PushHttpResponse> Send(
        Func<HttpRequestMessage, HttpResponseMessage> server, PushHttpRequest? request = null, IPushAuthorizationProvider? provider = null) =>
        new PushHttpTransport(Options, provider, new Server(server), true)
            .SendAsync(request ?? new PushHttpRequest(PushHttpMethod.Get, ["v1", "a b"], query: new Dictionary<string, string> { ["b"] = "2", ["a"] = "1" }), default);

    [Fact]
    public async Task ARequestStaysBelowTheServersAddressAndItsSecretsHidden()
    {
        HttpRequestMessage? sent = null;
        var response = await Send(request =>
        {
            sent = request;
            var answer = new HttpResponseMessage(HttpStatusCode.ServiceUnavailable) { Content = new StringContent("{\"a\":\"é\"}") };
            answer.Headers.Add("Set-Cookie", "secret");
            answer.Headers.TryAddWithoutValidation("Retry-After", "1\t2");
            answer.Headers.TryAddWithoutValidation("ETag", new string('x', 5000));
            return answer;
        });
        Assert.Equal("https://push.example/api/v1/a%20b?a=1&b=2", sent!.RequestUri!.AbsoluteUri);
        Assert.Equal((503, "{\"a\":\"é\"}", 10), (response.StatusCode, response.Body, response.BodyByteCount));
        Assert.Equal(("<redacted>", "1?2"), (response.Headers["set-cookie"], response.Headers["Retry-After"]));
        Assert.EndsWith("x<truncated>", response.Headers["ETag"]);
    }

    [Theory]
    [InlineData("large", PushHttpFailureKind.ResponseTooLarge)]
    [InlineData("latin", PushHttpFailureKind.InvalidResponse)]
    [InlineData("damaged", PushHttpFailureKind.InvalidResponse)]
    [InlineData("network", PushHttpFailureKind.Network)]
    [InlineData("broken", PushHttpFailureKind.Network)]
    [InlineData("stream", PushHttpFailureKind.Network)]
    [InlineData("provider", PushHttpFailureKind.Authorization)]
    [InlineData("silent provider", PushHttpFailureKind.Timeout)]
    [InlineData("own size", PushHttpFailureKind.RequestTooLarge)]
    public async Task EveryFailureHasItsKind(string failure, PushHttpFailureKind kind)
    {
        var request = new PushHttpRequest(PushHttpMethod.Post, ["x"], failure == "own size" ? "\"" + new string('a', 19) + "\"" : "{}");
        var provider = failure.EndsWith("provider") ? new Provider(failure == "provider") : null;
        var fault = await Assert.ThrowsAsync<PushHttpTransportException>(() => Send(
            _ => failure switch
            {
                "large" => new HttpResponseMessage { Content = new StreamContent(new MemoryStream(new byte[11])) },
                "latin" => new HttpResponseMessage { Content = new StringContent("a", Encoding.Latin1) },
                "damaged" => new HttpResponseMessage { Content = new ByteArrayContent([0xC3]) },
                "network" => throw new HttpRequestException(),
                "broken" => throw new SocketException(),
                _ => throw new IOException(),
            },
            request, provider));
        Assert.Equal(kind, fault.FailureKind);
    }

    [Theory]
    [InlineData("https://host", "https://host/")]
    [InlineData("HTTPS://HOST:443/api", "https://host/api/")]
    [InlineData(" https://host", "A base URL without surrounding whitespace is required.")]
    [InlineData("/api", "The server base URL must be absolute.")]
    [InlineData("http://localhost", "Plain HTTP is disabled. Opt in explicitly for an isolated development host.")]
    [InlineData("ftp://host", "The server base URL must use HTTPS.")]
    [InlineData("https://me@host", "Credentials must not be embedded in the server base URL.")]
    [InlineData("https://host/?a", "The server base URL cannot contain a query or fragment.")]
    [InlineData("https://host/a%2Fb", "The server base URL contains an unsafe path segment.")]
    public void AServersAddressHasOneForm(string address, string result)
    {
        try
        {
            Assert.Equal(result, new PushServerClientOptions(address).BaseUri.AbsoluteUri);
        }
        catch (ArgumentException exception)
        {
            Assert.StartsWith(result, exception.Message);
        }
    }

    private sealed class Server(Func<HttpRequestMessage, HttpResponseMessage> answer) : HttpMessageHandler
    {
        protected override Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellationToken) =>
            Task.FromResult(answer(request));
    }

    private sealed class Provider(bool fails) : IPushAuthorizationProvider
    {
        public Task<PushAuthorizationValue?> GetAuthorizationAsync(PushAuthorizationContext context, CancellationToken cancellationToken) =>
            fails ? throw new InvalidOperationException() : new TaskCompletionSource<PushAuthorizationValue?>().Task;
    }
}
