/*
 * Sends one push request over HttpClient and turns the answer into a PushHttpResponse, or the
 * failure into a PushHttpTransportException that tells its kind. SendAsync leads: it builds the
 * address, starts the deadline, adds body, headers and authorization, sends, and hands the
 * response to ReadResponseAsync, which checks size and encoding before decoding. An HTTP error
 * status is no failure here and comes back as an ordinary answer. Calls share the options, the
 * provider, the client and the disposed flag. Dispose sets that flag before it closes the client,
 * and SendAsync needs that order to tell disposal from a timeout.
 */
using System.Collections.ObjectModel;
using System.Net;
using System.Net.Http.Headers;
using System.Net.Sockets;
using System.Text;

namespace Tamberly.Beaconry.ServerClient;

public interface IPushHttpTransport
{
    /// <exception cref="PushHttpTransportException">No usable answer came.</exception>
    Task<PushHttpResponse> SendAsync(PushHttpRequest request, CancellationToken cancellationToken);
}

/// <summary>
/// Authorization and RequestTooLarge arise before anything is sent, ResponseTooLarge and
/// InvalidResponse after the response headers have come. A request ended by the caller's own token
/// has no kind here; it leaves as OperationCanceledException.
/// </summary>
public enum PushHttpFailureKind
{
    Authorization = 0,
    Timeout = 1,
    Network = 2,
    RequestTooLarge = 3,
    ResponseTooLarge = 4,
    InvalidResponse = 5,
    Disposed = 6,
}

/// <param name="statusCode">When the answer had begun.</param>
public sealed class PushHttpTransportException(PushHttpFailureKind failureKind, string safeMessage, int? statusCode = null)
    : Exception(safeMessage)
{
    public PushHttpFailureKind FailureKind { get; } = failureKind;

    /// <summary>
    /// Set by PushHttpTransport for ResponseTooLarge and InvalidResponse, null for the other kinds.
    /// A body that breaks off midway is a Network failure and carries no status, though one had
    /// arrived.
    /// </summary>
    public int? StatusCode { get; } = statusCode;
}

/// <summary>
/// Carries one request to the push server and a bounded answer back. Never leaves the configured address, follows no redirects, and leaves
/// judging the answer to others. Any thread.
/// </summary>
public sealed class PushHttpTransport : IPushHttpTransport, IDisposable
{
    /// <summary>
    /// Counts characters of the whole escaped address, scheme and host included; exactly 8192 still
    /// passes.
    /// </summary>
    public const int MaximumRequestUriLength = 8192;
    public const int MaximumResponseHeaders = 64;
    /// <summary>
    /// Characters kept of one value; the truncation mark comes on top of them.
    /// </summary>
    public const int MaximumResponseHeaderValueLength = 4096;

    private const string DisposedMeanwhile = "The push HTTP transport was disposed during a request.";
    private const string AnswerTooLarge = "The push server response body exceeds the configured limit.";

    private readonly PushServerClientOptions options;
    private readonly IPushAuthorizationProvider? authorizationProvider;
    private readonly HttpClient client;
    /// <summary>
    /// 0 while usable, 1 once disposed, and never set back. An int, so that Interlocked.Exchange
    /// can let exactly one Dispose call through.
    /// </summary>
    private int disposed;

    public PushHttpTransport(PushServerClientOptions options, IPushAuthorizationProvider? authorizationProvider)
        : this(options, authorizationProvider, CreateHandler(options), disposeHandler: true) { }

    /// <param name="handler">Another way to the network.</param>
    public PushHttpTransport(
        PushServerClientOptions options, IPushAuthorizationProvider? authorizationProvider, HttpMessageHandler handler, bool disposeHandler)
    {
        ArgumentNullException.ThrowIfNull(options);
        ArgumentNullException.ThrowIfNull(handler);
        this.options = options;
        this.authorizationProvider = authorizationProvider;
        // The client's own timeout is off because SendAsync sets a deadline per request; with
        // ResponseHeadersRead the client's timeout would stop counting once the headers are in.
        // Redirect, proxy and cookie behaviour comes from the handler, so a handler passed in
        // brings its own.
        client = new HttpClient(handler, disposeHandler) { Timeout = Timeout.InfiniteTimeSpan };
        client.DefaultRequestHeaders.Accept.Add(new MediaTypeWithQualityHeaderValue("application/json"));
        client.DefaultRequestHeaders.UserAgent.Add(new ProductInfoHeaderValue("Beaconry-ServerClient", PushServerOperationFactory.SdkVersion));
    }

