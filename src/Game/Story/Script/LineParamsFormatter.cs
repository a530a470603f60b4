/// <summary>Writes parameters back as a script has them.</summary>
public sealed class LineParamsFormatter
{
    /// <summary>
    /// Kept in the order of the calls. Nothing clears it, so another statement needs a new
    /// formatter.
    /// </summary>
    private readonly List<string> parameters = [];

    /// <summary>
    /// Trimming removes the blank that an empty name or value would leave.
    /// </summary>
    public void Append(string name, string value) => parameters.Add($"{name} {value}".Trim());

    /// <summary>
    /// Adds nothing unless both parts are filled.
    /// </summary>
    public void CheckEmptyNullAppend(string? name, string? value)
    {
        if (!string.IsNullOrEmpty(name) && !string.IsNullOrEmpty(value))
            Append(name, value);
    }

    /// <param name="value">"ear_gold" is written "ear gold".</param>
    public void CheckEmptyNullAppendAccessory(string? name, string? value)
    {
        if (string.IsNullOrEmpty(name) || string.IsNullOrEmpty(value))
            return;
        // Only two words are used: "ear_gold_big" gives "ear gold", and plain "ear" stays "ear"
        // once Append has trimmed it.
        var words = value.Split('_');
        Append(name, $"{words[0]} {words.ElementAtOrDefault(1)}");
    }

    /// <summary>Empty without any parameter.</summary>
    public string OutputUsingFormat(string start, string delimiter, string end) =>
        parameters.Count == 0 ? "" : start + string.Join(delimiter, parameters) + end;
}
