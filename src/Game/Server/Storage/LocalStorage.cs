using System.Security.Cryptography;
using System.Text;

namespace Quorvel.UserData;

/// <summary>
/// The folder of the save files. Saving never waits for the disk: a worker writes. All that was saved in one frame gets there as one:
/// after a crash the next start finds all of it or none. Each file has a copy beside it, which steps in when the file is damaged or gone.
/// Main thread only.
/// </summary>
public static class LocalStorage
{
    private const string NextEnding = ".next";
    private const string CopyEnding = ".copy";
    private const string PlanName = "unfinished.plan";
    private const string KeyName = "saves";

    private static readonly TimeSpan LongestFlush = TimeSpan.FromSeconds(5);

    // By path. What lies in the lower three is under the gate.
    private static readonly Dictionary<string, SaveDocument> ofThisFrame = [];
    private static readonly object gate = new();
    private static Dictionary<string, SaveDocument> waiting = [];
    private static Dictionary<string, SaveDocument> onTheWay = [];
    private static bool isWriting;
    private static Task writer = Task.CompletedTask;

    private static string? tidiedFolder;
    private static bool isHandOverDue;
    private static bool hasFailed;

    /// <summary>Belongs to a player who is gone. Until the program ends, nothing is written there.</summary>
    private static string? deletedFolder;

    static LocalStorage() => SimpleSingletons.Add(static () =>
    {
        Flush();
        deletedFolder = null;
    });

    private static string Folder => Path.Combine(Storage.PersistentFolder, "LocalStorage");

    /// <summary>The file can't be read whatever one does. An I/O error may be gone the next time.</summary>
    public static bool IsDamage(Exception exception) => exception is CryptographicException or InvalidDataException;

    /// <summary>Null when there is neither the file nor its copy.</summary>
    public static SaveDocument? Read(string name)
    {
        var path = PathOf(name);
        if (ofThisFrame.TryGetValue(path, out var content))
            return content.Copy();
        lock (gate)
            if (waiting.TryGetValue(path, out content) || onTheWay.TryGetValue(path, out content))
                return content.Copy();
        Tidy();
        var isGone = !File.Exists(path);
        if (isGone && !File.Exists(path + CopyEnding))
            return null;
        var isBack = !isGone || BringBack(path);
        try
        {
            content = Open(isBack ? path : path + CopyEnding);
            if (isGone)
            {
                LogUtil.Error($"[LocalStorage] The save file {name} was gone. Its copy has stepped in.");
                SaveTrouble.TellRepaired();
            }
            return content;
        }
        catch (Exception damage) when (IsDamage(damage) && File.Exists(path + CopyEnding))
        {
            try
            {
                content = Open(path + CopyEnding);
            }
            catch (Exception damageOfCopy) when (IsDamage(damageOfCopy))
            {
                throw damage;
            }
            LogUtil.Error($"[LocalStorage] The save file {name} is damaged. It was kept as {SafeFile.MoveAside(path)}, and its copy has stepped in.");
            BringBack(path);
            SaveTrouble.TellRepaired();
            return content;
        }
    }

    /// <summary>False on a full disk. The copy holds all the same, and the next save makes the file anew.</summary>
    private static bool BringBack(string path)
    {
        try
        {
            File.Copy(path + CopyEnding, path, overwrite: true);
            return true;
        }
        catch (IOException)
        {
            File.Delete(path);
            return false;
        }
    }

    /// <param name="content">Belongs to the storage from now on.</param>
    public static void Write(string name, SaveDocument content)
    {
        if (deletedFolder == Folder)
            return;
        ofThisFrame[PathOf(name)] = content;
        if (isHandOverDue)
            return;
        isHandOverDue = true;
        MainThread.Post(HandOver);
    }

    /// <summary>Keeps a damaged file for a later look; there is no such file afterwards.</summary>
    public static void MoveAside(string name)
    {
        if (SafeFile.MoveAside(PathOf(name)) is not { } aside)
            return;
        File.Delete(PathOf(name) + CopyEnding);
        LogUtil.Error($"[LocalStorage] The save file {name} is damaged. It was kept as {aside}.");
        SaveTrouble.TellLost();
    }

    /// <summary>Waits until all that was saved is on the disk. For the end of the program, and for what nobody else remembers from then on.</summary>
    /// <returns>False when the disk doesn't take it.</returns>
    public static bool Flush()
    {
        HandOver();
        lock (gate)
            while (isWriting && Monitor.Wait(gate, LongestFlush)) { }
        return IsSaved;
    }

    /// <summary>The disk has all that was saved.</summary>
    internal static bool IsSaved
    {
        get
        {
            lock (gate)
                return !isWriting && waiting.Count == 0 && ofThisFrame.Count == 0;
        }
    }

    /// <summary>Ends when the disk has all that was saved so far, or doesn't take it. For workers to wait for. Null until the frame of the last save has ended.</summary>
    internal static Task? Written => isHandOverDue ? null : writer;

    /// <summary>After the player has made room.</summary>
    internal static void TryAgain()
    {
        hasFailed = false;
        HandOver();
    }