    /// <summary>
    /// Runs before the main constructor has checked its arguments, so null options must get through
    /// here for that check to report them. Redirects stay off so that a 302 comes back as the
    /// answer instead of leading to another address. Without decompression, the body limit counts
    /// the bytes as they were sent. The header limit is in kilobytes.
    /// </summary>
    private static SocketsHttpHandler CreateHandler(PushServerClientOptions? options) => new()
    {
        // A proxy would take this machine's address for its own machine's.
        UseProxy = options?.BaseUri.IsLoopback != true,
        AllowAutoRedirect = false,
        UseCookies = false,
        AutomaticDecompression = DecompressionMethods.None,
        PreAuthenticate = false,
        Credentials = null,
        MaxResponseHeadersLength = 32,
    };

    /// <summary>
    /// Bad input leaves as ArgumentException and the caller's own cancellation as
    /// OperationCanceledException; neither is wrapped.
    /// </summary>
    public async Task<PushHttpResponse> SendAsync(PushHttpRequest request, CancellationToken cancellationToken)
    {
        ArgumentNullException.ThrowIfNull(request);
        if (Volatile.Read(ref disposed) != 0)
            throw new PushHttpTransportException(PushHttpFailureKind.Disposed, "The push HTTP transport has been disposed.");
        cancellationToken.ThrowIfCancellationRequested();
        var uri = BuildRequestUri(options.BaseUri, request);
        using var effective = CancellationTokenSource.CreateLinkedTokenSource(cancellationToken);
        // One deadline for authorization, sending and reading the body together, so a slow
        // provider leaves less time for the server.
        effective.CancelAfter(options.RequestTimeout);
        using var message = new HttpRequestMessage(new HttpMethod(request.Method.ToString().ToUpperInvariant()), uri);
        try
        {
            // Comes before authorization, so a body that is too large fails without the provider
            // being asked.
            AddBody(message, request);
            // Names that HttpClient counts as content headers, such as Content-Language, are
            // refused by this collection and end in the exception.
            foreach (var (name, value) in request.Headers)
                if (!message.Headers.TryAddWithoutValidation(name, value))
                    throw new ArgumentException($"Header '{name}' cannot be applied as an HTTP request header.", nameof(request));
            await AddAuthorizationAsync(message, request, uri, effective.Token).ConfigureAwait(false);
            // Returns as soon as the headers are in, so that ReadResponseAsync can refuse a large
            // body instead of having it buffered first.
            using var response = await client.SendAsync(message, HttpCompletionOption.ResponseHeadersRead, effective.Token)
                .ConfigureAwait(false);
            return await ReadResponseAsync(response, effective.Token).ConfigureAwait(false);
        }
        catch (OperationCanceledException) when (!cancellationToken.IsCancellationRequested)
        {
            // Closing the client cancels its pending requests, which looks just like the deadline
            // passing; only the flag tells them apart. If the caller has cancelled too, the filter
            // above doesn't match and the cancellation goes to the caller unchanged.
            throw Volatile.Read(ref disposed) != 0
                ? new PushHttpTransportException(PushHttpFailureKind.Disposed, DisposedMeanwhile)
                : new PushHttpTransportException(PushHttpFailureKind.Timeout, "The push server request timed out.");
        }
        // A connection that breaks in the moment it is made comes as the socket's own exception.
        catch (Exception fault) when (fault is HttpRequestException or SocketException)
        {
            throw new PushHttpTransportException(PushHttpFailureKind.Network, "The push server request failed at the network boundary.");
        }
        catch (IOException)
        {
            throw new PushHttpTransportException(PushHttpFailureKind.Network, "The push server response stream failed.");
        }
        catch (ObjectDisposedException)
        {
            // Reached when Dispose comes between the check at the start and the use of the client.
            throw new PushHttpTransportException(PushHttpFailureKind.Disposed, DisposedMeanwhile);
        }
    }

