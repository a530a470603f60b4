namespace Server.Models.Data;

/// <summary>All that a character has worn in one story.</summary>
[WireRecord]
public sealed class ChosenClosetData
{
    public string? Character;
    public HashSet<string> Hairs = [];
    public HashSet<string> Outfits = [];
    public HashSet<string> Accessories = [];
}
