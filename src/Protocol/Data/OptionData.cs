namespace Server.Models.Data;

/// <summary>What was chosen at one tag. Without any letter it marks the tag's attribute as added already.</summary>
[WireRecord]
public sealed class OptionData
{
    /// <summary>The choice tag.</summary>
    public string? Label;

    /// <summary>Letters chosen in any reading: these cost nothing again.</summary>
    public HashSet<string> Options = [];

    /// <summary>Letters chosen in this reading, in that order.</summary>
    public List<string> CurOption = [];
}
