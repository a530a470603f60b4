namespace Quorvel.Config;

/// <summary>How the lobby looks on special days.</summary>
public sealed class EntityActivityTheme : ConfigTable<EntityActivityTheme.Data>
{
    public sealed class Data
    {
        [Field] public string ThemeID = "";
        [Field] public string ThemeName = "";

        /// <summary>As 20310501120000, in the device's time zone.</summary>
        [Field] public string StartTime = "";

        [Field] public string EndTime = "";
        [Field] public bool Enabled;
    }
}
