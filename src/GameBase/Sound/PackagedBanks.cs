using System.Security.Cryptography;
using System.Text.Json;

namespace Quorvel.Aurivox;

/// <summary>The sound banks that came with the program. They are played from where downloaded ones are kept, too.</summary>
internal static class PackagedBanks
{
    private const string LogTag = "[PackagedBanks]";

    private static string Folder => Path.Combine(Storage.PackagedFolder, "Audio/LocalSoundBanks");

    /// <returns>Which banks there are; null when that can't be read.</returns>
    public static AurivoxAssetManifest? Install()
    {
        AurivoxAssetManifest? manifest = null;
        try
        {
            manifest = AurivoxAssetManifest.Read(File.ReadAllBytes(Path.Combine(Folder, "AurivoxAssetManifest.json")));
            foreach (var bank in manifest.banks)
            {
                var (packaged, installed) = (new FileInfo(PackagedPath(bank)), new FileInfo(InstalledPath(bank)));
                if (packaged.Exists && (!installed.Exists || installed.Length != packaged.Length))
                    SafeFile.Replace(installed.FullName, File.ReadAllBytes(packaged.FullName));
            }
            // Damage of the same length shows only in the sum, and nobody has to wait for that.
            var banks = manifest.banks.ToArray();
            Task.Run(() => Array.ForEach(banks, Repair));
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException or JsonException)
        {
            LogUtil.Error($"{LogTag} The sounds in {Folder} can't be taken over: {fault.Message}");
        }
        return manifest;
    }

    private static void Repair(AurivoxSoundBankInfo bank)
    {
        var (packaged, installed) = (PackagedPath(bank), InstalledPath(bank));
        try
        {
            if (string.IsNullOrEmpty(bank.md5) || !File.Exists(packaged) || !File.Exists(installed))
                return;
            if (SumOf(installed) == bank.md5 || SumOf(packaged) != bank.md5)
                return;
            LogUtil.WarningThreadSafe($"{LogTag} {bank.FileName} was damaged and is repaired.");
            SafeFile.Replace(installed, File.ReadAllBytes(packaged));
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
        {
            LogUtil.WarningThreadSafe($"{LogTag} {bank.FileName} can't be checked: {fault.Message}");
        }
    }

    private static string PackagedPath(AurivoxSoundBankInfo bank) => Path.Combine(Folder, bank.FileName);

    private static string InstalledPath(AurivoxSoundBankInfo bank) => Path.Combine(Storage.PersistentFolder, bank.RelativePath);

    private static string SumOf(string file)
    {
        using var content = File.OpenRead(file);
        return Convert.ToHexStringLower(MD5.HashData(content));
    }
}
