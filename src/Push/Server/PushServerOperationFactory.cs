/*
 * Turns a sync, metadata, deactivation, deletion or event request into a PushOutboxOperation: an
 * ordered list of HTTP steps whose path segments and JSON bodies are already fixed. Each Create
 * method checks its input against the client options, builds the steps and hands them to
 * Operation, which adds the server address and the development HTTP flag. Nothing is sent or
 * stored here and no state is kept between calls. The caller chooses the operation id, except for
 * events, whose id is hashed from what identifies them. ReadMetadata goes the other way, from a
 * stored step back to device metadata, and MergeMetadata lays newer values over older ones.
 */
using System.Buffers.Binary;
using System.Security.Cryptography;
using Tamberly.Beaconry.Core;

namespace Tamberly.Beaconry.ServerClient;

/// <summary>
/// Writes what the push server is to learn as the requests that tell it. All paths and bodies of the server's interface stand here, but for
/// the enrollment's.
/// </summary>
public static class PushServerOperationFactory
{
    /// <summary>
    /// Goes into installation patches and the endpoint body. As a public constant it is copied into
    /// assemblies compiled against this one, so they must be rebuilt to see a new value.
    /// </summary>
    public const string SdkVersion = "0.1.0";

    /// <summary>Never to change: queued reports are recognised by the ids that are made with it.</summary>
    private static ReadOnlySpan<byte> EventIdDomain => "beaconry-event-id.1"u8;

    /// <summary>
    /// Gives two to four steps: the installation patch first, the endpoint last, and tags and
    /// subscriptions between them only where the request specifies them. A request with tags but no
    /// subscriptions gives patch, tags, endpoint.
    /// </summary>
    public static PushOutboxOperation CreateUpsert(
        PushEndpointSyncRequest request, PushServerClientOptions options, string operationId, DateTimeOffset createdAt,
        PushClientMetadata? clientMetadata)
    {
        ValidateUpsertRequest(request, options);
        var path = InstallationPath(request.AppId!, request.InstallationId);
        // The time of observation, not createdAt, becomes lastSeenAt. The three entries set next
        // are written without a null check, unlike the metadata, where a null leaves the entry
        // out.
        var patch = MetadataBody(clientMetadata, request.ObservedAt);
        patch["runtimePlatform"] = request.BuildTarget;
        patch["distribution"] = request.Distribution;
        patch["appVariantId"] = request.AppVariantId;
        // Without the flag the entry is missing altogether, so that "not specified" stays distinct
        // from every state, "notDetermined" included.
        if (request.PresentationAuthorizationSpecified)
            patch["presentationAuthorization"] = AuthorizationBody(request);
        var steps = new List<PushOutboxStep> { Step(operationId, PushServerStepIds.PatchInstallation, PushHttpMethod.Patch, path, patch) };
        // The flag decides, not the content: tags that are specified but empty still give a PUT,
        // which says that there are none.
        if (request.TagsSpecified)
            steps.Add(Step(
                operationId, PushServerStepIds.ReplaceTags, PushHttpMethod.Put, [.. path, "tags"],
                new Dictionary<string, object?> { ["tags"] = request.Tags }));
        // The states shrink to booleans: OptedIn gives true, and whatever else gives false. Keys
        // are compared ordinally, so "News" and "news" remain two entries.
        if (request.SubscriptionsSpecified)
            steps.Add(Step(
                operationId, PushServerStepIds.ReplaceSubscriptions, PushHttpMethod.Put, [.. path, "subscriptions"],
                new Dictionary<string, object?>
                {
                    ["subscriptions"] = request.Subscriptions.ToDictionary(
                        pair => pair.Key, pair => (object?)(pair.Value == PushSubscriptionState.OptedIn), StringComparer.Ordinal),
                }));
        // Built without Step, because Step always attaches an idempotency key and this request has
        // none. Its body carries clientSequence and observedAt.
        steps.Add(new PushOutboxStep(
            PushServerStepIds.UpsertEndpoint, PushHttpMethod.Put, EndpointPath(request.AppId!, request.InstallationId, deactivate: false),
            PushJson.Serialize(new Dictionary<string, object?>
            {
                ["appVariantId"] = request.AppVariantId,
                ["providerEnvironment"] = request.ProviderEnvironment,
                ["registrationIdKind"] = request.RegistrationIdKind,
                ["registrationId"] = request.RegistrationId,
                ["clientSequence"] = request.ClientSequence,
                ["observedAt"] = request.ObservedAt,
                ["sdkVersion"] = SdkVersion,
            }),
            idempotencyKey: null));
        return Operation(
            operationId, request.InstallationId, options, PushOutboxOperationKind.UpsertEndpoint, request.ClientSequence,
            request.ObservedAt, createdAt, steps);
    }

