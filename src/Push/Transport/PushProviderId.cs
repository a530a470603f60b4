namespace Tamberly.Beaconry.Core;

/// <summary>Names a push provider, such as "fcm". The default value names none.</summary>
public readonly record struct PushProviderId : IComparable<PushProviderId>
{
    /// <param name="value">Trimmed and written in lower case before it is checked.</param>
    public PushProviderId(string value)
    {
        ArgumentNullException.ThrowIfNull(value);
        value = value.Trim().ToLowerInvariant();
        if (value.Length is < 1 or > 64 || !char.IsAsciiLetterOrDigit(value[0])
            || value.Any(unit => !char.IsAsciiLetterLower(unit) && !char.IsAsciiDigit(unit) && unit is not ('.' or '_' or '-')))
            throw new ArgumentException(
                "Provider ID must contain 1-64 lowercase letters, digits, '.', '_' or '-' and start with a letter or digit.", nameof(value));
        Value = value;
    }

    public string? Value { get; }

    public bool IsEmpty => string.IsNullOrEmpty(Value);

    public int CompareTo(PushProviderId other) => string.CompareOrdinal(Value, other.Value);

    public override string ToString() => Value ?? "";
}
