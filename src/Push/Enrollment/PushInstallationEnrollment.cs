/*
 * Keeps the identity of this installation in a store and moves it from no record, through a
 * credential without ids, to a record with project and installation id. Each change loads the
 * record, has Snapshot build the next one with its revision raised by one, and offers it to the
 * store along with the revision it started from; if the store refuses, the loop begins again with
 * a fresh load. Rotating and clearing move the current identity to the retired list.
 * GetAuthorizationAsync hands out the stored credentials for a fixed set of methods and paths.
 */
using System.Net;
using Tamberly.Beaconry.Core;

namespace Tamberly.Beaconry.ServerClient;

/// <summary>
/// Gives this installation its identity at the push server. It draws its own credential, stores it, and only then registers it, so that a
/// crash anywhere leads back to the same credential. Every operation reads the stored record, decides and saves; who loses a race decides
/// anew. Any thread.
/// </summary>
public sealed partial class PushInstallationEnrollment : IPushInstallationStore, IPushAuthorizationProvider, IDisposable
{
    /// <summary>
    /// Checked when a record is loaded as well as when an identity is retired, so lowering it makes
    /// fuller records invalid.
    /// </summary>
    internal const int MaximumRetiredInstallations = 64;

    /// <summary>
    /// Rounds that one operation may take before it gives up with enrollment_storage_conflict.
    /// </summary>
    private const int MaximumConflicts = 32;

    private readonly PushServerClientOptions options;
    private readonly string appId;
    private readonly IPushInstallationEnrollmentStore store;
    private readonly IPushHttpTransport transport;
    private readonly bool ownsTransport;
    /// <summary>
    /// Zero until Dispose. Read and set through Volatile and Interlocked, as any thread may come.
    /// </summary>
    private int disposed;

    public PushInstallationEnrollment(PushServerClientOptions options, string appId, IPushInstallationEnrollmentStore secureStore)
        : this(options, appId, secureStore, null) { }

    internal PushInstallationEnrollment(
        PushServerClientOptions options, string appId, IPushInstallationEnrollmentStore secureStore, IPushHttpTransport? transport)
    {
        ArgumentNullException.ThrowIfNull(options);
        // The app id becomes a part of request paths. Null is refused here too.
        ValidateIdentifier(appId);
        // The credential travels in the request, so plain HTTP needs both the option and a host
        // that is this machine.
        if (options.BaseUri.Scheme != Uri.UriSchemeHttps && !(options.AllowInsecureHttpForDevelopment && IsLocalhost(options.BaseUri)))
            throw new ArgumentException("Enrollment requires HTTPS, except explicitly enabled localhost development.", nameof(options));
        ArgumentNullException.ThrowIfNull(secureStore);
        this.options = options;
        this.appId = appId;
        store = secureStore;
        // A transport that is handed in stays with the caller; the one made here is disposed here.
        ownsTransport = transport is null;
        this.transport = transport ?? new PushHttpTransport(options, null);
        // Depends on the server and the app. The record holds both as well, and ValidateSnapshot
        // compares them after loading.
        StorageKey = SecurePushInstallationEnrollmentStore.StorageKeyOf(options.BaseUri.AbsoluteUri, appId);
    }

    public string StorageKey { get; }

    /// <summary>
    /// Uri.Host gives an IPv6 address in brackets, so they are taken off before parsing. No name is
    /// looked up: any other than localhost fails to parse and is refused.
    /// </summary>
    private static bool IsLocalhost(Uri uri) => uri.Scheme == Uri.UriSchemeHttp
        && (uri.Host.Equals("localhost", StringComparison.OrdinalIgnoreCase)
            || (IPAddress.TryParse(uri.Host.Trim('[', ']'), out var address) && IPAddress.IsLoopback(address)));