    /// <summary>
    /// There is no request with a time or a sequence of its own here, so createdAt also serves as
    /// the observation time and as lastSeenAt, and the sequence is 0.
    /// </summary>
    public static PushOutboxOperation CreateMetadataUpdate(
        string appId, string installationId, PushServerClientOptions options, string operationId, DateTimeOffset createdAt,
        PushClientMetadata clientMetadata)
    {
        ArgumentNullException.ThrowIfNull(clientMetadata);
        // The options' own address is passed as the requested one, as the caller names no other.
        // The "?." lets null options reach the null check in ValidateCommon, which reports them as
        // an ArgumentNullException.
        ValidateCommon(appId, installationId, options?.BaseUri.AbsoluteUri, options!);
        var step = Step(
            operationId, PushServerStepIds.PatchInstallation, PushHttpMethod.Patch, InstallationPath(appId, installationId),
            MetadataBody(clientMetadata, createdAt));
        return Operation(
            operationId, installationId, options!, PushOutboxOperationKind.UpdateClientMetadata, 0, createdAt, createdAt, [step]);
    }

    public static PushOutboxOperation CreateDeactivation(
        PushEndpointDeactivationRequest request, PushServerClientOptions options, string operationId, DateTimeOffset createdAt)
    {
        ArgumentNullException.ThrowIfNull(request);
        ValidateCommon(request.AppId, request.InstallationId, request.BackendBaseUrl, options);
        // A time left at its default counts as missing, just like a blank reason.
        if (string.IsNullOrWhiteSpace(request.Reason) || request.ObservedAt == default)
            throw Invalid("deactivation_snapshot_invalid", "The endpoint deactivation snapshot is incomplete.");
        // Like the endpoint step of an upsert, this one has no idempotency key and sends the
        // client sequence in its body.
        var step = new PushOutboxStep(
            PushServerStepIds.DeactivateEndpoint, PushHttpMethod.Post, EndpointPath(request.AppId!, request.InstallationId, deactivate: true),
            PushJson.Serialize(new Dictionary<string, object?>
            {
                ["reason"] = request.Reason,
                ["clientSequence"] = request.ClientSequence,
                ["observedAt"] = request.ObservedAt,
            }),
            idempotencyKey: null);
        return Operation(
            operationId, request.InstallationId, options, PushOutboxOperationKind.DeactivateEndpoint, request.ClientSequence,
            request.ObservedAt, createdAt, [step]);
    }

    public static PushOutboxOperation CreateDeletion(
        PushInstallationDeletionRequest request, PushServerClientOptions options, string operationId, DateTimeOffset createdAt)
    {
        ArgumentNullException.ThrowIfNull(request);
        ValidateCommon(request.AppId, request.InstallationId, request.BackendBaseUrl, options);
        // The null body stays null in Step, so the DELETE has no JSON at all. The operation takes
        // RequestedAt as its observation time and 0 as its sequence.
        var step = Step(
            operationId, PushServerStepIds.DeleteInstallation, PushHttpMethod.Delete,
            InstallationPath(request.AppId!, request.InstallationId), null);
        return Operation(
            operationId, request.InstallationId, options, PushOutboxOperationKind.DeleteInstallation, 0, request.RequestedAt, createdAt, [step]);
    }

