using Quorvel.CoreUtil;

namespace Quorvel.UserData;

/// <summary>
/// Base of the save files: what one file holds, with its version and its dates. Changes stay in memory until <see cref="Save"/>.
/// Main thread only.
/// </summary>
/// <typeparam name="T">The class itself.</typeparam>
public abstract class BasicUserData<T> where T : BasicUserData<T>, new()
{
    private string? flavor;
    private bool timeSensitive = true;
    private SaveDocument document = new();

    /// <summary>The name under which the file was first written.</summary>
    public string? DataScope { get; private set; }

    /// <summary>The version that the file had when it was read. Below 0: none was read.</summary>
    public int DataVersion { get; protected set; } = -1;

    /// <summary>UTC; the epoch = not set.</summary>
    public DateTime CreateTime { get; private set; } = TimeUtil.UnixEpoch;

    /// <summary>UTC; the epoch = not set.</summary>
    public DateTime ModifyTime { get; private set; } = TimeUtil.UnixEpoch;

    /// <summary>The server's time, but for files that are needed before it is known.</summary>
    public DateTime UtcNow => timeSensitive ? TimeUtil.UtcNow : DateTime.UtcNow;

    /// <summary>The file's name. A story's code comes from outside, so it is kept from leading elsewhere.</summary>
    public string ScopeName => ClassName + (string.IsNullOrEmpty(flavor) ? "" : "_" + Uri.EscapeDataString(flavor)) + ".fablet.data";

    /// <summary>Raised when what is stored changes its meaning.</summary>
    protected virtual int Version => 0;

    protected abstract string ClassName { get; }

    /// <summary>The file as it is; one with the defaults when there is none. Damage reaches the caller.</summary>
    protected static T Create(string? flavor, bool timeSensitive)
    {
        var data = new T { flavor = flavor, timeSensitive = timeSensitive };
        data.Load();
        return data;
    }

    /// <summary>Begins anew with the defaults. The file that was there is kept under another name.</summary>
    protected static T CreateEmpty(string? flavor, bool timeSensitive)
    {
        var data = new T { flavor = flavor, timeSensitive = timeSensitive };
        data.LoadEmpty();
        return data;
    }

    /// <summary>Whether the file has a value of this name.</summary>
    public bool Exists(string key) => LocalStorage.Read(ScopeName)?.Has(key) == true;

    /// <summary>Takes over what the file holds. A missing one is written.</summary>
    public void Load()
    {
        if (LocalStorage.Read(ScopeName) is not { } stored)
        {
            Save();
            return;
        }
        document = stored;
        Read(document);
        if (DataVersion < Version)
            VersionUpdate(DataVersion, Version);
        else if (DataVersion > Version)
            LogUtil.Error("Found Higher Data Version for {0}[{1}], Current Data Version: {2}", ClassName, DataVersion, Version);
    }

    /// <summary>Puts the file away under another name and writes a new one with what this object has.</summary>
    public void LoadEmpty()
    {
        KeepAside();
        Load();
    }

    public void Save()
    {
        ModifyTime = UtcNow;
        Write(document);
        LocalStorage.Write(ScopeName, document.Copy());
    }

    /// <summary>What the file holds can't be used: it is kept under another name before a save replaces it.</summary>
    public void KeepAside() => LocalStorage.MoveAside(ScopeName);

    /// <summary>Puts all values into the document. Call the base first.</summary>
    protected virtual void Write(SaveDocument document)
    {
        DataScope ??= ScopeName;
        if (DataVersion < 0)
            DataVersion = Version;
        if (CreateTime == TimeUtil.UnixEpoch)
            CreateTime = ModifyTime;
        document.Put("ScopeName", DataScope);
        document.Put("DataVersion", Version);
        document.Put("CreateTime", TimeUtil.GetMillisecondsFromEpoch(CreateTime));
        document.Put("ModifyTime", TimeUtil.GetMillisecondsFromEpoch(ModifyTime));
    }

    /// <summary>Takes all values from the document. Call the base first.</summary>
    protected virtual void Read(SaveDocument document)
    {
        DataScope = document.Get("ScopeName", ScopeName);
        DataVersion = document.Get("DataVersion", Version);
        CreateTime = TimeUtil.DateTimeFromEpoch(document.Get("CreateTime", 0L));
        ModifyTime = TimeUtil.DateTimeFromEpoch(document.Get("ModifyTime", 0L));
    }

    /// <summary>Brings values of an older version up to date.</summary>
    protected virtual void VersionUpdate(int oldVer, int newVer) { }
}
