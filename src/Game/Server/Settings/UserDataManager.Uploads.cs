namespace Quorvel.UserData;

// Which documents the server doesn't have yet, by user id. The empty code is the player's document, others are those of stories.
// In memory only, so that reading a line never saves the settings.
public sealed partial class UserDataManager
{
    /// <summary>What the running upload carries.</summary>
    public HashSet<string> GetUploadingDataManifest(int userId) => Settings.UploadingUserDataManifest.GetValueOrDefault(userId) ?? [];

    public HashSet<string> PopUploadingDataManifest(int userId) => Pop(Settings.UploadingUserDataManifest, userId);

    public void SetUploadingDataManifest(int userId, HashSet<string>? manifest) => Settings.UploadingUserDataManifest[userId] = manifest ?? [];

    public void ClearUploadingDataManifest(int userId) => Settings.UploadingUserDataManifest.Remove(userId);

    /// <summary>What the next upload will carry.</summary>
    public HashSet<string> GetToUploadDataManifest(int userId) => Settings.ToUploadUserDataManifest.GetValueOrDefault(userId) ?? [];

    public HashSet<string> PopToUploadDataManifest(int userId) => Pop(Settings.ToUploadUserDataManifest, userId);

    public void ClearToUploadDataManifest(int userId) => Settings.ToUploadUserDataManifest.Remove(userId);

    /// <returns>Whether it was new.</returns>
    public bool PushToUploadDataManifest(int userId, string dataCode) => PushToUploadDataManifest(userId, [dataCode]);

    /// <returns>Whether any was new.</returns>
    public bool PushToUploadDataManifest(int userId, IEnumerable<string> dataCodes)
    {
        if (!Settings.ToUploadUserDataManifest.TryGetValue(userId, out var manifest))
            Settings.ToUploadUserDataManifest[userId] = manifest = [];
        var known = manifest.Count;
        manifest.UnionWith(dataCodes);
        return manifest.Count > known;
    }

    /// <summary>The running upload failed: the next one carries its documents too.</summary>
    public bool PutBackToUploadDataManifest(int userId) => PushToUploadDataManifest(userId, PopUploadingDataManifest(userId));

    private static HashSet<string> Pop(Dictionary<int, HashSet<string>> manifests, int userId) =>
        manifests.Remove(userId, out var manifest) ? manifest : [];
}
