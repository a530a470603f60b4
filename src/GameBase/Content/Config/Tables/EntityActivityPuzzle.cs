namespace Quorvel.Config;

/// <summary>The rounds of the puzzle event.</summary>
public sealed class EntityActivityPuzzle : ConfigTable<EntityActivityPuzzle.Data>
{
    public sealed class Data
    {
        [Field] public string ActivityID = "";

        /// <summary>As 20310501120000, in the device's time zone.</summary>
        [Field] public string StartTime = "";

        [Field] public string EndTime = "";
        [Field] public List<string> PuzzleName = [];
        [Field] public bool Enabled;
        [Field] public List<int> TaskID = [];
        [Field] public int ToDiamondRate;
    }
}
