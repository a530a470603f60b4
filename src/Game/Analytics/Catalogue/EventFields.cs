namespace Quorvel.Analytics;

/// <summary>What one event carries: the common fields, and its own written over them.</summary>
/// <param name="common">Copied.</param>
public sealed class EventFields(Dictionary<EField, object?> common) : Dictionary<EField, object?>(common)
{
    public void Add(EField field, string? text) => this[field] = text;

    /// <param name="isKnown">False: the event goes without this field.</param>
    public void Add(EField field, string? text, bool isKnown)
    {
        if (isKnown)
            this[field] = text;
    }

    public void Add(EField field, int number) => this[field] = number;

    public void Add(EField field, int number, bool isKnown)
    {
        if (isKnown)
            this[field] = number;
    }

    public void Add(EField field, long number) => this[field] = number;

    public void Add(EField field, double number) => this[field] = number;

    /// <summary>1 or 0.</summary>
    public void Add(EField field, bool flag) => this[field] = flag ? 1 : 0;

    /// <summary>By its name.</summary>
    public void Add(EField field, Enum value) => this[field] = value.ToString();
}
