/*
 * Checks the text that goes into a push request, and holds the UTF-8 and redaction rules that the
 * transport applies to bodies and response headers. The checks build on each other: path and query
 * checks go through EnsureNoControls, which first has EnsureWellFormedUtf16 look for broken
 * surrogate pairs. Nothing is corrected on the way; a value passes unchanged or an
 * ArgumentException is thrown. The class keeps no changing state, so calls need no order.
 */
using System.Buffers;
using System.Text;

namespace Tamberly.Beaconry.ServerClient;

/// <summary>
/// What may become part of a request. Every fault is an <see cref="ArgumentException"/> that names the caller's parameter and never
/// repeats the value.
/// </summary>
public static class PushHttpValidation
{
    private const string Unpaired = "Text contains an unpaired UTF-16 surrogate.";
    private const string UnsafePath = "The server base URL contains an unsafe path segment.";

    /// <summary>
    /// Has no space, colon or line break, so a name made of these characters cannot end early or
    /// start another header.
    /// </summary>
    private static readonly SearchValues<char> TokenCharacters =
        SearchValues.Create("ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789!#$%&'*+-.^_~`|");

    /// <summary>
    /// Compared with names stripped of hyphens and underscores, so an entry must be written without
    /// them: apikey finds X-Api-Key.
    /// </summary>
    private static readonly string[] SecretWords = ["authorization", "cookie", "credential", "secret", "token", "apikey"];

    /// <summary>Writes no byte order mark and fails on anything that isn't well formed, both ways.</summary>
    internal static Encoding StrictUtf8 { get; } = new UTF8Encoding(encoderShouldEmitUTF8Identifier: false, throwOnInvalidBytes: true);

    /// <summary>Names that belong to the transport.</summary>
    internal static IReadOnlySet<string> RestrictedRequestHeaders { get; } = new HashSet<string>(StringComparer.OrdinalIgnoreCase)
    {
        "Authorization", "Proxy-Authorization", "Host", "Cookie", "Set-Cookie", "Content-Length", "Content-Type", "Transfer-Encoding",
        "Connection", "Keep-Alive", "Upgrade", "Expect", "Trailer", "TE",
    };

    /// <summary>The only response headers that are kept as they came.</summary>
    internal static IReadOnlySet<string> SafeResponseHeaders { get; } = new HashSet<string>(StringComparer.OrdinalIgnoreCase)
    {
        "Cache-Control", "Content-Length", "Content-Type", "Date", "ETag", "Expires", "Last-Modified", "Request-Id", "Retry-After",
        "Traceparent", "Tracestate", "X-Request-Id",
    };

    public static void ValidateToken(string? value, string parameterName, int maximumLength)
    {
        // The maximum is inclusive; null and empty both fail.
        if (string.IsNullOrEmpty(value) || value.Length > maximumLength)
            throw new ArgumentException("An HTTP token has an invalid length.", parameterName);
        if (value.AsSpan().ContainsAnyExcept(TokenCharacters))
            throw new ArgumentException("An HTTP token contains an invalid character.", parameterName);
    }

    public static bool IsTokenCharacter(char value) => TokenCharacters.Contains(value);

    public static void ValidateRequestHeaderName(string? name)
    {
        // Comes first, so the name is not null below and holds only token characters when the
        // message quotes it. The lookup ignores case, so host is refused like Host.
        ValidateToken(name, "headers", 128);
        if (RestrictedRequestHeaders.Contains(name!))
            throw new ArgumentException($"Header '{name}' is controlled by the transport and cannot be supplied by a request.", "headers");
    }

    public static void ValidateHeaderValue(string? value, string parameterName, int maximumLength)
    {
        // An empty value is allowed, null is not.
        if (value is null || value.Length > maximumLength)
            throw new ArgumentException("An HTTP header value has an invalid length.", parameterName);
        EnsureWellFormedUtf16(value, parameterName);
        // Space to tilde passes. Tab, carriage return and line feed do not, so a value cannot
        // break into a second header line; an emoji, though well formed, fails here too.
        if (value.AsSpan().ContainsAnyExceptInRange(' ', '~'))
            throw new ArgumentException("HTTP header values must contain visible ASCII characters only.", parameterName);
    }

    public static void EnsureWellFormedUtf16(string value, string parameterName)
    {
        // Text without surrogates gives -1 and skips the loop. Otherwise the scan starts at the
        // first surrogate, which must be a high one with a low one right after it.
        var first = value.AsSpan().IndexOfAnyInRange('\uD800', '\uDFFF');
        for (var i = first; i >= 0 && i < value.Length; i++)
        {
            if (!char.IsSurrogate(value[i]))
                continue;
            if (!char.IsHighSurrogate(value[i]) || i + 1 >= value.Length || !char.IsLowSurrogate(value[i + 1]))
                throw new ArgumentException(Unpaired, parameterName);
            // Steps over the low half, which would be taken for a lone one in the next round. In
            // a, high, low, b the pair is found at 1 and the scan goes on at 3.
            i++;
        }
    }

