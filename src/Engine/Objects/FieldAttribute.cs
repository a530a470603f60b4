namespace Fablet.Engine;

/// <summary>
/// Marks what templates and data files may set, private members included. Copies of an object take these members over;
/// all others start fresh.
/// </summary>
/// <param name="name">The name in the file where it differs from the member's.</param>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property)]
public sealed class FieldAttribute(string? name = null) : Attribute
{
    public string? Name { get; } = name;
}
