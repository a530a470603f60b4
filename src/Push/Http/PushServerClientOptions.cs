namespace Tamberly.Beaconry.ServerClient;

/// <summary>Which push server, and how long and large a request may be. One instance serves the whole runtime.</summary>
public sealed class PushServerClientOptions
{
    public const int DefaultMaxRequestBodyBytes = 262_144;
    public const int DefaultMaxResponseBodyBytes = 65_536;
    public const int AbsoluteMaxBodyBytes = 1_048_576;

    public static readonly TimeSpan DefaultTimeout = TimeSpan.FromSeconds(30);
    public static readonly TimeSpan MinimumTimeout = TimeSpan.FromSeconds(1);
    public static readonly TimeSpan MaximumTimeout = TimeSpan.FromMinutes(5);

    /// <param name="allowInsecureHttpForDevelopment">Lets a server on this machine be reached without a certificate.</param>
    /// <exception cref="ArgumentException">Names the first value that can't be used.</exception>
    public PushServerClientOptions(
        string baseUrl,
        bool allowInsecureHttpForDevelopment = false,
        TimeSpan? requestTimeout = null,
        int maxRequestBodyBytes = DefaultMaxRequestBodyBytes,
        int maxResponseBodyBytes = DefaultMaxResponseBodyBytes)
    {
        BaseUri = Canonical(baseUrl, allowInsecureHttpForDevelopment);
        AllowInsecureHttpForDevelopment = allowInsecureHttpForDevelopment;
        RequestTimeout = requestTimeout ?? DefaultTimeout;
        if (RequestTimeout < MinimumTimeout || RequestTimeout > MaximumTimeout)
            throw new ArgumentOutOfRangeException(nameof(requestTimeout), "The request timeout must be between one second and five minutes.");
        MaxRequestBodyBytes = Limit(maxRequestBodyBytes, nameof(maxRequestBodyBytes));
        MaxResponseBodyBytes = Limit(maxResponseBodyBytes, nameof(maxResponseBodyBytes));
    }

    /// <summary>Ends in a slash. Its text tells whether two addresses mean the same server.</summary>
    public Uri BaseUri { get; }

    public bool AllowInsecureHttpForDevelopment { get; }

    /// <summary>For one exchange, the answer's body included.</summary>
    public TimeSpan RequestTimeout { get; }

    public int MaxRequestBodyBytes { get; }

    public int MaxResponseBodyBytes { get; }

    private static int Limit(int value, string parameterName) => value is >= 1 and <= AbsoluteMaxBodyBytes
        ? value
        : throw new ArgumentOutOfRangeException(parameterName, "Body limits must be positive and no greater than one MiB.");

    internal static Uri Canonical(string? baseUrl, bool allowInsecureHttpForDevelopment)
    {
        static ArgumentException Fault(string sentence) => new(sentence, nameof(baseUrl));

        if (string.IsNullOrWhiteSpace(baseUrl) || baseUrl.Trim() != baseUrl)
            throw Fault("A base URL without surrounding whitespace is required.");
        // A path that begins at the root is an absolute address of a file to some systems.
        if (baseUrl[0] == '/' || !Uri.TryCreate(baseUrl, UriKind.Absolute, out var uri))
            throw Fault("The server base URL must be absolute.");
        if (uri.Scheme == Uri.UriSchemeHttp && !allowInsecureHttpForDevelopment)
            throw Fault("Plain HTTP is disabled. Opt in explicitly for an isolated development host.");
        if (uri.Scheme != Uri.UriSchemeHttps && uri.Scheme != Uri.UriSchemeHttp)
            throw Fault("The server base URL must use HTTPS.");
        if (string.IsNullOrWhiteSpace(uri.Host) || uri.HostNameType == UriHostNameType.Unknown)
            throw Fault("The server base URL must contain a valid host.");
        if (uri.UserInfo.Length > 0)
            throw Fault("Credentials must not be embedded in the server base URL.");
        if (baseUrl.AsSpan().ContainsAny('?', '#'))
            throw Fault("The server base URL cannot contain a query or fragment.");
        PushHttpValidation.ValidateBasePath(uri.AbsolutePath, nameof(baseUrl));
        var text = uri.GetLeftPart(UriPartial.Path);
        return new Uri(text.EndsWith('/') ? text : text + "/");
    }
}
