/*
 * Tests scheduled notifications in two halves: when they fall due, and how they travel over the
 * desktop's message bus. The first half drives DesktopNotifications with a clock moved by hand and
 * collects titles through Shown instead of displaying anything. The second starts a private bus
 * daemon on which Desktop answers as the notification service, then checks the text, a tap and the
 * closing. Desktop must have its handler and bus name in place before the first notification is
 * sent.
 */
using System.Diagnostics;
using Fablet.Engine;
using Tmds.DBus.Protocol;

namespace Fablet.EngineTests.Notifications;

public class NotificationTests
{
    [Fact]
    public void WhatFallsDueIsShownOnce()
    {
        using var host = new HeadlessHost();
        var clock = new HandClock();
        var shown = new List<string>();
        var notifications = new Shown(clock, shown);
        notifications.Schedule(1, new DeviceNotification("once", "", clock.Local(60)));
        // The same id as above, so this one takes the place of "once", which then does not appear.
        notifications.Schedule(1, new DeviceNotification("replaced", "", clock.Local(90)));
        notifications.Schedule(2, new DeviceNotification("daily", "", clock.Local(30), RepeatInterval: TimeSpan.FromDays(1)));
        notifications.Schedule(3, new DeviceNotification("cancelled", "", clock.Local(30)));
        notifications.Schedule(4, new DeviceNotification("only away", "", clock.Local(30), ShowsInForeground: false));
        notifications.Cancel(3);
        Pass(100);
        // Both fell due within one jump of 100 seconds and come in the order of their times, 30
        // before 90, not in that of scheduling.
        Assert.Equal(["daily", "replaced"], shown);
        notifications.Schedule(4, new DeviceNotification("only away", "", clock.Local(30), ShowsInForeground: false));
        // A paused game counts as away, so the notification held back in the foreground may now
        // appear. A day of 86,400 seconds also brings the daily one round once more.
        GameLoop.SetPaused(true);
        Pass(86_400);
        Assert.Equal(["daily", "replaced", "only away", "daily"], shown);

        // Timers go an hour at most.
        void Pass(int seconds)
        {
            for (var left = seconds; left > 0; left -= 600)
            {
                clock.Pass(Math.Min(left, 600));
                // The step gives the game loop a turn after the clock has moved. A day takes 144
                // rounds of 600 seconds.
                host.Step();
            }
        }
    }

    /// <summary>With a message bus of its own and a desktop that this test plays.</summary>
    [Fact]
    public async Task TheDesktopShowsThemAndTellsOfTaps()
    {
        if (!File.Exists("/usr/bin/dbus-daemon"))
            Assert.Skip("There is no message bus to start.");
        using var daemon = Process.Start(new ProcessStartInfo("/usr/bin/dbus-daemon", ["--session", "--nofork", "--print-address=1"]) { RedirectStandardOutput = true })!;
        try
        {
            // The daemon prints its address as its first line, which also shows that it is ready
            // for connections.
            var address = (await daemon.StandardOutput.ReadLineAsync())!;
            var desktop = new Desktop();
            using var bus = new DBusConnection(address);
            await bus.ConnectAsync();
            bus.AddMethodHandler(desktop);
            await bus.RequestNameAsync("org.freedesktop.Notifications", RequestNameOptions.Default);

            var notifications = new BusNotifications(address);
            var tapped = new TaskCompletionSource<DeviceNotification>();
            notifications.Tapped += tapped.SetResult;
            var sent = new DeviceNotification("Tickets", "1 < 2", DateTime.Now);
            Assert.True(await notifications.Show(sent));
            // The "<" arrives escaped because the desktop lists "body-markup" among its
            // capabilities, so the body is read as markup.
            Assert.Equal("Fablet|Tickets|1 &lt; 2", desktop.Shown);
            desktop.Tap(bus);
            Assert.Same(sent, await tapped.Task.WaitAsync(TimeSpan.FromSeconds(20)));

            // The first is gone already; the others still have to go.
            for (var i = 0; i < 3; i++)
                Assert.True(await notifications.Show(sent));
            notifications.Clear();
            // Desktop answers the close requests with errors, so this also checks that one failure
            // does not keep the others from being sent. The time limit stops a missing request
            // from hanging the test.
            await desktop.AllClosed.WaitAsync(TimeSpan.FromSeconds(20));
        }
        finally
        {
            daemon.Kill();
        }
        // A bus that cannot be reached gives false instead of an exception.
        Assert.False(await new BusNotifications("unix:path=/nowhere").Show(new DeviceNotification("", "", DateTime.Now)));
    }

