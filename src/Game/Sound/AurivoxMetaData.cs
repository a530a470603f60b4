namespace Quorvel.Aurivox;

/// <summary>The numbers that the sound engine knows banks, events and states by.</summary>
public sealed class AurivoxMetaData : EngineObject
{
    [Field] private List<Pair> banks = [], events = [];
    [Field] private List<PairWithValues> stateGroups = [];
    private Dictionary<string, Pair>? eventsByName;

    /// <summary>0 when there is none of that name; the engine ignores it.</summary>
    public uint EventId(string name) => Find(name)?.ID ?? 0;

    public uint BankId(string name) => banks.FindLast(bank => bank.Name == name)?.ID ?? 0;

    /// <summary>Tells the log when it is missing, like the others of these.</summary>
    public bool ContainsEvent(string name) => Find(name) is not null || Miss("event", name);

    public bool ContainsBank(string name) => BankId(name) != 0 || Miss("bank", name);

    public PairWithValues? GetStateGroup(string name)
    {
        var group = stateGroups.FindLast(group => group.Name == name);
        if (group is null)
            Miss("stateGroup", name);
        return group;
    }

    private static bool Miss(string kind, string name)
    {
        LogUtil.Error($"[AurivoxMetaData] CANNOT find {kind} with NAME `{name}`");
        return false;
    }

    private Pair? Find(string eventName)
    {
        if (eventsByName is null)
        {
            eventsByName = [];
            foreach (var item in events)
                eventsByName[item.Name] = item;
        }
        return eventsByName.GetValueOrDefault(eventName);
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
