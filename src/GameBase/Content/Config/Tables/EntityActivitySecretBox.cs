namespace Quorvel.Config;

/// <summary>Boxes with a secret in them.</summary>
public sealed class EntityActivitySecretBox : ConfigTable<EntityActivitySecretBox.Data>
{
    public sealed class Data
    {
        [Field] public string ActivityID = "";

        /// <summary>As 20310501120000, in the device's time zone.</summary>
        [Field] public string StartTime = "";

        [Field] public string EndTime = "";
        [Field] public bool Enabled;
        [Field] public int BoxCount;
        [Field] public List<int> ProgressPointTarget = [];
        [Field] public List<int> ProgressPointRewardId = [];
        [Field] public List<int> ProgessPointRewardCount = [];
        [Field] public string BoxProductId = "";
        [Field] public int BoxRewardDiamond;
        [Field] public List<int> RandomRewardId = [];
        [Field] public List<int> RandomRewardCount = [];
        [Field] public List<float> RandomRewardPercentage = [];
    }
}
