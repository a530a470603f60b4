namespace Quorvel.Aurivox;

/// <summary>The numbers that the sound engine knows its things by. An unknown name has the number 0, which the engine ignores.</summary>
public sealed class AurivoxMetaData : EngineObject
{
    [Field] private List<Pair> banks = [], events = [], rtpcs = [], triggers = [], auxBuses = [];
    [Field] private List<PairWithValues> stateGroups = [], switchGroups = [];
    private readonly Dictionary<object, Dictionary<string, Pair>> byName = [];

    public uint EventId(string name) => IdOf(events, name);

    public uint BankId(string name) => IdOf(banks, name);

    /// <summary>Of a value that the game can turn while a sound plays.</summary>
    public uint RTPCId(string name) => IdOf(rtpcs, name);

    public uint TriggerId(string name) => IdOf(triggers, name);

    public uint AuxBusId(string name) => IdOf(auxBuses, name);

    public uint StateGroupId(string name) => IdOf(stateGroups, name);

    public uint SwitchGroupId(string name) => IdOf(switchGroups, name);

    // These tell the log what is missing.

    public bool ContainsEvent(string name) => Get(events, "event", name) is not null;

    public bool ContainsBank(string name) => Get(banks, "bank", name) is not null;

    public bool ContainsRTPC(string name) => Get(rtpcs, "rtpc", name) is not null;

    public bool ContainsTrigger(string name) => Get(triggers, "trigger", name) is not null;

    public bool ContainsAuxBus(string name) => Get(auxBuses, "auxBus", name) is not null;

    public bool ContainsStateGroup(string name) => GetStateGroup(name) is not null;

    public bool ContainsSwitchGroup(string name) => Get(switchGroups, "switchGroup", name) is not null;

    public PairWithValues? GetStateGroup(string name) => Get(stateGroups, "stateGroup", name);

    private uint IdOf<T>(List<T> list, string name) where T : Pair => Find(list, name)?.ID ?? 0;

    private T? Get<T>(List<T> list, string kind, string name) where T : Pair
    {
        var entry = Find(list, name);
        if (entry is null)
            LogUtil.Error($"[AurivoxMetaData] CANNOT find {kind} with NAME `{name}`");
        return entry;
    }

    /// <summary>The later one of two with the same name.</summary>
    private T? Find<T>(List<T> list, string name) where T : Pair
    {
        if (!byName.TryGetValue(list, out var entries))
        {
            byName[list] = entries = [];
            foreach (var entry in list)
                entries[entry.Name] = entry;
        }
        return (T?)entries.GetValueOrDefault(name);
    }

    public class Pair
    {
        [Field] public string Name = "";
        [Field] public uint ID;
    }

    public sealed class PairWithValues : Pair
    {
        [Field] public List<Pair> Values = [];
    }
}
