/*
 * Checks that the device id stays the same when a file that holds it is overwritten with zeros,
 * using a temporary storage folder that is removed afterwards.
 */
using Fablet.Engine;

namespace Fablet.EngineTests;

public sealed class DeviceIdTests : IDisposable
{
    private readonly string usualFolder = Storage.PersistentFolder;
    /// <summary>
    /// Field initializers run from top to bottom, so usualFolder has kept the old value before this
    /// replaces it.
    /// </summary>
    private readonly string folder = Storage.PersistentFolder = Directory.CreateTempSubdirectory("fablet-device-").FullName;

    public void Dispose()
    {
        Storage.PersistentFolder = usualFolder;
        Directory.Delete(folder, recursive: true);
    }

    /// <summary>With another id the server would begin a new player.</summary>
    [Fact]
    public void ItOutlivesADamagedFile()
    {
        var id = new DesktopPlatform().DeviceId;
        if (!OperatingSystem.IsWindows())
            Assert.Equal(UnixFileMode.UserRead | UnixFileMode.UserWrite, File.GetUnixFileMode(Path.Combine(folder, "device")));
        string[] files = Directory.GetFiles(folder);
        // Goes round twice, damaging one file at a time. A file that was not restored in between
        // would leave no good copy later.
        foreach (var file in files.Concat(files))
        {
            File.WriteAllBytes(file, new byte[32]);
            Assert.Equal(id, new DesktopPlatform().DeviceId);
        }
    }
}
