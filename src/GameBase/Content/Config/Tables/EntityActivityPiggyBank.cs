namespace Quorvel.Config;

/// <summary>Savings that fill by reading and are bought out.</summary>
public sealed class EntityActivityPiggyBank : ConfigTable<EntityActivityPiggyBank.Data>
{
    public sealed class Data
    {
        [Field] public string ActivityID = "";

        /// <summary>As 20310501120000, in the device's time zone.</summary>
        [Field] public string StartTime = "";

        [Field] public string EndTime = "";
        [Field] public bool Enabled;
        [Field] public int InitialNum;
        [Field] public int UpperLimit;
        [Field] public string ProductId = "";
        [Field] public int ExchangeRatio;
        [Field] public List<int> TaskID = [];
        [Field] public string LocalizationID = "";
    }
}