    /// <summary>The same event always gives the same operation, so that it is reported once however often it is queued.</summary>
    public static PushOutboxOperation CreateEvent(PushEventReportRequest request, PushServerClientOptions options, DateTimeOffset createdAt)
    {
        ArgumentNullException.ThrowIfNull(request);
        ValidateCommon(request.AppId, request.InstallationId, request.BackendBaseUrl, options);
        // The delivery id goes into the hash exactly as given, so " a" and "a" would make two
        // operations of one delivery; outer white space is therefore refused. The limit of 512
        // counts UTF-16 units, not bytes. Data may be empty but not null.
        if (!Enum.IsDefined(request.Kind) || string.IsNullOrWhiteSpace(request.DeliveryId) || request.DeliveryId.Length > 512
            || request.DeliveryId.Trim() != request.DeliveryId || request.OccurredAt == default || request.Data is null)
            throw Invalid("event_snapshot_invalid", "The push event report snapshot is incomplete.");
        // The text becomes both the last path segment and part of the hashed id. Every defined
        // kind other than Received ends up as "opened", so a new enum member needs a case of its
        // own here.
        var (kindText, operationKind) = request.Kind == PushEventReportKind.Received
            ? ("received", PushOutboxOperationKind.ReceivedEvent)
            : ("opened", PushOutboxOperationKind.OpenedEvent);
        try
        {
            // Neither the time nor the data enters the id: a second report of the same delivery
            // with a later OccurredAt gets the same id, while "received" and "opened" for one
            // delivery get different ones.
            var operationId = EventOperationId(request.AppId, request.InstallationId, kindText, request.DeliveryId);
            var step = Step(
                operationId, PushServerStepIds.RecordEvent, PushHttpMethod.Post, ["v1", "apps", request.AppId, "events", kindText],
                new Dictionary<string, object?>
                {
                    ["deliveryId"] = request.DeliveryId,
                    ["installationId"] = request.InstallationId,
                    ["occurredAt"] = request.OccurredAt,
                    ["data"] = request.Data,
                });
            return Operation(operationId, request.InstallationId, options, operationKind, 0, request.OccurredAt, createdAt, [step]);
        }
        catch (ArgumentException exception)
        {
            // Covers argument errors from encoding, serializing and building the operation. An
            // EncoderFallbackException, which an encoding set to reject lone surrogates throws, is
            // an ArgumentException too. Callers thus see the same failure code as for an
            // incomplete event.
            throw Invalid("event_snapshot_invalid", "The push event report cannot be represented as a durable request.", exception);
        }
    }

    /// <exception cref="PushSyncException">The request can't be sent, now or later.</exception>
    public static void ValidateUpsertRequest(PushEndpointSyncRequest request, PushServerClientOptions options)
    {
        ArgumentNullException.ThrowIfNull(request);
        ValidateCommon(request.AppId, request.InstallationId, request.BackendBaseUrl, options);
        // RegistrationObservedAt is required although no body built here carries it. The
        // authorization state is not checked at this point; an unknown one fails later, in
        // AuthorizationBody.
        if (string.IsNullOrWhiteSpace(request.RegistrationIdKind) || string.IsNullOrWhiteSpace(request.RegistrationId)
            || string.IsNullOrWhiteSpace(request.AppVariantId) || request.ObservedAt == default || request.RegistrationObservedAt == default)
            throw Invalid("endpoint_snapshot_invalid", "The endpoint snapshot is incomplete.");
    }

    /// <summary>
    /// Missing ids are reported as an invalid request, everything about the server address as a
    /// configuration failure. Ids are checked first, so a request with both faults reports the ids.
    /// </summary>
    private static void ValidateCommon(string? appId, string? installationId, string? requestedBaseUrl, PushServerClientOptions options)
    {
        ArgumentNullException.ThrowIfNull(options);
        if (string.IsNullOrWhiteSpace(appId) || string.IsNullOrWhiteSpace(installationId))
            throw Invalid("installation_snapshot_invalid", "The installation snapshot is incomplete.");
        if (string.IsNullOrWhiteSpace(requestedBaseUrl))
            throw Misconfigured("backend_base_url_missing", "The build profile does not select a push server base URL.");
        string requested;
        try
        {
            // The requested address is brought into canonical form under the same HTTP rule as the
            // options, since the comparison below is an exact, case-sensitive one of whole
            // strings.
            requested = PushServerClientOptions.Canonical(requestedBaseUrl, options.AllowInsecureHttpForDevelopment).AbsoluteUri;
        }
        catch (ArgumentException exception)
        {
            throw Misconfigured("backend_base_url_invalid", "The build profile push server URL is invalid.", exception);
        }
        if (requested != options.BaseUri.AbsoluteUri)
            throw Misconfigured(
                "backend_base_url_mismatch", "The build profile and endpoint synchronizer server origins do not match.");
    }

