using System.IO.Compression;
using System.Net;
using System.Net.Security;
using System.Net.Sockets;
using System.Runtime.CompilerServices;
using System.Security.Cryptography.X509Certificates;

namespace Quorvel;

/// <summary>Whether a server's certificate is accepted. Decides alone: the errors are what the system has found.</summary>
public delegate bool CertificateHandler(X509Certificate2 certificate, SslPolicyErrors errors);

/// <summary>
/// One HTTP request: set up, sent once, waited for by a step routine (<c>yield return request.SendWebRequest()</c>), read and disposed.
/// It never throws for what the network does; look at <see cref="error"/>.
/// </summary>
public sealed class OrvaneWebRequestWrapper : IDisposable
{
    private static readonly HttpClient Client = MakeClient(null);

    // An open connection isn't checked again: requests with another check must not share it.
    private static readonly ConditionalWeakTable<CertificateHandler, HttpClient> CheckedClients = [];

    /// <summary>How long a second of patience is. Tests have little.</summary>
    internal static TimeSpan Second { get; set; } = TimeSpan.FromSeconds(1);

    private readonly HttpMethod method;
    private readonly Dictionary<string, string> headers = new(StringComparer.OrdinalIgnoreCase);
    private readonly Dictionary<string, string> responseHeaders = new(StringComparer.OrdinalIgnoreCase);
    private readonly CancellationTokenSource abortion = new();
    private Task? sending;
    private long received;

    private OrvaneWebRequestWrapper(HttpMethod method, string url)
    {
        this.method = method;
        this.url = url;
    }

    public bool isDisposed { get; private set; }

    public string url { get; set; }

    /// <summary>Null: the system's own check.</summary>
    public CertificateHandler? certificateHandler { get; set; }

    /// <summary>The body as it goes out.</summary>
    public byte[]? uploadHandler { get; set; }

    /// <summary>Seconds for the whole request; 0 = as long as it takes.</summary>
    public int timeout { get; set; }

    /// <summary>Of the body, in bytes. A longer answer fails.</summary>
    public int limit { get; set; } = 64 << 20;

    public bool isDone => sending is { IsCompleted: true };

    /// <summary>Null after a success.</summary>
    public string? error { get; private set; }

    /// <summary>The HTTP status; 0 without an answer.</summary>
    public long responseCode { get; private set; }

    /// <summary>What came, also with an error status; empty until the request is done.</summary>
    public DownloadedBody downloadHandler { get; private set; } = new([]);

    public ulong downloadedBytes => (ulong)Interlocked.Read(ref received);

    /// <summary>The server answered, with an error status.</summary>
    public bool isHttpError { get; private set; }

    /// <summary>No whole answer came: unreachable, refused, timed out, aborted or cut off.</summary>
    public bool isNetworkError { get; private set; }

    public static OrvaneWebRequestWrapper Get(string uri) => new(HttpMethod.Get, uri);

    /// <summary>Read the picture from <see cref="DownloadedBody.texture"/>.</summary>
    public static OrvaneWebRequestWrapper GetTexture(string uri) => Get(uri);

    /// <summary>Ogg Vorbis. Take the sound from <see cref="DownloadedBody.audioClip"/>.</summary>
    public static OrvaneWebRequestWrapper GetAudioClip(string uri) => Get(uri);

    /// <param name="postData">A form's text, already encoded; null for a body of another kind.</param>
    public static OrvaneWebRequestWrapper Post(string uri, string? postData)
    {
        var request = new OrvaneWebRequestWrapper(HttpMethod.Post, uri);
        if (postData is null)
            return request;
        request.uploadHandler = System.Text.Encoding.UTF8.GetBytes(postData);
        request.SetRequestHeader("Content-Type", "application/x-www-form-urlencoded");
        return request;
    }

    public void SetRequestHeader(string name, string value) => headers[name] = value;

    /// <summary>Null when the answer doesn't have it.</summary>
    public string? GetResponseHeader(string name) => responseHeaders.GetValueOrDefault(name);

    /// <returns>Ends when the request is done, and never fails.</returns>
    public Task SendWebRequest()
    {
        ObjectDisposedException.ThrowIf(isDisposed, this);
        return sending ??= Task.Run(Send);
    }

    public void Abort() => abortion.Cancel();

    public void Dispose()
    {
        Abort();
        isDisposed = true;
    }

