using System.Text.Json;
using System.Text.Json.Serialization;

namespace Quorvel.Aurivox;

/// <summary>Which sound banks there are, and which of them each event needs.</summary>
public sealed class AurivoxAssetManifest
{
    public List<AurivoxEventInfo> events = [];
    public List<AurivoxSoundBankInfo> banks = [];

    private readonly Dictionary<uint, AurivoxEventInfo> eventsById = [];
    private readonly Dictionary<string, AurivoxSoundBankInfo> banksByName = [];
    private readonly Dictionary<uint, AurivoxSoundBankInfo> banksById = [];

    /// <exception cref="JsonException">The text is no manifest.</exception>
    public static AurivoxAssetManifest Read(ReadOnlySpan<byte> json)
    {
        var manifest = JsonSerializer.Deserialize(json, AurivoxManifestFormat.Default.AurivoxAssetManifest) ?? new AurivoxAssetManifest();
        if (manifest.events.Contains(null!) || manifest.banks.Contains(null!))
            throw new JsonException("An entry is empty.");
        manifest.Init();
        return manifest;
    }

    /// <summary>Makes the entries known by their names and numbers. Later ones win.</summary>
    public void Init()
    {
        foreach (var item in events)
            eventsById[item.eventId] = item;
        foreach (var bank in banks)
            banksByName[bank.name] = banksById[bank.bankId] = bank;
    }

    public bool ContainsBank(string bankName) => banksByName.ContainsKey(bankName);

    public bool ContainsBank(uint bankId) => banksById.ContainsKey(bankId);

    public bool ContainsEvent(uint eventId) => eventsById.ContainsKey(eventId);

    public AurivoxSoundBankInfo? GetBankInfo(string bankName) => banksByName.GetValueOrDefault(bankName);

    public AurivoxSoundBankInfo? GetBankInfo(uint bankId) => banksById.GetValueOrDefault(bankId);

    public AurivoxEventInfo? GetEventInfo(uint eventId) => eventsById.GetValueOrDefault(eventId);

    /// <summary>The ids of the banks that the event needs; null when there are none.</summary>
    public List<uint>? GetBankDependencies(uint eventId) =>
        GetEventInfo(eventId)?.dependencies is { Count: > 0 } needed ? [.. needed] : null;

    /// <summary>The names of the other banks that the events of this one need; null when there are none.</summary>
    public List<string>? GetBankDependenciesOfBank(string bankName)
    {
        var needed = (GetBankInfo(bankName)?.includedEvents ?? [])
            .SelectMany(id => GetBankDependencies(id) ?? [])
            .Select(id => GetBankInfo(id)?.name)
            .OfType<string>().Where(name => name != bankName).Distinct().ToList();
        return needed.Count > 0 ? needed : null;
    }
}

public sealed class AurivoxEventInfo
{
    public string name = "";
    public uint eventId;
    public List<uint>? dependencies;
}

public sealed class AurivoxSoundBankInfo
{
    public string name = "";
    public uint bankId;

    /// <summary>Of the file; empty for a bank that is loaded by its plain name.</summary>
    public string? md5;

    /// <summary>Bytes.</summary>
    public long size;

    public List<uint>? includedEvents;

    /// <summary>Without extension, as on the content server.</summary>
    public string FileName => $"Aurivox_{name}_{md5}";

    public string FileNameWithExt => FileName + ".bnk";

    /// <summary>In the persistent folder.</summary>
    public string RelativePath => $"{AurivoxAudioManager.BankFolder}/{FileNameWithExt}";
}

/// <summary>Written by the compiler, since the game reads the manifest before anything shows.</summary>
[JsonSourceGenerationOptions(IncludeFields = true, RespectNullableAnnotations = true)]
[JsonSerializable(typeof(AurivoxAssetManifest))]
internal sealed partial class AurivoxManifestFormat : JsonSerializerContext;