    /// <summary>Reads the state and changes nothing.</summary>
    public async Task<PushInstallationEnrollmentState> RefreshAsync(CancellationToken cancellationToken = default)
    {
        // Loads without refusing a deleted record, so that the deletion can be reported. A
        // credential still waiting for the server gives a null identity.
        var current = await LoadAsync(cancellationToken).ConfigureAwait(false);
        return current is null
            ? new PushInstallationEnrollmentState(null, false, 0, 0)
            : new PushInstallationEnrollmentState(
                current.InstallationId is null ? null : Identity(current), current.IsDeleted, current.ClientSequence, current.Revision);
    }

    /// <summary>Asks the server only if it hasn't answered before.</summary>
    public Task<PushInstallationIdentity> EnsureEnrolledAsync(CancellationToken cancellationToken = default) =>
        EnrollAsync(null, cancellationToken);

    public async Task<string> GetOrCreateInstallationIdAsync(CancellationToken cancellationToken = default) =>
        (await EnsureEnrolledAsync(cancellationToken).ConfigureAwait(false)).InstallationId;

    /// <param name="expectedCredential">Ends if the record holds another one by now.</param>
    private async Task<PushInstallationIdentity> EnrollAsync(string? expectedCredential, CancellationToken cancellationToken)
    {
        for (var attempt = 0; attempt < MaximumConflicts; attempt++)
        {
            // Throws enrollment_deleted for a deleted installation, so that it isn't enrolled
            // anew.
            var current = await LoadActiveAsync(cancellationToken).ConfigureAwait(false);
            // Without an expected credential the first round accepts any. Later rounds know which
            // one was sent to the server, and another one in the record means that a different
            // call has rotated or cleared it.
            if (expectedCredential is not null && current?.Credential != expectedCredential)
                throw Fault("enrollment_identity_changed");
            // Also the way out for a call that lost the race to another one with the same
            // credential.
            if (current?.InstallationId is not null)
                return Identity(current);
            if (current?.Credential is null)
            {
                // Saved before the server is asked. Otherwise a crash after the request could
                // leave an installation at the server whose credential nobody has.
                var pending = Snapshot(current, NewCredential(), null, null, 0, Retired(current));
                // Another call was faster. The next round goes on with what that call stored, and
                // the credential drawn here is dropped.
                if (!await SaveAsync(pending, Revision(current), cancellationToken).ConfigureAwait(false))
                    continue;
                current = pending;
            }
            expectedCredential = current.Credential!;
            var identity = await AskServerAsync(expectedCredential, cancellationToken).ConfigureAwait(false);
            // An installation that is both current and retired would make the record invalid at
            // the next load.
            if (current.RetiredInstallations.Any(retired => retired.InstallationId == identity.InstallationId))
                throw Fault("enrollment_invalid_response");
            var enrolled = Snapshot(
                current, expectedCredential, identity.ProjectId, identity.InstallationId, 0, current.RetiredInstallations);
            // If the save is refused, the next round either finds the enrollment already stored or
            // asks the server again with the same credential.
            if (await SaveAsync(enrolled, current.Revision, cancellationToken).ConfigureAwait(false))
                return identity;
        }
        throw Fault("enrollment_storage_conflict");
    }

    private async Task<PushInstallationIdentity> AskServerAsync(string credential, CancellationToken cancellationToken)
    {
        cancellationToken.ThrowIfCancellationRequested();
        PushHttpResponse? response;
        try
        {
            var body = PushJson.Serialize(new Dictionary<string, string> { ["credential"] = credential });
            var request = new PushHttpRequest(PushHttpMethod.Post, ["v1", "apps", appId, "installations", "enroll"], body);
            response = await transport.SendAsync(request, cancellationToken).ConfigureAwait(false);
        }
        catch (OperationCanceledException) when (cancellationToken.IsCancellationRequested)
        {
            // Thrown anew with the caller's token. A cancellation the caller didn't ask for, such
            // as a timeout inside the transport, goes to the catch below and counts as a failed
            // transport.
            throw new OperationCanceledException(cancellationToken);
        }
        catch (Exception)
        {
            // Carries the code alone. The caught exception isn't attached, so its text doesn't
            // travel with the fault.
            throw Fault("enrollment_transport_failed");
        }
        if (response is null)
            throw Fault("enrollment_invalid_response");
        // The status becomes part of the code: 409 gives enrollment_http_409. The exception also
        // carries it as a number.
        if (response.StatusCode is not (200 or 201))
            throw new PushInstallationEnrollmentException(
                FormattableString.Invariant($"enrollment_http_{response.StatusCode}"), response.StatusCode);
        try
        {
            return ParseIdentity(response, credential);
        }
        catch (Exception)
        {
            throw Fault("enrollment_invalid_response");
        }
    }

