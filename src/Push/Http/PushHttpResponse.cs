namespace Tamberly.Beaconry.ServerClient;

/// <summary>An answer of any status. Headers that might hold a secret read "&lt;redacted&gt;".</summary>
public sealed class PushHttpResponse(int statusCode, string? body, int bodyByteCount, IReadOnlyDictionary<string, string> headers)
{
    public int StatusCode { get; } = statusCode;

    public string Body { get; } = body ?? "";

    public int BodyByteCount { get; } = bodyByteCount;

    /// <summary>By name in any letter case.</summary>
    public IReadOnlyDictionary<string, string> Headers { get; } = headers ?? throw new ArgumentNullException(nameof(headers));

    public bool IsSuccessStatusCode => StatusCode is >= 200 and <= 299;

    public override string ToString() => FormattableString.Invariant($"HTTP {StatusCode}; responseBodyBytes={BodyByteCount}");
}
