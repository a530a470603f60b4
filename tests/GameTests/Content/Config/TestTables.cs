using Fablet.Engine;

namespace Fablet.GameTests;

/// <summary>The game's content for a test: these assets, and empty settings in place of all others.</summary>
internal sealed class TestTables
{
    private readonly Dictionary<string, EngineObject> assets = [];

    public TestTables() => ResourcesAsset.Source = Find;

    public void Add(string path, EngineObject asset) => assets[path] = asset;

    /// <summary>The first line names the columns; cells end with "|".</summary>
    public void Add<T>(string path, params string[] lines) where T : EngineObject
    {
        var rows = lines.Skip(1).Select(static (line, index) => new TableData.Row(index + 2, line.Split('|')));
        var faults = new List<string>();
        var packed = new TableData(path, lines[0].Split('|'), [.. rows]).ToBytes();
        Add(path, TableData.Read(packed).Fill(typeof(T), path, null, faults));
        Assert.Empty(faults);
    }

    private EngineObject? Find(Type type, string path) =>
        !assets.TryGetValue(path, out var asset) ? GameWorld.EmptySettings(type, path) : type.IsInstanceOfType(asset) ? asset : null;
}
