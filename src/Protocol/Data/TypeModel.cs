namespace Server.Models.Data;

/// <summary>A row of the discover page.</summary>
[WireRecord]
public sealed class TypeModel
{
    public string? Type;
    public string? Name;
    public int Order;
    public string? TypeView;
    public bool Enabled;

    /// <summary>The kind of row.</summary>
    public string? TypeName;

    /// <summary>Whose stories fill the row.</summary>
    public string? Category;
}