    /// <summary>
    /// Returns the exception rather than throwing it, so that callers write "throw" themselves,
    /// also inside a switch expression, and the compiler knows that the path ends there.
    /// </summary>
    private static PushSyncException Invalid(string code, string message, Exception? cause = null) =>
        new(new PushSyncFailure(PushSyncFailureKind.InvalidRequest, code, message), cause);

    private static PushSyncException Misconfigured(string code, string message, Exception? cause = null) =>
        new(new PushSyncFailure(PushSyncFailureKind.Configuration, code, message), cause);

    /// <summary>
    /// The address comes from the options, not from the request; ValidateCommon has by then shown
    /// that the two agree.
    /// </summary>
    private static PushOutboxOperation Operation(
        string operationId, string installationId, PushServerClientOptions options, PushOutboxOperationKind kind, long clientSequence,
        DateTimeOffset observedAt, DateTimeOffset createdAt, IEnumerable<PushOutboxStep> steps) => new(
        operationId, installationId, options.BaseUri.AbsoluteUri, kind, clientSequence, observedAt, createdAt, steps,
        options.AllowInsecureHttpForDevelopment);

    private static PushOutboxStep Step(
        string operationId, string stepId, PushHttpMethod method, string[] path, Dictionary<string, object?>? body) =>
        new(stepId, method, path, body is null ? null : PushJson.Serialize(body), IdempotencyKey(operationId, stepId));

    /// <summary>
    /// The segments stay separate and unescaped: both ids are put in just as they were given.
    /// </summary>
    public static string[] InstallationPath(string appId, string installationId) => ["v1", "apps", appId, "installations", installationId];

    public static string[] EndpointPath(string appId, string installationId, bool deactivate) => deactivate
        ? [.. InstallationPath(appId, installationId), "endpoints", "deactivate"]
        : [.. InstallationPath(appId, installationId), "endpoints"];

    /// <summary>
    /// Depends on nothing but the two ids, so a repeated step has the same key: operation "op-7"
    /// and step "patch-installation" give "op-7.patch-installation". Steps of one operation need
    /// distinct ids to get distinct keys.
    /// </summary>
    public static string IdempotencyKey(string operationId, string stepId) => $"{operationId}.{stepId}";

    private static Dictionary<string, object?> MetadataBody(PushClientMetadata? metadata, DateTimeOffset lastSeenAt)
    {
        var body = new Dictionary<string, object?> { ["sdkVersion"] = SdkVersion, ["lastSeenAt"] = lastSeenAt };
        if (metadata is null)
            return body;
        Add("appVersion", metadata.AppVersion);
        Add("osName", metadata.OsName);
        Add("osVersion", metadata.OsVersion);
        Add("deviceModel", metadata.DeviceModel);
        Add("deviceManufacturer", metadata.DeviceManufacturer);
        Add("deviceType", metadata.DeviceType);
        Add("language", metadata.Language);
        Add("timezone", metadata.Timezone);
        Add("deviceId", metadata.DeviceId);
        Add("loginId", metadata.LoginId);
        Add("clientId", metadata.ClientId);
        Add("versionCode", metadata.VersionCode);
        return body;

        void Add(string name, string? value)
        {
            // A null means "not known" and leaves the name out, and ReadMetadata turns a missing
            // name back into null. An empty string is a value and is written.
            if (value is not null)
                body[name] = value;
        }
    }

    private static Dictionary<string, object?> AuthorizationBody(PushEndpointSyncRequest request)
    {
        // The features are reported independently of the status: Alert and Sound without Badge
        // give canAlert true, canBadge false and canSound true, whatever the state is.
        var features = request.PresentationAuthorizationFeatures;
        return new Dictionary<string, object?>
        {
            ["status"] = request.PresentationAuthorizationState switch
            {
                PushPresentationAuthorizationState.NotDetermined => "notDetermined",
                PushPresentationAuthorizationState.Authorized => "authorized",
                PushPresentationAuthorizationState.Provisional => "provisional",
                PushPresentationAuthorizationState.Ephemeral => "ephemeral",
                PushPresentationAuthorizationState.Denied => "denied",
                PushPresentationAuthorizationState.Other => "other",
                _ => throw Invalid(
                    "presentation_authorization_invalid", "The presentation authorization snapshot cannot be synchronized."),
            },
            ["canAlert"] = features.HasFlag(PushAuthorizationFeatures.Alert),
            ["canBadge"] = features.HasFlag(PushAuthorizationFeatures.Badge),
            ["canSound"] = features.HasFlag(PushAuthorizationFeatures.Sound),
            ["observedAt"] = request.PresentationAuthorizationObservedAt,
        };
    }

