namespace Fablet.GameTests;

/// <summary>The server's clock, which goes with the device's.</summary>
internal sealed class DeviceClock(DateTimeOffset start) : TimeProvider
{
    public TestPlatform? Device { get; set; }

    public override DateTimeOffset GetUtcNow() => start.AddMilliseconds(Device?.ElapsedMilliseconds ?? 0);
}
