/*
 * Builds an HTTP request that can't change after construction. The constructor checks method,
 * path, headers, query and JSON body in turn and throws at the first bad part, so a request that
 * exists has passed every check. Headers and query are copied into read-only dictionaries, which
 * cuts them off from the caller's collections.
 */
using System.Collections.ObjectModel;

namespace Tamberly.Beaconry.ServerClient;

/// <summary>A request below the server's address, checked whole when it is made.</summary>
public sealed class PushHttpRequest
{
    public const int MaximumPathSegments = 64;
    public const int MaximumHeaders = 32;
    public const int MaximumQueryParameters = 64;

    /// <param name="pathSegments">Not escaped.</param>
    public PushHttpRequest(
        PushHttpMethod method, IEnumerable<string> pathSegments, string? jsonBody = null,
        IEnumerable<KeyValuePair<string, string>>? headers = null, IEnumerable<KeyValuePair<string, string>>? query = null)
    {
        // Catches numbers cast to the enum, such as 9, which no member has.
        if (!Enum.IsDefined(method))
            throw new ArgumentOutOfRangeException(nameof(method));
        Method = method;
        PathSegments = PushHttpValidation.CopyPath(pathSegments);
        // Null becomes an empty dictionary, so readers of Headers and Query need no null check.
        Headers = CopyHeaders(headers ?? []);
        Query = CopyQuery(query ?? []);
        if (jsonBody is not null)
        {
            // Null means no body at all; an empty or blank text is refused instead of being taken
            // for that.
            if (string.IsNullOrWhiteSpace(jsonBody))
                throw new ArgumentException("A JSON request body cannot be empty.", nameof(jsonBody));
            // The results of this call and the next are dropped: both are made for the exceptions
            // they throw on unusable text. The body is then kept exactly as given.
            PushHttpValidation.GetUtf8ByteCount(jsonBody, nameof(jsonBody));
            PushJson.Parse(jsonBody);
        }
        JsonBody = jsonBody;
    }

    public PushHttpMethod Method { get; }

    public IReadOnlyList<string> PathSegments { get; }

    public string? JsonBody { get; }

    public IReadOnlyDictionary<string, string> Headers { get; }

    public IReadOnlyDictionary<string, string> Query { get; }

    private static ReadOnlyDictionary<string, string> CopyHeaders(IEnumerable<KeyValuePair<string, string>> headers)
    {
        // HTTP header names ignore letter case, so "X-Trace" and "x-trace" collide here and the
        // second one throws.
        var copy = new Dictionary<string, string>(StringComparer.OrdinalIgnoreCase);
        foreach (var (name, value) in headers)
        {
            // Tested before the entry is added: 32 headers pass and a 33rd throws.
            if (copy.Count == MaximumHeaders)
                throw new ArgumentException("Too many HTTP request headers.", nameof(headers));
            PushHttpValidation.ValidateRequestHeaderName(name);
            PushHttpValidation.ValidateHeaderValue(value, nameof(headers), 8192);
            if (!copy.TryAdd(name, value))
                throw new ArgumentException("Duplicate HTTP request header names are not allowed.", nameof(headers));
        }
        return new ReadOnlyDictionary<string, string>(copy);
    }

    private static ReadOnlyDictionary<string, string> CopyQuery(IEnumerable<KeyValuePair<string, string>> query)
    {
        // Here letter case counts: "page" and "Page" are two parameters.
        var copy = new Dictionary<string, string>(StringComparer.Ordinal);
        foreach (var (name, value) in query)
        {
            if (copy.Count == MaximumQueryParameters)
                throw new ArgumentException("Too many HTTP query parameters.", nameof(query));
            // A parameter needs a name but may have an empty value, as in "flag=".
            PushHttpValidation.ValidateQueryComponent(name, nameof(query), allowEmpty: false);
            PushHttpValidation.ValidateQueryComponent(value, nameof(query), allowEmpty: true);
            if (!copy.TryAdd(name, value))
                throw new ArgumentException("Duplicate HTTP query names are not allowed.", nameof(query));
        }
        return new ReadOnlyDictionary<string, string>(copy);
    }
}
