using Fablet.Engine;
using Quorvel;
using Quorvel.Config;
using Quorvel.CoreUtil;

namespace Fablet.GameTests;

/// <summary>A game without a window, with folders of its own and none of the managers of the test before.</summary>
public sealed class GameWorld : IDisposable
{
    private readonly string previousFolder = Storage.PersistentFolder;
    private readonly IPlatform previousPlatform = Platform.Current;

    public GameWorld(int width = 1080, int height = 1920)
    {
        Folder = Directory.CreateTempSubdirectory("fablet-test-").FullName;
        Storage.PersistentFolder = Folder;
        Host = new HeadlessHost(width, height);
        Platform.Current = Device;
        Log.Written += Lines.Add;
        // Every story has a configuration.
        ResourcesAsset.Source = static (type, _) => type == typeof(StoryConfig) ? new StoryConfig() : null;
    }

    public HeadlessHost Host { get; }

    public string Folder { get; }

    public TestPlatform Device { get; } = new();

    /// <summary>Everything logged since the start of the test.</summary>
    public List<LogLine> Lines { get; } = [];

    public IEnumerable<string> Faults => Lines.Where(line => line.Level >= LogLevel.Error).Select(line => line.Text);

    public void Dispose()
    {
        Log.Written -= Lines.Add;
        SimpleSingletons.DestroyAll();
        ResourcesAsset.Reset();
        TamberEventManager.Clear();
        TimeUtil.Reset();
        Host.Dispose();
        Platform.Current = previousPlatform;
        Storage.PersistentFolder = previousFolder;
        Directory.Delete(Folder, recursive: true);
    }
}

/// <summary>A device whose counter the test turns itself.</summary>
public sealed class TestPlatform : DesktopPlatform
{
    public long Elapsed { get; set; } = 1000;

    public override long ElapsedMilliseconds => Elapsed;

    public List<string> OpenedAddresses { get; } = [];

    public override bool OpenAddress(string address)
    {
        if (!IsOpenable(address))
            return false;
        OpenedAddresses.Add(address);
        return true;
    }
}
