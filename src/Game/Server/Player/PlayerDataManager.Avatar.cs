namespace Quorvel.UserData;

// The figure that the player dresses up: what it owns and wears, by body model. Every change is saved at once, on this device alone.
public sealed partial class PlayerDataManager
{
    private LocalAvatarData? avatar;

    public PlayerImage _playerImage => AvatarFile.Image;

    /// <summary>The chosen body model; empty before the first choice.</summary>
    public string UserImageModel => _playerImage.SelectedModel ?? "";

    public string UserImageBackground => _playerImage.SelectedBackground ?? "";

    /// <summary>The owned ones.</summary>
    public List<string> UserImageBackgrounds => _playerImage.Backgrounds;

    private LocalAvatarData AvatarFile => avatar ??= UserId == 0 ? new LocalAvatarData() : LocalAvatarData.Create(UserId);

    /// <summary>Null for a model that has nothing yet.</summary>
    public PlayerImageModelData? GetUserImageModel(string model) => _playerImage.ImageModels.GetValueOrDefault(model);

    public void AddUserImageModel(string model) => Dress(() => Wardrobe(model));

    internal void RemoveUserImageModel(string model) => Dress(() => _playerImage.ImageModels.Remove(model));

    public void SetUserImageModel(string model) => Dress(() => _playerImage.SelectedModel = model);

    public void SetUserImageBackground(string background) => Dress(() => _playerImage.SelectedBackground = background);

    public void SetUserImageFace(string model, string face) => Dress(() => Wardrobe(model).SelectedFace = face);

    public void SetUserImageHair(string model, string hair) => Dress(() => Wardrobe(model).SelectedHair = hair);

    public void SetUserImageOutfit(string model, string outfit) => Dress(() => Wardrobe(model).SelectedOutfit = outfit);

    /// <param name="accessoryPart">Such as "AccessoryHead".</param>
    public void SetUserImageAccessory(string model, string accessoryPart, string accessory) =>
        Dress(() => Wardrobe(model).SelectedAccessories[accessoryPart] = accessory);

    public void AddAccessoryPart(string model, string partName) => Dress(() => Accessories(model, partName));

    public void AddUserImageBackground(string name) => Own(UserImageBackgrounds, name);

    public void AddUserImageFace(string model, string name) => Own(Wardrobe(model).Faces, name);

    public void AddUserImageHair(string model, string name) => Own(Wardrobe(model).Hairs, name);

    public void AddUserImageOutfit(string model, string name) => Own(Wardrobe(model).Outfits, name);

    public void AddUserImageAccessory(string model, string accessoryPart, string accessory) => Own(Accessories(model, accessoryPart), accessory);

    private PlayerImageModelData Wardrobe(string model) => GetOrAdd(_playerImage.ImageModels, model, static _ => new PlayerImageModelData());

    private List<string> Accessories(string model, string part) => GetOrAdd(Wardrobe(model).Accessories, part, static _ => []);

    private void Own(List<string> owned, string name)
    {
        if (!owned.Contains(name))
            Dress(() => owned.Add(name));
    }

    private void Dress(Action change)
    {
        change();
        // Without a login the figure is nobody's.
        if (UserId != 0)
            AvatarFile.Save();
    }
}
