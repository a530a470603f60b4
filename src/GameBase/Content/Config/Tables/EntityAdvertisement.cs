namespace Quorvel.Config;

/// <summary>Where adverts bring something.</summary>
public sealed class EntityAdvertisement : ConfigTable<EntityAdvertisement.Data>
{
    public sealed class Data
    {
        [Field] public string ID = "";
        [Field] public int Reward;

        /// <summary>Seconds until the next one.</summary>
        [Field] public int CD;

        [Field] public List<int> ParamI = [];
        [Field] public List<int> ParamII = [];
        [Field] public List<int> ParamIII = [];
    }
}