    /// <summary>For good: until the program ends nothing is saved any more, since the program still holds what it read.</summary>
    public static void DeleteAll()
    {
        Flush();
        deletedFolder = Folder;
        lock (gate)
            waiting.Clear();
        if (!Directory.Exists(Folder))
            return;
        // The copies go first, so that none brings its file back if the rest can't be deleted.
        foreach (var copy in Directory.GetFiles(Folder, "*" + CopyEnding))
            File.Delete(copy);
        Directory.Delete(Folder, recursive: true);
    }

    private static string PathOf(string name) => Path.Combine(Folder, name);

    private static void HandOver()
    {
        isHandOverDue = false;
        // Before anything new is written: an old plan would undo it. If tidying fails, the next save tries again.
        if (ofThisFrame.Count > 0)
            Tidy();
        lock (gate)
        {
            foreach (var (path, content) in ofThisFrame)
                waiting[path] = content;
            ofThisFrame.Clear();
            if (isWriting || waiting.Count == 0)
                return;
            isWriting = true;
            writer = Task.Run(WriteWaiting);
        }
    }

    private static void WriteWaiting()
    {
        while (true)
        {
            lock (gate)
            {
                if (waiting.Count == 0)
                {
                    isWriting = false;
                    Monitor.PulseAll(gate);
                    return;
                }
                (onTheWay, waiting) = (waiting, []);
            }
            try
            {
                ReplaceTogether(onTheWay);
                hasFailed = false;
                lock (gate)
                    onTheWay = [];
            }
            catch (Exception exception)
            {
                if (!hasFailed)
                {
                    Log.Error($"[LocalStorage] Could not save; the next save tries again: {exception.Message}");
                    MainThread.Post(() => SaveTrouble.TellFailed(exception));
                }
                hasFailed = true;
                lock (gate)
                {
                    foreach (var (path, content) in onTheWay)
                        waiting.TryAdd(path, content);
                    onTheWay = [];
                    isWriting = false;
                    Monitor.PulseAll(gate);
                    return;
                }
            }
        }
    }

    private static void ReplaceTogether(Dictionary<string, SaveDocument> files)
    {
        if (files.Count == 1)
        {
            var (path, content) = files.First();
            SafeFile.Replace(path, Encrypt(path, content.ToBytes()), isPrivate: true);
            Copy(path);
            return;
        }
        foreach (var (path, content) in files)
            SafeFile.Replace(path + NextEnding, Encrypt(path, content.ToBytes()), isPrivate: true);
        // Once the plan stands, the new files hold, even if only the next start carries it out.
        var folder = Path.GetDirectoryName(files.Keys.First())!;
        SafeFile.Replace(Path.Combine(folder, PlanName), string.Join('\n', files.Keys.Select(Path.GetFileName)));
        CarryOutPlan(folder);
    }

    private static void CarryOutPlan(string folder)
    {
        var plan = Path.Combine(folder, PlanName);
        foreach (var name in File.ReadAllLines(plan))
        {
            var path = Path.Combine(folder, Path.GetFileName(name));
            if (!File.Exists(path + NextEnding))
                continue;
            File.Move(path + NextEnding, path, overwrite: true);
            Copy(path);
        }
        File.Delete(plan);
    }

    /// <summary>The file itself is safe already: without room for the copy the one before stays.</summary>
    private static void Copy(string path)
    {
        try
        {
            File.Copy(path, path + CopyEnding + ".tmp", overwrite: true);
            File.Move(path + CopyEnding + ".tmp", path + CopyEnding, overwrite: true);
        }
        catch (IOException exception)
        {
            Log.Warning($"[LocalStorage] No copy of {Path.GetFileName(path)} could be made: {exception.Message}");
        }
    }

    /// <summary>Ends what a crash of an earlier run interrupted.</summary>
    private static void Tidy()
    {
        var folder = Folder;
        if (tidiedFolder == folder)
            return;
        if (Directory.Exists(folder))
        {
            if (File.Exists(Path.Combine(folder, PlanName)))
                CarryOutPlan(folder);
            foreach (var leftOver in Directory.EnumerateFiles(folder).Where(file => file.EndsWith(NextEnding) || file.EndsWith(".tmp")).ToList())
                File.Delete(leftOver);
        }
        tidiedFolder = folder;
    }

    private static SaveDocument Open(string path) => new(Decrypt(path, File.ReadAllBytes(path)));

    /// <summary>A file is good only under its own name, so that nobody's progress is taken for another's.</summary>
    private static byte[] NameOf(string path) =>
        Encoding.UTF8.GetBytes(Path.GetFileName(path.EndsWith(CopyEnding, StringComparison.Ordinal) ? path[..^CopyEnding.Length] : path));

    private static byte[] Encrypt(string path, byte[] content) => Vault.Lock(KeyName, content, NameOf(path));

    private static byte[] Decrypt(string path, byte[] file)
    {
        try
        {
            return Vault.Unlock(KeyName, file, NameOf(path));
        }
        catch (CryptographicException)
        {
            // Earlier versions didn't write the name into the file.
            return Vault.Unlock(KeyName, file);
        }
    }
}