    private PushInstallationIdentity ParseIdentity(PushHttpResponse response, string credential)
    {
        static FormatException Invalid() => new();

        // Both the size that the response states and the size of the text at hand have to keep to
        // the limit, before anything is parsed.
        if (response.BodyByteCount > options.MaxResponseBodyBytes
            || PushHttpValidation.GetUtf8ByteCount(response.Body, nameof(response)) > options.MaxResponseBodyBytes)
            throw Invalid();
        var body = PushJson.ParseObject(response.Body);
        // Exactly three fields, all of them strings. A further field in the answer makes the
        // enrollment fail, and so does an app id other than the one asked for.
        if (body.Count != 3 || body["projectId"] is not string projectId || body["appId"] is not string answeredAppId
            || body["installationId"] is not string installationId || answeredAppId != appId)
            throw Invalid();
        ValidateIdentifier(projectId);
        ValidateIdentifier(installationId);
        // A server that answers with the secret would have it written to paths and logs.
        if (projectId.Contains(credential) || installationId.Contains(credential))
            throw Invalid();
        return new PushInstallationIdentity(projectId, appId, installationId);
    }

    /// <summary>The old identity is kept, so that it can still be deleted.</summary>
    public async Task<string> RotateInstallationIdAsync(CancellationToken cancellationToken = default)
    {
        for (var attempt = 0; attempt < MaximumConflicts; attempt++)
        {
            var current = await LoadActiveAsync(cancellationToken).ConfigureAwait(false);
            var credential = current?.Credential;
            // A credential that has no installation yet is used as it is. A rotation that was cut
            // short before the server's answer was stored is finished this way, not started a
            // second time.
            if (credential is null || current!.InstallationId is not null)
            {
                credential = NewCredential();
                // Moves the old identity to the retired list in the same save that stores the new
                // credential, so a crash can't lose either.
                var pending = Snapshot(current, credential, null, null, 0, RetireCurrent(current));
                if (!await SaveAsync(pending, Revision(current), cancellationToken).ConfigureAwait(false))
                    continue;
            }
            // Handing over the credential ties the result to this rotation: if another call
            // replaces it meanwhile, this one ends with enrollment_identity_changed.
            return (await EnrollAsync(credential, cancellationToken).ConfigureAwait(false)).InstallationId;
        }
        throw Fault("enrollment_storage_conflict");
    }

    /// <summary>Stored before it is returned: no number is given twice.</summary>
    public async Task<long> NextClientSequenceAsync(CancellationToken cancellationToken = default)
    {
        // Remembered from the first round on, so that after a lost race the number isn't drawn for
        // an installation that has taken the place of the first.
        string? expectedCredential = null;
        for (var attempt = 0; attempt < MaximumConflicts; attempt++)
        {
            var current = await LoadActiveAsync(cancellationToken).ConfigureAwait(false);
            if (expectedCredential is not null && current?.Credential != expectedCredential)
                throw Fault("enrollment_identity_changed");
            // A credential still waiting for the server isn't enough.
            if (current?.InstallationId is null)
                throw Fault("enrollment_required");
            expectedCredential = current.Credential;
            // Checked before adding one, which would otherwise wrap around to a negative number.
            if (current.ClientSequence == long.MaxValue)
                throw Fault("enrollment_sequence_exhausted");
            var next = Snapshot(
                current, current.Credential, current.ProjectId, current.InstallationId, current.ClientSequence + 1,
                current.RetiredInstallations);
            // If two calls both read 5, one stores 6 and returns it; the other is refused, reads 6
            // and returns 7. A crash after the save leaves a gap.
            if (await SaveAsync(next, current.Revision, cancellationToken).ConfigureAwait(false))
                return next.ClientSequence;
        }
        throw Fault("enrollment_storage_conflict");
    }

