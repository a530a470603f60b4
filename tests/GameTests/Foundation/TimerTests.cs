using Fablet.Engine;
using Quorvel;
using Quorvel.CoreUtil;

namespace Fablet.GameTests;

public sealed class TimerTests : IDisposable
{
    private readonly GameWorld world = new();
    private readonly List<string> fired = [];

    public void Dispose() => world.Dispose();

    [Fact]
    public void NamedTimersPauseCancelAndLoseTheirOwner()
    {
        var timers = TimerUtility.Instance;
        var owner = new SceneObject("owner");
        timers.AddDelay("paused", 0.5f, () => fired.Add("paused"));
        timers.AddDelay("twice", 0.2f, () => fired.Add("first of its name"));
        timers.AddDelay("twice", 0.1f, () => fired.Add("second of its name"));
        timers.AddDelay("owned", 0.2f, () => fired.Add("owned"), owner);
        timers.AddDelay("fails", 0.1f, () => throw new InvalidOperationException("once"));
        Assert.Equal("", timers.AddDelay("now", 0, () => fired.Add("now")));
        owner.Destroy();
        world.Host.Run(0.1f);
        timers.Pause("paused");
        world.Host.Run(1);
        timers.Resume("paused");
        Assert.Equal(["now", "first of its name"], fired);

        world.Host.Run(0.35f);
        Assert.DoesNotContain("paused", fired);
        world.Host.Run(0.1f);
        Assert.Contains("paused", fired);
        Assert.Single(world.Faults);
    }

    [Fact]
    public void IdTimersFireByTimeAndSkipDestroyedHosts()
    {
        var timers = OrvaneTimer.Instance;
        var host = new SceneObject("host").Add<Host>();
        timers.StartTimer(0.2f, () => fired.Add("late"));
        timers.StartTimer(0.1f, () => throw new InvalidOperationException("early"));
        timers.StartTimer(0.15f, () => fired.Add("early"));
        host.AttachTimer(0.1f, () => fired.Add("hosted"));
        timers.StopTimer(timers.StartTimer(0.1f, () => fired.Add("stopped")));
        host.Object.Destroy();

        world.Host.Step(0.1f);
        world.Host.Step(0.1f);
        world.Host.Step(0.1f);

        Assert.Equal(["early", "late"], fired);
        Assert.Single(world.Faults);
    }

    [Fact]
    public void TheClockFollowsTheServerAndNotTheDevice()
    {
        Assert.Throws<InvalidOperationException>(() => TimeUtil.UtcNow);
        TimeUtil.SetupStartPoint(1_700_000_000_000);
        world.Device.Elapsed += 1500;
        TimeUtil.SetupStartPoint(5);

        Assert.Equal(new DateTime(2023, 11, 14, 22, 13, 21, 500, DateTimeKind.Utc), TimeUtil.UtcNow);
        Assert.Equal(1_700_000_001, TimeUtil.Timestamp);
    }

    [Theory]
    [InlineData(86_399_999, 0, 0, true)]
    [InlineData(86_400_000, 0, 0, false)]
    [InlineData(82_800_000, 82_799_999, 3_600_000, false)]
    [InlineData(3_600_000, 1_000, -3_600_000, true)]
    public void DaysAreComparedWithTheirOffset(long left, long right, long offset, bool same) =>
        Assert.Equal(same, TimeUtil.IsSameDay(left, right, offset));

    private sealed class Host : Component;
}