    private static HttpClient MakeClient(CertificateHandler? handler)
    {
        var connections = new SocketsHttpHandler { PooledConnectionLifetime = TimeSpan.FromMinutes(5), Proxy = new ProxyToOthers() };
        if (handler is not null)
            connections.SslOptions.RemoteCertificateValidationCallback = (_, certificate, _, errors) =>
                certificate is not null && handler(certificate as X509Certificate2 ?? new X509Certificate2(certificate), errors);
        return new HttpClient(connections) { Timeout = Timeout.InfiniteTimeSpan };
    }

    private async Task Send()
    {
        using var end = CancellationTokenSource.CreateLinkedTokenSource(abortion.Token);
        if (timeout > 0)
            end.CancelAfter(Second * timeout);
        try
        {
            using var request = new HttpRequestMessage(method, url);
            if (uploadHandler is not null)
                request.Content = new ByteArrayContent(uploadHandler);
            foreach (var (name, value) in headers)
                if (!request.Headers.TryAddWithoutValidation(name, value))
                    request.Content?.Headers.TryAddWithoutValidation(name, value);

            var client = certificateHandler is null ? Client : CheckedClients.GetValue(certificateHandler, MakeClient);
            using var response = await client.SendAsync(request, HttpCompletionOption.ResponseHeadersRead, end.Token).ConfigureAwait(false);
            responseCode = (long)response.StatusCode;
            foreach (var (name, values) in response.Headers.Concat(response.Content.Headers))
                responseHeaders[name] = string.Join(", ", values);
            downloadHandler = new DownloadedBody(await ReadBody(response.Content, end.Token).ConfigureAwait(false));
            if (!response.IsSuccessStatusCode)
            {
                isHttpError = true;
                error = $"HTTP/1.1 {responseCode} {response.ReasonPhrase}";
            }
        }
        catch (OperationCanceledException)
        {
            Fail(abortion.IsCancellationRequested ? "Request aborted" : "Request timeout");
        }
        // A connection that breaks in the moment it is made comes as the socket's own exception.
        catch (Exception fault) when (fault is HttpRequestException or SocketException or IOException or InvalidDataException or UriFormatException
            or InvalidOperationException or NotSupportedException or FormatException)
        {
            Fail(fault.Message);
        }
    }

    private void Fail(string reason)
    {
        isNetworkError = true;
        error = reason;
    }

    private async Task<byte[]> ReadBody(HttpContent content, CancellationToken end)
    {
        await using var sent = await content.ReadAsStreamAsync(end).ConfigureAwait(false);
        // Whoever allows a server or a proxy to pack the answer gets it unpacked. Downloads don't: their packed files stay as they are.
        var isPacked = headers.ContainsKey("Accept-Encoding") && content.Headers.ContentEncoding.Contains("gzip", StringComparer.OrdinalIgnoreCase);
        await using var stream = isPacked ? new GZipStream(sent, CompressionMode.Decompress) : sent;
        var body = new MemoryStream();
        var block = new byte[1 << 14];
        int count;
        while ((count = await stream.ReadAsync(block, end).ConfigureAwait(false)) > 0)
        {
            if (body.Length + count > limit)
                throw new IOException($"The answer has more than {limit} bytes.");
            body.Write(block, 0, count);
            Interlocked.Add(ref received, count);
        }
        return body.ToArray();
    }
}

/// <summary>The system's proxy, but never for this machine: the proxy would take the address for its own machine's.</summary>
internal sealed class ProxyToOthers : IWebProxy
{
    public ICredentials? Credentials
    {
        get => HttpClient.DefaultProxy.Credentials;
        set => HttpClient.DefaultProxy.Credentials = value;
    }

    public Uri? GetProxy(Uri destination) => IsBypassed(destination) ? null : HttpClient.DefaultProxy.GetProxy(destination);

    public bool IsBypassed(Uri host) => host.IsLoopback || HttpClient.DefaultProxy.IsBypassed(host);
}

/// <summary>The body of an answer, read as what it should be.</summary>
public sealed class DownloadedBody(byte[] data)
{
    private const int MostPixels = 4096 * 4096;

    private Texture? picture;

    public byte[] data { get; } = data;

    public string text => System.Text.Encoding.UTF8.GetString(data);

    /// <summary>Decoded when it plays.</summary>
    public EncodedSound audioClip => new(data);

    /// <summary>Null for what is no picture, or a larger one than anything here shows.</summary>
    public Texture? texture => picture ??= PictureFile.Decode(data, MostPixels);
}