    public static void EnsureNoControls(string value, string parameterName)
    {
        EnsureWellFormedUtf16(value, parameterName);
        // Covers U+0000 to U+001F and also U+007F to U+009F.
        if (value.Any(char.IsControl))
            throw new ArgumentException("HTTP URL components cannot contain control characters.", parameterName);
    }

    public static void ValidatePathSegment(string? value, string parameterName)
    {
        if (string.IsNullOrEmpty(value) || value.Length > 512)
            throw new ArgumentException("HTTP path segments must contain 1 to 512 characters.", parameterName);
        // Escaping leaves dots alone and Uri would resolve them, dropping a segment or climbing a
        // level. An escaped form such as %2e%2e needs no check here, since BuildRequestUri escapes
        // its percent signs again and it stays plain text.
        if (value is "." or "..")
            throw new ArgumentException("Dot path segments are not allowed.", parameterName);
        EnsureNoControls(value, parameterName);
    }

    public static IReadOnlyList<string> CopyPath(IEnumerable<string> pathSegments)
    {
        ArgumentNullException.ThrowIfNull(pathSegments);
        var copy = new List<string>();
        foreach (var segment in pathSegments)
        {
            // Checked before adding, so the sequence is abandoned at the first segment too many,
            // even if it would never end. The result is a list of its own, and later changes to
            // the source don't reach it.
            if (copy.Count == PushHttpRequest.MaximumPathSegments)
                throw new ArgumentException("Too many HTTP path segments.", nameof(pathSegments));
            ValidatePathSegment(segment, nameof(pathSegments));
            copy.Add(segment);
        }
        return copy.AsReadOnly();
    }

    public static void ValidateQueryComponent(string? value, string parameterName, bool allowEmpty)
    {
        // The limit counts characters before escaping, so the component can grow longer in the
        // address.
        if (value is null || (value.Length == 0 && !allowEmpty) || value.Length > 2048)
            throw new ArgumentException("An HTTP query component has an invalid length.", parameterName);
        EnsureNoControls(value, parameterName);
    }

    /// <param name="path">Escaped, as it stands in the address.</param>
    public static void ValidateBasePath(string path, string parameterName)
    {
        EnsureNoControls(path, parameterName);
        // Empty pieces are dropped, so a leading, trailing or doubled slash passes.
        foreach (var piece in path.Split('/', StringSplitOptions.RemoveEmptyEntries))
        {
            // The checks must see the decoded piece, since the path comes escaped: %2e%2e would
            // otherwise hide a .. and a%2Fb a slash.
            var decoded = Decode(piece, parameterName);
            EnsureNoControls(decoded, parameterName);
            if (decoded is "." or ".." || decoded.AsSpan().ContainsAny('/', '\\'))
                throw new ArgumentException(UnsafePath, parameterName);
        }
    }

    private static string Decode(string piece, string parameterName)
    {
        if (!piece.Contains('%'))
            return piece;
        try
        {
            // Bytes are gathered first and decoded together, because one character may span
            // several escapes: %C3%A9 is a single é.
            var bytes = new List<byte>(piece.Length);
            for (var i = 0; i < piece.Length; i++)
                if (piece[i] != '%')
                    bytes.AddRange(StrictUtf8.GetBytes(piece, i, 1));
                else
                {
                    // In a%2Fb the escape at 1 gives one byte, and two more steps plus the loop's
                    // own lead to b at 4.
                    bytes.Add(Convert.FromHexString(piece.AsSpan(i + 1, 2))[0]);
                    i += 2;
                }
            return StrictUtf8.GetString([.. bytes]);
        }
        catch (Exception exception) when (exception is FormatException or ArgumentException)
        {
            // Takes in all the ways to fail: %zz is a FormatException, while a cut-off %4 and
            // bytes that are no UTF-8, such as %FF, raise kinds of ArgumentException.
            throw new ArgumentException("The server base URL contains invalid path escaping.", parameterName, exception);
        }
    }

    public static int GetUtf8ByteCount(string value, string parameterName)
    {
        try
        {
            // Strict encoding throws on an unpaired surrogate instead of counting a replacement
            // character.
            return StrictUtf8.GetByteCount(value);
        }
        catch (EncoderFallbackException exception)
        {
            throw new ArgumentException(Unpaired, parameterName, exception);
        }
    }

    /// <exception cref="DecoderFallbackException">The bytes are no UTF-8.</exception>
    public static string DecodeUtf8(byte[] bytes, int count) => StrictUtf8.GetString(bytes, 0, count);

    /// <summary>Whether a response header's value is hidden. Whatever isn't known to be harmless is.</summary>
    public static bool IsSensitiveHeader(string? name)
    {
        if (string.IsNullOrEmpty(name))
            return false;
        // Unlisted means hidden, so a header such as Server is redacted. Location stays hidden
        // even if it is added to the list.
        if (!SafeResponseHeaders.Contains(name) || name.Equals("Location", StringComparison.OrdinalIgnoreCase))
            return true;
        // A listed name must pass this as well, so adding X-Auth-Token to the list would not
        // reveal its value.
        var plain = name.Replace("-", "").Replace("_", "");
        return SecretWords.Any(word => plain.Contains(word, StringComparison.OrdinalIgnoreCase));
    }
}