    /// <exception cref="ArgumentException">The address is too long, or leads away from the server.</exception>
    public static Uri BuildRequestUri(Uri baseUri, PushHttpRequest request)
    {
        // The base address must end in a slash, since nothing is put between it and the first
        // segment: base path /api/ with segments v1 and apps gives /api/v1/apps. Escaping keeps a
        // slash inside a segment from splitting it, so a/b becomes a%2Fb.
        var text = new StringBuilder(baseUri.AbsoluteUri);
        text.AppendJoin('/', request.PathSegments.Select(Uri.EscapeDataString));
        var separator = '?';
        // Ordinal order makes the address independent of the order in which the parameters were
        // given: b=2, a=1 becomes ?a=1&b=2.
        foreach (var (name, value) in request.Query.OrderBy(pair => pair.Key, StringComparer.Ordinal))
        {
            text.Append(separator).Append(Uri.EscapeDataString(name)).Append('=').Append(Uri.EscapeDataString(value));
            separator = '&';
        }
        if (text.Length > MaximumRequestUriLength)
            throw new ArgumentException("The encoded push server request URI is too long.", nameof(request));
        // Parsing resolves dot segments, which escaping leaves alone, so the check must look at
        // the parsed address and not at the text. With base path /api/, a first segment of ..
        // gives the path /, which no longer starts with /api/ and is refused.
        return Uri.TryCreate(text.ToString(), UriKind.Absolute, out var uri)
            && uri.Scheme == baseUri.Scheme
            && uri.Host.Equals(baseUri.Host, StringComparison.OrdinalIgnoreCase)
            && uri.Port == baseUri.Port
            && uri.AbsolutePath.StartsWith(baseUri.AbsolutePath, StringComparison.Ordinal)
                ? uri
                : throw new ArgumentException("The request path escaped the configured server origin.", nameof(request));
    }

    private void AddBody(HttpRequestMessage message, PushHttpRequest request)
    {
        if (request.JsonBody is null)
            return;
        // The limit is in bytes, not characters: é counts as two. An unpaired surrogate already
        // fails in the count, as ArgumentException. An empty body is not null and is sent as
        // content of zero bytes.
        if (PushHttpValidation.GetUtf8ByteCount(request.JsonBody, nameof(request)) > options.MaxRequestBodyBytes)
            throw new PushHttpTransportException(
                PushHttpFailureKind.RequestTooLarge, "The push server request body exceeds the configured limit.");
        message.Content = new StringContent(request.JsonBody, PushHttpValidation.StrictUtf8, "application/json");
    }

    private async Task AddAuthorizationAsync(
        HttpRequestMessage message, PushHttpRequest request, Uri uri, CancellationToken cancellationToken)
    {
        if (authorizationProvider is null)
            return;
        PushAuthorizationValue? value;
        try
        {
            // Built inside the try, so an exception from InstallationOf also ends as an
            // Authorization failure.
            var context = new PushAuthorizationContext(request.Method, uri, InstallationOf(request));
            var answer = authorizationProvider.GetAuthorizationAsync(context, cancellationToken)
                ?? throw new InvalidOperationException("An asynchronous provider returned no task.");
            value = await answer.WithCancellation(cancellationToken).ConfigureAwait(false);
        }
        catch (OperationCanceledException) when (cancellationToken.IsCancellationRequested)
        {
            // Left as it is, because SendAsync decides whether the caller, the deadline or Dispose
            // was behind it.
            throw;
        }
        catch (OperationCanceledException)
        {
            // The provider cancelled while our token was still live. Let through, this would be
            // reported by SendAsync as a timeout.
            throw new PushHttpTransportException(
                PushHttpFailureKind.Authorization, "The push authorization provider canceled unexpectedly.");
        }
        catch (Exception)
        {
            throw new PushHttpTransportException(PushHttpFailureKind.Authorization, "The push authorization provider failed.");
        }
        // A null value is a valid answer: the request goes out without an Authorization header.
        if (value is null)
            return;
        // Scheme Bearer with parameter abc gives "Bearer abc"; without a parameter the scheme
        // stands alone.
        var header = value.Parameter is null ? value.Scheme : $"{value.Scheme} {value.Parameter}";
        if (!message.Headers.TryAddWithoutValidation("Authorization", header))
            throw new PushHttpTransportException(PushHttpFailureKind.Authorization, "The push authorization value could not be applied.");
    }

