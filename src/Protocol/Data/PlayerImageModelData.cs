namespace Server.Models.Data;

/// <summary>What the avatar owns and wears on one body model. Accessories go by their slot, such as "AccessoryHead".</summary>
[WireRecord]
public sealed class PlayerImageModelData
{
    public List<string> Faces = [];
    public List<string> Hairs = [];
    public List<string> Outfits = [];
    public Dictionary<string, List<string>> Accessories = [];
    public string? SelectedFace;
    public string? SelectedHair;
    public string? SelectedOutfit;
    public Dictionary<string, string> SelectedAccessories = [];
}
