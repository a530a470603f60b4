/*
 * Checks that requests for the notification permission that overlap lead to one question to the
 * player. The nested Device plays the platform: it counts the questions and leaves them open until
 * the test sets Answer. Callers wait through HandMainThread, which stands for the game's main
 * thread.
 */
using Fablet.PushTests.Client;
using Tamberly.Beaconry.Core;
using Tamberly.Beaconry.ServerClient;

namespace Fablet.PushTests.Runtime;

public class PermissionTests
{
    [Fact]
    public void ThePlayerIsAskedOnce()
    {
        using var main = new HandMainThread();
        var device = new Device();
        var service = new PushOrvaneNotificationPermissions(device, main, Environment.CurrentManagedThreadId);
        // Options of 0 ask for nothing, so the present state comes back without a question.
        Assert.Equal(PushPresentationAuthorizationState.NotDetermined, main.Await(service.RequestAsync(new PushAuthorizationOptions(0), default)).State);
        Assert.Equal(0, device.Questions);

        using var impatient = new CancellationTokenSource();
        var first = service.RequestAsync(PushAuthorizationOptions.AlertSoundAndBadge, impatient.Token);
        var second = Task.Run(() => service.RequestAsync(PushAuthorizationOptions.AlertSoundAndBadge, default));
        // Giving up ends the wait of the first caller alone. The question stays open, and the
        // second caller gets its answer.
        impatient.Cancel();
        Assert.ThrowsAny<OperationCanceledException>(() => main.Await(first));
        device.Answer = PushPresentationAuthorizationState.Denied;
        Assert.Equal(PushPresentationAuthorizationState.Denied, main.Await(second).State);
        Assert.Equal(1, device.Questions);
    }

    private sealed class Device : IPushOrvaneNotificationPermissionBridge, IPushOrvaneNotificationPermissionRequest
    {
        public PushPresentationAuthorizationState Answer { get; set; }

        public int Questions { get; private set; }

        /// <summary>
        /// Pending until the test sets another answer, which ends the request and changes what Read
        /// returns in the same step.
        /// </summary>
        public bool IsPending => Answer == PushPresentationAuthorizationState.NotDetermined;

        public PushOrvanePermissionObservation Read() => new(new PushAuthorizationSnapshot(Answer, default, DateTimeOffset.UtcNow), Questions > 0 && IsPending);

        /// <summary>
        /// The device is its own request, so the number of calls here is the number of questions.
        /// </summary>
        public IPushOrvaneNotificationPermissionRequest Begin(PushAuthorizationOptions options)
        {
            Questions++;
            return this;
        }

        public void Dispose() { }
    }
}