    /// <summary>
    /// Finds which installation a request concerns, from the path or, for events, from the JSON
    /// body; null when neither tells. The result only goes into the context for the provider.
    /// </summary>
    private static string? InstallationOf(PushHttpRequest request)
    {
        var path = request.PathSegments;
        if (path.Count < 5 || path[0] != "v1" || path[1] != "apps")
            return null;
        // Any method and any longer path will do: v1/apps/a1/installations/i7/x gives i7. The word
        // enroll in that place is an action and not an id.
        if (path[3] == "installations")
            return path[4] == "enroll" ? null : path[4];
        // Events have no id in the path, so the body is parsed for it, but only for a POST with
        // exactly these five segments. An installationId that is absent or not a string gives
        // null.
        var isEvent = request.Method == PushHttpMethod.Post && path.Count == 5 && path[3] == "events"
            && path[4] is "received" or "opened" or "converted";
        return isEvent && request.JsonBody is not null
            && PushJson.Parse(request.JsonBody) is IReadOnlyDictionary<string, object?> body
                ? body.GetValueOrDefault("installationId") as string
                : null;
    }

    private async Task<PushHttpResponse> ReadResponseAsync(HttpResponseMessage response, CancellationToken cancellationToken)
    {
        var status = (int)response.StatusCode;
        var headers = CopyRedactedHeaders(response);
        // Refuses early on the declared length. Without a Content-Length the comparison with null
        // is false, and the counted read below has to find the excess.
        if (response.Content.Headers.ContentLength > options.MaxResponseBodyBytes)
            throw new PushHttpTransportException(PushHttpFailureKind.ResponseTooLarge, AnswerTooLarge, status);
        // The value may come in quotes, as in charset="utf-8". A missing charset is taken as
        // UTF-8.
        var charset = response.Content.Headers.ContentType?.CharSet?.Trim(' ', '"');
        if (!string.IsNullOrEmpty(charset) && !charset.Equals("utf-8", StringComparison.OrdinalIgnoreCase)
            && !charset.Equals("utf8", StringComparison.OrdinalIgnoreCase))
            throw new PushHttpTransportException(
                PushHttpFailureKind.InvalidResponse, "The push server response declared an unsupported character encoding.", status);
        // One byte more than allowed: with a limit of 10 the buffer holds 11, so a full buffer
        // proves the body too long, while 10 bytes leave it short and pass. No more than that is
        // read, whatever the server sends.
        var buffer = new byte[options.MaxResponseBodyBytes + 1];
        var stream = await response.Content.ReadAsStreamAsync(cancellationToken).ConfigureAwait(false);
        var count = await stream.ReadAtLeastAsync(buffer, buffer.Length, throwOnEndOfStream: false, cancellationToken).ConfigureAwait(false);
        if (count == buffer.Length)
            throw new PushHttpTransportException(PushHttpFailureKind.ResponseTooLarge, AnswerTooLarge, status);
        try
        {
            return new PushHttpResponse(status, PushHttpValidation.DecodeUtf8(buffer, count), count, headers);
        }
        catch (DecoderFallbackException)
        {
            throw new PushHttpTransportException(
                PushHttpFailureKind.InvalidResponse, "The push server response body is not valid UTF-8.", status);
        }
    }

    private static ReadOnlyDictionary<string, string> CopyRedactedHeaders(HttpResponseMessage response)
    {
        var copy = new Dictionary<string, string>(StringComparer.OrdinalIgnoreCase);
        // Response headers come before content headers, so the latter are the first to be dropped
        // when there are too many. The non-validated view hands out values without parsing them,
        // so malformed ones do no harm.
        foreach (var (name, values) in response.Headers.NonValidated.Concat(response.Content.Headers.NonValidated))
        {
            // With 64 names held, new ones are skipped without an error; a name already held may
            // still be replaced.
            if (copy.Count >= MaximumResponseHeaders && !copy.ContainsKey(name))
                continue;
            copy[name] = PushHttpValidation.IsSensitiveHeader(name) ? "<redacted>" : Plain(string.Join(",", values));
        }
        return new ReadOnlyDictionary<string, string>(copy);
    }

    /// <summary>
    /// Cuts first and replaces control characters afterwards, so the work is bounded too. A value
    /// of 5000 characters gives 4096 and the mark; a tab becomes a question mark.
    /// </summary>
    private static string Plain(string value)
    {
        var kept = value.AsSpan(0, Math.Min(value.Length, MaximumResponseHeaderValueLength)).ToArray();
        for (var i = 0; i < kept.Length; i++)
            if (kept[i] is < ' ' or '\u007F')
                kept[i] = '?';
        return new string(kept) + (value.Length > kept.Length ? "<truncated>" : "");
    }

    /// <summary>Ends the requests under way.</summary>
    public void Dispose()
    {
        // Later calls do nothing. Whether the handler is closed along with the client was settled
        // by disposeHandler.
        if (Interlocked.Exchange(ref disposed, 1) == 0)
            client.Dispose();
    }
}
