namespace Server.Models.Data;

[WireRecord]
public sealed class StoryIterationChainsModel : KVObject
{
    /// <summary>Each holds the codes of one story's successive iterations.</summary>
    public List<List<string>> Chains = [];
}
