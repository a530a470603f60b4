namespace Quorvel.UserData;

// Things for the avatar that the player owns and has not tried on.
public sealed partial class UserDataManager
{
    /// <summary>By the name of the part.</summary>
    public Dictionary<string, List<string>>? UserImageToBeWorn => Settings.UserImageToBeWorn;

    public void AddUserImageToBeWornList(UserImagePart part, string model, string name)
    {
        var all = Settings.UserImageToBeWorn ??= [];
        if (!all.TryGetValue(part.ToString(), out var items))
            all[part.ToString()] = items = [];
        items.Add(KeyOf(part, model, name));
        Save();
    }

    /// <summary>The player has tried it on.</summary>
    public void CheckUserImageToBeWornList(UserImagePart part, string model, string name)
    {
        if (Settings.UserImageToBeWorn is not { } all)
            return;
        all.GetValueOrDefault(part.ToString())?.Remove(KeyOf(part, model, name));
        Save();
    }

    public bool IsUserImageToBeWorn(UserImagePart part, string model, string name) =>
        Settings.UserImageToBeWorn?.GetValueOrDefault(part.ToString())?.Contains(KeyOf(part, model, name)) == true;

    public int GetUserImageToBeWornCount(UserImagePart part) => Settings.UserImageToBeWorn?.GetValueOrDefault(part.ToString())?.Count ?? 0;

    /// <summary>Backgrounds fit every model.</summary>
    private static string KeyOf(UserImagePart part, string model, string name) => part == UserImagePart.Background ? name : $"{model}_{name}";
}
