/// <summary>"*If (Courage >= 3)" and the other statements of an If block.</summary>
public sealed class LineIf : Line
{
    public override LineType Type => LineType.If;

    /// <summary>"If", "Elseif", "Else" or "Endif".</summary>
    public string Command { get; set; } = "";

    public string? Condition { get; set; }
}
