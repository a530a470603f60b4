/*
 * Reduces the engine's notification permission to a snapshot and a flag for a question still on
 * the screen, and puts that question to the user. A caller reads, begins a request, polls the
 * returned handle until it is no longer pending, and reads again for the answer. The handle keeps
 * no answer and no state: it looks at the same engine-wide permission as the read does.
 */
using Fablet.Engine;
using Tamberly.Beaconry.Core;

namespace Tamberly.Beaconry.ServerClient;

/// <summary>The permission as the device tells it.</summary>
/// <param name="requestPending">A question is on the screen.</param>
public sealed class PushOrvanePermissionObservation(PushAuthorizationSnapshot snapshot, bool requestPending)
{
    public PushAuthorizationSnapshot Snapshot { get; } = snapshot;

    public bool RequestPending { get; } = requestPending;
}

/// <summary>A question that was put to the user.</summary>
public interface IPushOrvaneNotificationPermissionRequest : IDisposable
{
    bool IsPending { get; }
}

/// <summary>The device's notifications, called on the main thread only. Both may throw.</summary>
public interface IPushOrvaneNotificationPermissionBridge
{
    PushOrvanePermissionObservation Read();

    IPushOrvaneNotificationPermissionRequest Begin(PushAuthorizationOptions options);
}

internal sealed class NotificationCenterPermissionBridge : IPushOrvaneNotificationPermissionBridge
{
    private const PushAuthorizationFeatures Shown = PushAuthorizationFeatures.Alert | PushAuthorizationFeatures.Sound | PushAuthorizationFeatures.Badge;

    public PushOrvanePermissionObservation Read()
    {
        var permission = NotificationCenter.Current.Permission;
        // A question on the screen still counts as NotDetermined, so the state alone can't tell
        // "never asked" from "being asked"; the flag passed as the second argument below does.
        var state = permission switch
        {
            NotificationPermission.NotRequested or NotificationPermission.RequestPending => PushPresentationAuthorizationState.NotDetermined,
            NotificationPermission.Allowed => PushPresentationAuthorizationState.Authorized,
            NotificationPermission.Denied => PushPresentationAuthorizationState.Denied,
            _ => PushPresentationAuthorizationState.Other,
        };
        // The permission has no detail for each feature, so Allowed stands for alert, sound and
        // badge together.
        var features = permission == NotificationPermission.Allowed ? Shown : PushAuthorizationFeatures.None;
        return new PushOrvanePermissionObservation(
            new PushAuthorizationSnapshot(state, features, DateTimeOffset.UtcNow), permission == NotificationPermission.RequestPending);
    }

    public IPushOrvaneNotificationPermissionRequest Begin(PushAuthorizationOptions options)
    {
        // The engine's call takes no features, so the options don't shape the question.
        NotificationCenter.Current.RequestPermission();
        return new Request();
    }

    private sealed class Request : IPushOrvaneNotificationPermissionRequest
    {
        public bool IsPending => NotificationCenter.Current.Permission == NotificationPermission.RequestPending;

        /// <summary>
        /// The handle owns nothing, and disposing it doesn't take the question off the screen.
        /// </summary>
        public void Dispose() { }
    }
}
