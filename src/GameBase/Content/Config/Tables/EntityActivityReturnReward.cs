namespace Quorvel.Config;

/// <summary>Seven days of gifts for players who come back.</summary>
public sealed class EntityActivityReturnReward : ConfigTable<EntityActivityReturnReward.Data>
{
    public sealed class Data
    {
        [Field] public string ActivityID = "";
        [Field] public List<int> ItemDay1 = [], ItemDay2 = [], ItemDay3 = [], ItemDay4 = [], ItemDay5 = [], ItemDay6 = [], ItemDay7 = [];
        [Field] public List<int> CountDay1 = [], CountDay2 = [], CountDay3 = [], CountDay4 = [], CountDay5 = [], CountDay6 = [], CountDay7 = [];
    }
}