    private sealed class Shown(TimeProvider clock, List<string> titles) : DesktopNotifications(clock)
    {
        protected override void Show(DeviceNotification notification) => titles.Add(notification.Title);
    }

    private sealed class Desktop : IPathMethodHandler
    {
        public string Path => "/org/freedesktop/Notifications";

        public bool HandlesChildPaths => false;

        private readonly TaskCompletionSource allClosed = new();
        private uint lastId, closed;

        public string Shown { get; private set; } = "";

        /// <summary>Somebody has asked to close three.</summary>
        public Task AllClosed => allClosed.Task;

        public ValueTask HandleMethodAsync(MethodContext context)
        {
            if (context.Request.MemberAsString == "GetCapabilities")
            {
                using var answer = context.CreateReplyWriter("as");
                answer.WriteArray(new[] { "body-markup" });
                context.Reply(answer.CreateMessage());
                return default;
            }
            if (context.Request.MemberAsString == "CloseNotification")
            {
                if (++closed == 3)
                    allClosed.SetResult();
                context.ReplyError("org.freedesktop.DBus.Error.Failed", "");
                return default;
            }
            // Any other call is taken as Notify. Its body has to be read in the order of its
            // signature: program, replaced id, icon, title, text. The remaining arguments are left
            // unread.
            var reader = context.Request.GetBodyReader();
            var program = reader.ReadString();
            reader.ReadUInt32();
            reader.ReadString();
            Shown = $"{program}|{reader.ReadString()}|{reader.ReadString()}";
            using var writer = context.CreateReplyWriter("u");
            // Ids count up from 1, and Tap later names the latest one.
            writer.WriteUInt32(++lastId);
            context.Reply(writer.CreateMessage());
            return default;
        }

        public void Tap(DBusConnection bus)
        {
            using var writer = bus.GetMessageWriter();
            // The signature "us" has to match the two values written next: the id and the key of
            // the action.
            writer.WriteSignalHeader(path: Path, @interface: "org.freedesktop.Notifications", member: "ActionInvoked", signature: "us");
            writer.WriteUInt32(lastId);
            writer.WriteString("default");
            bus.TrySendMessage(writer.CreateMessage());
        }
    }

    /// <summary>Stands still until the test lets time pass.</summary>
    private sealed class HandClock : TimeProvider
    {
        private readonly List<Alarm> alarms = [];
        private DateTimeOffset now = new(2031, 5, 1, 12, 0, 0, TimeSpan.Zero);

        /// <summary>
        /// With UTC as local zone, results do not depend on the machine's settings.
        /// </summary>
        public override TimeZoneInfo LocalTimeZone => TimeZoneInfo.Utc;

        public override DateTimeOffset GetUtcNow() => now;

        public DateTime Local(int seconds) => GetLocalNow().DateTime.AddSeconds(seconds);

        public void Pass(int seconds)
        {
            now += TimeSpan.FromSeconds(seconds);
            // The list is copied first, because removing alarms, and callbacks that make or
            // dispose of timers, change the original during the loop.
            foreach (var alarm in alarms.Where(alarm => alarm.Due <= now).ToList())
            {
                alarms.Remove(alarm);
                alarm.Ring(null);
            }
        }

        public override ITimer CreateTimer(TimerCallback callback, object? state, TimeSpan dueTime, TimeSpan period)
        {
            // An alarm rings once: the period is not used, and the callback receives null instead
            // of its state.
            var alarm = new Alarm(alarms, callback, now + dueTime);
            alarms.Add(alarm);
            return alarm;
        }

        private sealed record Alarm(List<Alarm> All, TimerCallback Ring, DateTimeOffset Due) : ITimer
        {
            /// <summary>
            /// Returning false tells the caller that the time was not changed; a new time needs a
            /// new timer.
            /// </summary>
            public bool Change(TimeSpan dueTime, TimeSpan period) => false;

            /// <summary>
            /// Disposing of an alarm that has rung does nothing, as Pass has already taken it off
            /// the list.
            /// </summary>
            public void Dispose() => All.Remove(this);

            public ValueTask DisposeAsync()
            {
                Dispose();
                return default;
            }
        }
    }
}
