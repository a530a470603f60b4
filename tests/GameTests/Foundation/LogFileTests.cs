using Quorvel;

namespace Fablet.GameTests;

public sealed class LogFileTests : IDisposable
{
    private readonly GameWorld world = new();
    private DateTime now = new(2026, 3, 12, 23, 59, 59, 999, DateTimeKind.Utc);

    public LogFileTests() => LogUtil.UtcNow = () => now;

    public void Dispose()
    {
        LogUtil.ShutdownFileLogging();
        LogUtil.UtcNow = () => DateTime.UtcNow;
        world.Dispose();
    }

    [Fact]
    public void TwoRunsOfADayShareAFileAndANewDayOpensTheNext()
    {
        LogUtil.InitializeFileLogging();
        LogUtil.Warning("[Test] first run");
        LogUtil.ShutdownFileLogging();
        LogUtil.InitializeFileLogging();
        LogUtil.Information("[Test] second run");
        now = now.AddMilliseconds(1);
        LogUtil.Information("[Test] next day");

        Assert.Equal(
            ["[2026-03-12T23:59:59.999Z] [W] [Test] first run", "[2026-03-12T23:59:59.999Z] [D] [Test] second run"],
            Read("orvane-2026-03-12.log"));
        Assert.Equal(["[2026-03-13T00:00:00.000Z] [D] [Test] next day"], Read("orvane-2026-03-13.log"));
    }

    [Fact]
    public void AFullFileIsFollowedByTheNextAndOldDaysGo()
    {
        var folder = Directory.CreateDirectory(Path.Combine(world.Folder, "Logs")).FullName;
        foreach (var name in new[] { "orvane-2026-03-05.log", "orvane-2026-03-06.log", "orvane-notes.log", "orvane-2026-03-05.01.log" })
            File.WriteAllText(Path.Combine(folder, name), "old");
        File.WriteAllBytes(Path.Combine(folder, "orvane-2026-03-12.003.log"), new byte[1048575]);

        LogUtil.InitializeFileLogging();
        LogUtil.Information("crosses the size");
        LogUtil.Information("comes after");

        Assert.Equal(
            ["orvane-2026-03-05.01.log", "orvane-2026-03-06.log", "orvane-2026-03-12.003.log", "orvane-2026-03-12.004.log", "orvane-notes.log"],
            Directory.GetFiles(folder).Select(Path.GetFileName).Order());
        Assert.EndsWith("comes after", Read("orvane-2026-03-12.004.log").Single());
    }

    [Fact]
    public void ALostFolderCostsAMinuteOfLinesAndNoException()
    {
        var blocked = Path.Combine(world.Folder, "Logs");
        File.WriteAllText(blocked, "a file where the folder should be");
        LogUtil.InitializeFileLogging();
        File.Delete(blocked);
        now = new DateTime(2026, 3, 12, 10, 0, 0, DateTimeKind.Utc);
        LogUtil.InitializeFileLogging();
        Directory.Delete(blocked, recursive: true);
        File.WriteAllText(blocked, "again");
        now = now.AddDays(1);

        LogUtil.Information("lost");
        File.Delete(blocked);
        LogUtil.Information("lost too");
        now = now.AddSeconds(61);
        LogUtil.Information("kept");

        Assert.EndsWith("kept", Read("orvane-2026-03-13.log").Single());
    }

    [Fact]
    public void LinesFromWorkersComeInOrderAFewHundredPerFrame()
    {
        LogUtil.ResetThreadSafeLogging();
        LogUtil.InitializeThreadSafeLogDispatcher();
        LogUtil.InitializeFileLogging();
        world.Host.Step();
        var worker = new Thread(() =>
        {
            for (var i = 0; i < 300; i++)
                LogUtil.WarningThreadSafe(i.ToString());
            LogUtil.CriticalThreadSafe("never");
        });
        worker.Start();
        worker.Join();

        world.Host.Step();
        Assert.Equal(256, world.Lines.Count);
        LogUtil.ShutdownFileLogging();

        Assert.Equal(Enumerable.Range(0, 300).Select(i => i.ToString()), Read("orvane-2026-03-12.log").Select(line => line[31..]));
    }

    private string[] Read(string name) => File.ReadAllLines(Path.Combine(world.Folder, "Logs", name));
}
