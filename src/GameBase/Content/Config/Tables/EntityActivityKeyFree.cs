namespace Quorvel.Config;

/// <summary>Weeks in which some stories need no tickets.</summary>
public sealed class EntityActivityKeyFree : ConfigTable<EntityActivityKeyFree.Data>
{
    public sealed class Data
    {
        [Field] public string ActivityID = "";

        /// <summary>As 20310501120000, in the device's time zone.</summary>
        [Field] public string StartTime = "";

        [Field] public string EndTime = "";
        [Field] public List<string> Stories = [];
        [Field] public bool Enabled;
    }
}
