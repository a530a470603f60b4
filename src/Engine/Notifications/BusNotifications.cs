/*
 * Sends notifications to the desktop over D-Bus and hears which one the player taps. Show waits
 * for one shared connection, made on first use, sends the notification and files it in a table
 * under the id that the desktop answers with. A tap signal names that id, so OnAction looks the
 * notification up there and raises Tapped. Clear empties the table and closes the same ids in the
 * background. One lock guards the table and the connection task, because calls and signals may
 * come on different threads.
 */
using Tmds.DBus.Protocol;

namespace Fablet.Engine;

/// <summary>What shows notifications on Linux desktops, reached by the session's message bus. Any thread.</summary>
public sealed class BusNotifications(string? address)
{
    private const string Service = "org.freedesktop.Notifications";
    private const string Place = "/org/freedesktop/Notifications";

    // A tap on the notification itself, and what it is called.
    private static readonly string[] Actions = ["default", "Fablet"];

    private readonly Lock gate = new();
    private readonly Dictionary<uint, DeviceNotification> shown = [];
    /// <summary>
    /// Null before the first use and again after a failed Show; otherwise the one attempt, running
    /// or done, that callers share.
    /// </summary>
    private Task<DBusConnection>? connecting;
    /// <summary>
    /// Set in Connect before its task completes, so Notify, which runs after that await, sees the
    /// desktop's answer.
    /// </summary>
    private bool readsMarkup;

    /// <summary>Null where there is no such bus.</summary>
    public static BusNotifications? OfSession => string.IsNullOrEmpty(DBusAddress.Session) ? null : new BusNotifications(DBusAddress.Session);

    public event Action<DeviceNotification>? Tapped;

    /// <returns>False: nothing on this desktop shows notifications.</returns>
    public async Task<bool> Show(DeviceNotification notification)
    {
        try
        {
            var bus = await Connected().ConfigureAwait(false);
            var id = await bus.CallMethodAsync(Notify(bus, notification), static (reply, _) => reply.GetBodyReader().ReadUInt32(), null)
                .ConfigureAwait(false);
            lock (gate)
                shown[id] = notification;
            return true;
        }
        catch (Exception exception) when (exception is DBusExceptionBase or IOException or System.Net.Sockets.SocketException)
        {
            Log.Info($"[BusNotifications] This desktop shows no notifications: {exception.Message}");
            // A failed connection task would otherwise stay cached and fail the later calls too;
            // with null the next Show connects anew.
            lock (gate)
                connecting = null;
            return false;
        }
    }

    public void Clear()
    {
        uint[] ids;
        lock (gate)
        {
            // The ids are copied because closing them is awaited, which a lock does not allow. A
            // tap that comes in after this finds no entry and is dropped.
            ids = [.. shown.Keys];
            shown.Clear();
        }
        if (ids.Length > 0)
            _ = Close(ids);
    }

    private async Task Close(uint[] ids)
    {
        // Each id has its own try, so one that the desktop no longer knows does not keep the rest
        // from being closed.
        foreach (var id in ids)
            try
            {
                var bus = await Connected().ConfigureAwait(false);
                await bus.CallMethodAsync(CloseNotification(bus, id)).ConfigureAwait(false);
            }
            catch (Exception exception) when (exception is DBusExceptionBase or IOException)
            {
                // The player has closed it already.
            }
    }

    private Task<DBusConnection> Connected()
    {
        // Under the lock two callers at once get the same task, so they share one connection and
        // one tap subscription.
        lock (gate)
            return connecting ??= Connect();
    }

    private async Task<DBusConnection> Connect()
    {
        var bus = new DBusConnection(address!);
        await bus.ConnectAsync().ConfigureAwait(false);
        var abilities = await bus.CallMethodAsync(Call(bus, "GetCapabilities"), static (reply, _) => reply.GetBodyReader().ReadArrayOfString(), null)
            .ConfigureAwait(false);
        readsMarkup = abilities.Contains("body-markup");
        await bus.AddMatchAsync(
            new MatchRule { Type = MessageType.Signal, Interface = Service, Member = "ActionInvoked", Path = Place },
            static (signal, _) =>
            {
                var reader = signal.GetBodyReader();
                return (Id: reader.ReadUInt32(), Action: reader.ReadString());
            },
            tap =>
            {
                if (tap.HasValue)
                    OnAction(tap.Value.Id);
            }).ConfigureAwait(false);
        return bus;
    }

    private void OnAction(uint id)
    {
        DeviceNotification? tapped;
        // The signal can also come for other programs' notifications; their ids are not in the
        // table and end here. Removing the entry makes a tap count once. The event is raised after
        // the lock is released, so a slow handler does not hold up Show or Clear on other threads.
        lock (gate)
            if (!shown.Remove(id, out tapped))
                return;
        Tapped?.Invoke(tapped);
    }

    private static MessageBuffer Call(DBusConnection bus, string member)
    {
        using var writer = bus.GetMessageWriter();
        writer.WriteMethodCallHeader(destination: Service, path: Place, @interface: Service, member: member);
        return writer.CreateMessage();
    }

    private static MessageBuffer CloseNotification(DBusConnection bus, uint id)
    {
        using var writer = bus.GetMessageWriter();
        // The C# method's name is what goes over the bus, here and in Notify, so renaming either
        // method breaks its call.
        writer.WriteMethodCallHeader(destination: Service, path: Place, @interface: Service, member: nameof(CloseNotification), signature: "u");
        writer.WriteUInt32(id);
        return writer.CreateMessage();
    }

    private MessageBuffer Notify(DBusConnection bus, DeviceNotification notification)
    {
        using var writer = bus.GetMessageWriter();
        // The signature must match the writes below in type and order: s, u, s, s, s, as, a{sv},
        // i.
        writer.WriteMethodCallHeader(destination: Service, path: Place, @interface: Service, member: nameof(Notify), signature: "susssasa{sv}i");
        writer.WriteString("Fablet");
        // Zero replaces no earlier notification, so the desktop gives this one a new id.
        writer.WriteUInt32(0);
        writer.WriteString("");
        writer.WriteString(notification.Title);
        // Where the desktop reads markup, "R&D" has to go out as "R&amp;D"; elsewhere the player
        // would see the escape itself.
        writer.WriteString(readsMarkup ? System.Security.SecurityElement.Escape(notification.Text) : notification.Text);
        writer.WriteArray(Actions);
        var hints = writer.WriteDictionaryStart();
        writer.WriteDictionaryEnd(hints);
        // How long it stays is the desktop's to say.
        writer.WriteInt32(-1);
        return writer.CreateMessage();
    }
}
