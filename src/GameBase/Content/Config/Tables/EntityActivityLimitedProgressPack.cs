namespace Quorvel.Config;

/// <summary>Offers whose stages open one after the other.</summary>
public sealed class EntityActivityLimitedProgressPack : ConfigTable<EntityActivityLimitedProgressPack.Data>
{
    public sealed class Data
    {
        [Field] public string ActivityID = "";

        /// <summary>As 20310501120000, in the device's time zone.</summary>
        [Field] public string StartTime = "";

        [Field] public string EndTime = "";
        [Field] public bool Enabled;
        [Field] public List<int> Condition1 = [], Condition2 = [], Condition3 = [], Condition4 = [], Condition5 = [];
        [Field] public List<int> Reward1 = [], Reward2 = [], Reward3 = [], Reward4 = [], Reward5 = [];
        [Field] public List<int> RewardCount1 = [], RewardCount2 = [], RewardCount3 = [], RewardCount4 = [], RewardCount5 = [];
    }
}