    /// <summary>
    /// The result is "event-" and 64 lowercase hex digits, 70 characters in all.
    /// </summary>
    private static string EventOperationId(string appId, string installationId, string kind, string deliveryId)
    {
        using var hash = IncrementalHash.CreateHash(HashAlgorithmName.SHA256);
        Append(EventIdDomain);
        // The order of the fields is part of the id: swapping two of them, or adding one, would
        // give queued events new ids and let them be reported again.
        foreach (var field in new[] { appId, installationId, kind, deliveryId })
        {
            var bytes = PushHttpValidation.StrictUtf8.GetBytes(field);
            Append(bytes);
            CryptographicOperations.ZeroMemory(bytes);
        }
        Span<byte> digest = stackalloc byte[SHA256.HashSizeInBytes];
        hash.GetHashAndReset(digest);
        var id = "event-" + Convert.ToHexStringLower(digest);
        CryptographicOperations.ZeroMemory(digest);
        return id;

        void Append(ReadOnlySpan<byte> field)
        {
            // The length, in bytes, keeps neighbouring fields apart. Without it "ab", "c" and "a",
            // "bc" would both hash as "abc"; with it the first is 2, "ab", 1, "c" and the second
            // 1, "a", 2, "bc".
            Span<byte> length = stackalloc byte[4];
            BinaryPrimitives.WriteInt32BigEndian(length, field.Length);
            hash.AppendData(length);
            hash.AppendData(field);
        }
    }

    /// <summary>What a stored "patch-installation" step said of the device.</summary>
    /// <exception cref="FormatException">The step holds something else.</exception>
    public static PushClientMetadata ReadMetadata(PushOutboxStep step)
    {
        var body = PushJson.ParseObject(step.JsonBody ?? "");
        string? Text(string name) => body.GetValueOrDefault(name) as string;

        // The arguments are positional and all strings, so a swapped pair would compile unnoticed.
        // A value that isn't a string reads as null, except for versionCode, where it throws.
        return new PushClientMetadata(
            Text("appVersion"), Text("osName"), Text("osVersion"), Text("deviceModel"), Text("deviceManufacturer"), Text("deviceType"),
            Text("language"), Text("timezone"), Text("deviceId"), Text("loginId"), Text("clientId"),
            body.GetValueOrDefault("versionCode") is null or string
                ? Text("versionCode")
                : throw new FormatException("Version code must be a JSON string."));
    }

    /// <summary>The changes where they say something, else what was known before.</summary>
    public static PushClientMetadata? MergeMetadata(PushClientMetadata? previous, PushClientMetadata? changes)
    {
        // With one side null the other is returned as the same instance; the result is null only
        // if both are.
        if (changes is null || previous is null)
            return changes ?? previous;
        // A null in the changes keeps the old value, so a merge can replace a value but not remove
        // it. Language "de" and login "u1", changed by language "fr" alone, give "fr" and "u1". An
        // empty string does replace.
        return new PushClientMetadata(
            changes.AppVersion ?? previous.AppVersion,
            changes.OsName ?? previous.OsName,
            changes.OsVersion ?? previous.OsVersion,
            changes.DeviceModel ?? previous.DeviceModel,
            changes.DeviceManufacturer ?? previous.DeviceManufacturer,
            changes.DeviceType ?? previous.DeviceType,
            changes.Language ?? previous.Language,
            changes.Timezone ?? previous.Timezone,
            changes.DeviceId ?? previous.DeviceId,
            changes.LoginId ?? previous.LoginId,
            changes.ClientId ?? previous.ClientId,
            changes.VersionCode ?? previous.VersionCode);
    }
}
