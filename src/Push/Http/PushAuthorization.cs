namespace Tamberly.Beaconry.ServerClient;

/// <summary>Knows what a request may say of itself.</summary>
public interface IPushAuthorizationProvider
{
    /// <summary>Null: the request goes without.</summary>
    Task<PushAuthorizationValue?> GetAuthorizationAsync(PushAuthorizationContext context, CancellationToken cancellationToken);
}

/// <summary>An authorization provider that is this too can renew a credential that the server has refused.</summary>
public interface IPushAuthorizationChallengeHandler
{
    /// <summary>Ends when the credential is renewed. Null: there is nothing to be done.</summary>
    Task? OnAuthorizationRejectedAsync(PushAuthorizationContext context, CancellationToken cancellationToken);
}

/// <summary>The request that wants to be authorized.</summary>
/// <param name="installationId">For which it speaks, as far as that can be told.</param>
public sealed class PushAuthorizationContext(PushHttpMethod method, Uri requestUri, string? installationId = null)
{
    public PushHttpMethod Method { get; } = method;

    public Uri RequestUri { get; } = requestUri ?? throw new ArgumentNullException(nameof(requestUri));

    public string? InstallationId { get; } = installationId;

    public override string ToString() => $"{Method} request authorization context";
}

public sealed class PushAuthorizationValue
{
    public PushAuthorizationValue(string scheme, string? parameter = null)
    {
        PushHttpValidation.ValidateToken(scheme, nameof(scheme), 64);
        if (parameter is not null)
            PushHttpValidation.ValidateHeaderValue(parameter, nameof(parameter), 8192);
        Scheme = scheme;
        Parameter = parameter;
    }

    public string Scheme { get; }

    /// <summary>Secret.</summary>
    public string? Parameter { get; }

    public override string ToString() => Scheme + " <redacted>";
}
