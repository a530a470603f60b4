namespace Quorvel.Config;

/// <summary>What a paid choice still costs after each advert.</summary>
public sealed class EntityChoiceAds : ConfigTable<EntityChoiceAds.Data>
{
    public sealed class Data
    {
        /// <summary>In diamonds.</summary>
        [Field] public int CostCount;

        /// <summary>One price for each number of adverts, from none on.</summary>
        [Field] public List<int> IntArrayVal = [];
    }
}