    /// <summary>
    /// Tells the server nothing. The current identity goes to the retired list with its credential,
    /// and the next enrollment draws a new one. Without a record, an empty one is stored as
    /// revision 1.
    /// </summary>
    public Task ClearAsync(CancellationToken cancellationToken = default) => ChangeAsync(
        current =>
        {
            RequireActive(current);
            return Snapshot(current, null, null, null, 0, RetireCurrent(current));
        },
        cancellationToken);

    /// <summary>The server doesn't know it, so there is nothing to be deleted there. The next enrollment makes another one, with a credential of its own.</summary>
    public Task ForgetRefusedInstallationAsync(string installationId, CancellationToken cancellationToken = default) => ChangeAsync(
        current => current is { IsDeleted: false } && current.InstallationId == installationId
            ? Snapshot(current, null, null, null, 0, current.RetiredInstallations)
            : null,
        cancellationToken);

    /// <summary>Marks the installation as deleted, for good. Its requests are still authorized, so that the server can be told.</summary>
    public Task TombstoneAsync(CancellationToken cancellationToken = default) => ChangeAsync(
        current => current?.IsDeleted == true
            ? null
            : Snapshot(
                current, current?.Credential, current?.ProjectId, current?.InstallationId, current?.ClientSequence ?? 0, Retired(current),
                isDeleted: true),
        cancellationToken);

    /// <summary>
    /// Drops the credential along with the entry, after which requests to delete that installation
    /// are no longer authorized. Call it when the server has done the deletion. It also works once
    /// the current installation is marked as deleted.
    /// </summary>
    public Task ForgetRetiredInstallationAsync(string installationId, CancellationToken cancellationToken = default)
    {
        ValidateIdentifier(installationId);
        return ChangeAsync(
            current =>
            {
                var kept = Retired(current).Where(retired => retired.InstallationId != installationId).ToList();
                // An equal count means that the id wasn't among them, so nothing is saved.
                // IsDeleted is passed on because Snapshot would set it to false and bring a
                // deleted installation back.
                return current is null || kept.Count == current.RetiredInstallations.Count
                    ? null
                    : Snapshot(
                        current, current.Credential, current.ProjectId, current.InstallationId, current.ClientSequence, kept,
                        current.IsDeleted);
            },
            cancellationToken);
    }

    /// <param name="change">Null: there is nothing to be done.</param>
    private async Task ChangeAsync(
        Func<PushInstallationEnrollmentSnapshot?, PushInstallationEnrollmentSnapshot?> change, CancellationToken cancellationToken)
    {
        for (var attempt = 0; attempt < MaximumConflicts; attempt++)
        {
            // Deleted records are let through, since retired installations still have to be
            // forgotten then. ClearAsync refuses them in its own change.
            var current = await LoadAsync(cancellationToken).ConfigureAwait(false);
            // The change is worked out again from the fresh record in each round, so it should
            // depend on its argument alone. Null ends the loop without a save.
            if (change(current) is not { } next || await SaveAsync(next, Revision(current), cancellationToken).ConfigureAwait(false))
                return;
        }
        throw Fault("enrollment_storage_conflict");
    }

    /// <summary>
    /// For operations that a deleted installation must not carry out. A missing record is no error
    /// and comes back as null.
    /// </summary>
    private async Task<PushInstallationEnrollmentSnapshot?> LoadActiveAsync(CancellationToken cancellationToken)
    {
        var current = await LoadAsync(cancellationToken).ConfigureAwait(false);
        RequireActive(current);
        return current;
    }

