using System.Text.Json;
using Fablet.Engine;

namespace Fablet.Content;

/// <summary>Writes sound banks with the manifest that says which bank an event needs.</summary>
internal static class SoundPacker
{
    private const string Served = $"host/{Packer.AudioFolder}/Android";

    /// <summary>The story that the bank belongs to, or what all have in common.</summary>
    public static string RegionOf(string bank) => bank.Split('_')[0];

    /// <returns>The build number of the audio region.</returns>
    public static long Write(SoundPlan? plan, IReadOnlyList<SoundBank> banks, IReadOnlyCollection<string> storyCodes, Packer packer)
    {
        var bankEntries = new List<object>();
        var eventEntries = new List<object>();
        foreach (var bank in banks)
        {
            var bytes = bank.ToBytes();
            var md5 = DigestUtility.MD5(bytes);
            packer.Write($"{Served}/Aurivox_{bank.Name}_{md5}", bytes);
            if (Placement.IsPackaged(RegionOf(bank.Name), storyCodes))
                packer.Write($"packaged/Audio/LocalSoundBanks/Aurivox_{bank.Name}_{md5}", bytes);
            bankEntries.Add(new { name = bank.Name, bankId = bank.Id, md5, size = (long)bytes.Length, includedEvents = bank.Events.Select(static item => item.Id) });
            foreach (var item in bank.Events)
                eventEntries.Add(new { name = plan!.Names[item.Id], eventId = item.Id, dependencies = new[] { bank.Id } });
        }
        var manifest = JsonSerializer.SerializeToUtf8Bytes(new { events = eventEntries, banks = bankEntries });
        var build = Manifest.BuildNumber(manifest);
        packer.Write($"{Served}/AurivoxAssetManifest.{build}.json.gz", Manifest.Compress(manifest));
        packer.Write("packaged/Audio/LocalSoundBanks/AurivoxAssetManifest.json", manifest);
        return build;
    }

    /// <summary>The table from names to numbers that the game loads like any other asset.</summary>
    public static Asset MetaData(SoundPlan plan, IReadOnlyList<SoundBank> banks)
    {
        var groups = banks.SelectMany(static bank => bank.Musics).GroupBy(static music => music.StateGroup).OrderBy(static group => group.Key);
        var json = JsonSerializer.SerializeToUtf8Bytes(new
        {
            banks = banks.Select(static bank => new { bank.Name, ID = bank.Id }),
            events = banks.SelectMany(static bank => bank.Events).Select(item => Pair(item.Id)),
            stateGroups = groups.Select(group => new
            {
                Name = plan.Names[group.Key],
                ID = group.Key,
                Values = group.SelectMany(static music => music.Tunes.Keys).Distinct().Select(Pair).Append(new { Name = "None", ID = SoundBank.IdOf("None") }),
            }),
        });
        return new Asset(plan.Source, "Aurivox/AurivoxMetaData", AssetKind.Record, json, "AurivoxMetaData");

        object Pair(uint id) => new { Name = plan.Names[id], ID = id };
    }
}
