namespace Quorvel.Config;

/// <summary>Gifts for seven days.</summary>
public sealed class EntityActivitySignInSevenDays : ConfigTable<EntityActivitySignInSevenDays.Data>
{
    public sealed class Data
    {
        [Field] public string ActivityID = "";

        /// <summary>As 20310501120000, in the device's time zone.</summary>
        [Field] public string StartTime = "";

        [Field] public string EndTime = "";
        [Field] public List<int> ItemDay1 = [], ItemDay2 = [], ItemDay3 = [], ItemDay4 = [], ItemDay5 = [], ItemDay6 = [], ItemDay7 = [];
        [Field] public List<int> CountDay1 = [], CountDay2 = [], CountDay3 = [], CountDay4 = [], CountDay5 = [], CountDay6 = [], CountDay7 = [];
        [Field] public bool Enabled;
    }
}