    private async Task<PushInstallationEnrollmentSnapshot?> LoadAsync(CancellationToken cancellationToken)
    {
        ObjectDisposedException.ThrowIf(Volatile.Read(ref disposed) != 0, this);
        var snapshot = await AskStorage(() => store.LoadAsync(StorageKey, cancellationToken), cancellationToken).ConfigureAwait(false);
        if (snapshot is null)
            return null;
        try
        {
            // The rest of the class relies on this: where an installation id is set, the project
            // id and the credential are set too, which is why Identity and RetireCurrent may use
            // them without a null check.
            ValidateSnapshot(snapshot, options.BaseUri.AbsoluteUri, appId);
        }
        catch (Exception)
        {
            // Broken rules come as exceptions of different types and leave as one code.
            throw Fault("enrollment_secure_storage_invalid");
        }
        return snapshot;
    }

    /// <summary>
    /// False means that the record wasn't saved and the caller should load again. A failure of the
    /// store is an exception.
    /// </summary>
    private Task<bool> SaveAsync(PushInstallationEnrollmentSnapshot snapshot, long expectedRevision, CancellationToken cancellationToken) =>
        AskStorage(() => store.TrySaveAsync(StorageKey, snapshot, expectedRevision, cancellationToken), cancellationToken);

    /// <summary>Whatever goes wrong in storage is told as one thing.</summary>
    internal static async Task<T> AskStorage<T>(Func<Task<T>> call, CancellationToken cancellationToken)
    {
        cancellationToken.ThrowIfCancellationRequested();
        try
        {
            // Awaited inside the try, so that an error in the task is caught as well as one thrown
            // by the call itself.
            return await call().ConfigureAwait(false);
        }
        catch (OperationCanceledException) when (cancellationToken.IsCancellationRequested)
        {
            throw new OperationCanceledException(cancellationToken);
        }
        catch (Exception)
        {
            throw Fault("enrollment_secure_storage_failed");
        }
    }

    private static PushInstallationEnrollmentException Fault(string code) => new(code);

    private static void RequireActive(PushInstallationEnrollmentSnapshot? current)
    {
        if (current?.IsDeleted == true)
            throw Fault("enrollment_deleted");
    }

    /// <summary>
    /// Without a record this is 0, so the first save expects 0 and stores revision 1.
    /// </summary>
    private static long Revision(PushInstallationEnrollmentSnapshot? current) => current?.Revision ?? 0;

    private static IReadOnlyList<PushRetiredInstallationCredential> Retired(PushInstallationEnrollmentSnapshot? current) =>
        current?.RetiredInstallations ?? [];

    private static IReadOnlyList<PushRetiredInstallationCredential> RetireCurrent(PushInstallationEnrollmentSnapshot? current)
    {
        // A credential without an installation isn't retired, as there is no id by which it could
        // be deleted at the server.
        if (current?.InstallationId is null)
            return Retired(current);
        // With 64 entries the next one is refused. The caller then saves nothing and keeps its
        // current identity until a retired one has been forgotten.
        if (current.RetiredInstallations.Count >= MaximumRetiredInstallations)
            throw Fault("enrollment_retired_limit");
        return
        [
            .. current.RetiredInstallations,
            new PushRetiredInstallationCredential(current.ProjectId!, current.InstallationId, current.Credential!),
        ];
    }

    private PushInstallationIdentity Identity(PushInstallationEnrollmentSnapshot current) =>
        new(current.ProjectId!, appId, current.InstallationId!);

    /// <summary>
    /// Builds each record that is saved, so the revision grows by exactly one per save. At
    /// long.MaxValue it throws, because adding one would overflow. Callers that keep a deleted
    /// record have to pass isDeleted.
    /// </summary>
    private PushInstallationEnrollmentSnapshot Snapshot(
        PushInstallationEnrollmentSnapshot? current, string? credential, string? projectId, string? installationId, long clientSequence,
        IReadOnlyList<PushRetiredInstallationCredential> retired, bool isDeleted = false) => Revision(current) == long.MaxValue
        ? throw Fault("enrollment_revision_exhausted")
        : new PushInstallationEnrollmentSnapshot(
            options.BaseUri.AbsoluteUri, appId, credential, projectId, installationId, clientSequence, Revision(current) + 1, retired, isDeleted);

