namespace Quorvel.Config;

/// <summary>Settings. Who reads one knows which of its cells counts.</summary>
public sealed class EntityKeyValue : ConfigTable<EntityKeyValue.Data>
{
    public sealed class Data
    {
        [Field] public string Key = "";
        [Field] public int IntVal;
        [Field] public bool BoolVal;
        [Field] public string? StringVal;
        [Field] public float FloatVal;
        [Field] public List<int>? IntArrayVal;
        [Field] public List<bool>? BoolArrayVal;
        [Field] public List<string>? StringArrayVal;
        [Field] public List<float>? FloatArrayVal;
    }
}
