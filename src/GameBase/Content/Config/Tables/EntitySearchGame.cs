namespace Quorvel.Config;

/// <summary>Games in which things are found in a picture.</summary>
public sealed class EntitySearchGame : ConfigTable<EntitySearchGame.Data>
{
    public sealed class Data
    {
        [Field] public int ID;
        [Field] public string PrefabName = "";
        [Field] public List<string> AnalysisTextures = [];
        [Field] public List<int> AnalysisMajor = [];
        [Field] public string DesText = "";
    }
}
