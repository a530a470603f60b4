namespace Quorvel.Config;

/// <summary>Words that comments show as stars.</summary>
public sealed class EntityMaskWords : ConfigTable<EntityMaskWords.Data>
{
    public sealed class Data
    {
        [Field] public string Word = "";

        /// <summary>For the writers; the game shows stars.</summary>
        [Field] public string Exchange = "";
    }
}
