namespace Server.Models.Data;

/// <summary>The player's dress-up avatar.</summary>
[WireRecord]
public sealed class PlayerImage
{
    /// <summary>The wardrobe of each body model, by its name: "Model_1" and on.</summary>
    public Dictionary<string, PlayerImageModelData> ImageModels = [];

    /// <summary>The owned ones.</summary>
    public List<string> Backgrounds = [];

    public string? SelectedModel;
    public string? SelectedBackground;
}