    /// <summary>Only for requests of this installation, to this server and app. Null for all others.</summary>
    public async Task<PushAuthorizationValue?> GetAuthorizationAsync(
        PushAuthorizationContext context, CancellationToken cancellationToken = default)
    {
        ObjectDisposedException.ThrowIf(Volatile.Read(ref disposed) != 0, this);
        cancellationToken.ThrowIfCancellationRequested();
        ArgumentNullException.ThrowIfNull(context);
        var uri = context.RequestUri;
        // The slash at the end matters: without it, the app "shop" would also match the paths of
        // "shop2".
        var appRoot = UriOf("v1", "apps", appId).AbsoluteUri + "/";
        // IsAbsoluteUri has to be asked first, since UserInfo, Fragment and Query throw for a
        // relative address.
        if (!uri.IsAbsoluteUri || uri.UserInfo.Length > 0 || uri.Fragment.Length > 0 || uri.Query.Length > 0
            || !uri.AbsoluteUri.StartsWith(appRoot, StringComparison.Ordinal))
            return null;
        var current = await LoadAsync(cancellationToken).ConfigureAwait(false);
        if (current is null)
            return null;
        var path = uri.AbsolutePath;
        // A retired credential is given for deleting its own installation at its exact path, and
        // for nothing else.
        if (context.Method == PushHttpMethod.Delete
            && current.RetiredInstallations.FirstOrDefault(one => InstallationPath(one.InstallationId) == path) is { } retired)
            return new PushAuthorizationValue("Bearer", retired.Credential);
        return current.InstallationId is not null && IsOwnRequest(context, path, current.InstallationId, new Uri(appRoot).AbsolutePath + "events/")
            ? new PushAuthorizationValue("Bearer", current.Credential)
            : null;
    }

    private bool IsOwnRequest(PushAuthorizationContext context, string path, string installationId, string eventsPath)
    {
        var own = InstallationPath(installationId);
        // The prefix alone isn't enough: the path of installation "ab" also begins that of "abc".
        // The rest is then "c", which isn't on the list, so the request gets nothing.
        if (path.StartsWith(own, StringComparison.Ordinal))
            return (context.Method, path[own.Length..]) is
                (PushHttpMethod.Get or PushHttpMethod.Put, "/audience")
                or (PushHttpMethod.Patch or PushHttpMethod.Delete, "")
                or (PushHttpMethod.Put, "/tags" or "/subscriptions" or "/endpoints")
                or (PushHttpMethod.Post, "/endpoints/deactivate");
        // The path of an event doesn't name an installation, so the one in the context has to
        // match. The last part is compared as a whole: "opened/" is refused.
        return context.Method == PushHttpMethod.Post && context.InstallationId == installationId
            && path.StartsWith(eventsPath, StringComparison.Ordinal)
            && path[eventsPath.Length..] is "received" or "opened" or "converted";
    }

    /// <summary>
    /// Uses the transport's own builder, so that the paths can be compared with request addresses
    /// as plain text. The method given here has no bearing on the address.
    /// </summary>
    private Uri UriOf(params string[] segments) =>
        PushHttpTransport.BuildRequestUri(options.BaseUri, new PushHttpRequest(PushHttpMethod.Get, segments));

    private string InstallationPath(string installationId) => UriOf("v1", "apps", appId, "installations", installationId).AbsolutePath;

    public void Dispose()
    {
        // Exchange lets one call through, and later ones do nothing. An operation still in its
        // loop ends with ObjectDisposedException at its next load.
        if (Interlocked.Exchange(ref disposed, 1) == 0 && ownsTransport)
            (transport as IDisposable)?.Dispose();
    }
}
