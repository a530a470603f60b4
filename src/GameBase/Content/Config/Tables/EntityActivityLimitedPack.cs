namespace Quorvel.Config;

/// <summary>Offers of a few days.</summary>
public sealed class EntityActivityLimitedPack : ConfigTable<EntityActivityLimitedPack.Data>
{
    public sealed class Data
    {
        [Field] public string ActivityID = "";

        /// <summary>As 20310501120000, in the device's time zone.</summary>
        [Field] public string StartTime = "";

        [Field] public string EndTime = "";
        [Field] public bool Enabled;
        [Field] public string ProductId = "";
    }
}
