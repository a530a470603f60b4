/*
 * Groups the rows of two tables by avatar part, and serves a part's whole list or one row by id.
 * LoadUserImages fills both dictionaries on each Init, so on Reload too, and the getters only read
 * them. Before that load the list getters named for one part throw, whereas GetUserImageInfoList
 * and the id lookups give null.
 */
namespace Quorvel.Config;

// What avatars can wear.
public sealed partial class DataEntityManager
{
    /// <summary>
    /// The parts that share the model table. Apart from Background, a part missing here gets no
    /// list, even if the table has rows for it.
    /// </summary>
    private static readonly UserImagePart[] ModelParts =
    [
        UserImagePart.AppearanceFace, UserImagePart.AppearanceHair, UserImagePart.Outfit,
        UserImagePart.AccessoryHead, UserImagePart.AccessoryFace, UserImagePart.AccessoryNeck, UserImagePart.AccessoryHand,
    ];

    private readonly Dictionary<UserImagePart, List<EntityUserImage.Data>> userImages = [];
    /// <summary>
    /// Built from the lists above. When two rows of a part share an id, the list keeps both but the
    /// lookup finds the later one.
    /// </summary>
    private readonly Dictionary<UserImagePart, Dictionary<string, EntityUserImage.Data>> userImagesById = [];

    public List<EntityUserImage.Data> GetAppearanceFaceInfoList() => [.. userImages[UserImagePart.AppearanceFace]];

    public List<EntityUserImage.Data> GetAppearanceHairInfoList() => [.. userImages[UserImagePart.AppearanceHair]];

    public List<EntityUserImage.Data> GetOutfitInfoList() => [.. userImages[UserImagePart.Outfit]];

    /// <summary>
    /// The stored list itself, not a copy as for the other parts: sorting it would change what
    /// later callers get.
    /// </summary>
    public List<EntityUserImage.Data> GetBackgroundInfoList() => userImages[UserImagePart.Background];

    public List<EntityUserImage.Data> GetAccessoryHeadInfoList() => [.. userImages[UserImagePart.AccessoryHead]];

    public List<EntityUserImage.Data> GetAccessoryFaceInfoList() => [.. userImages[UserImagePart.AccessoryFace]];

    public List<EntityUserImage.Data> GetAccessoryNeckInfoList() => [.. userImages[UserImagePart.AccessoryNeck]];

    public List<EntityUserImage.Data> GetAccessoryHandInfoList() => [.. userImages[UserImagePart.AccessoryHand]];

    /// <summary>Null for the body, which has nothing to choose.</summary>
    public List<EntityUserImage.Data>? GetUserImageInfoList(UserImagePart part) =>
        userImages.GetValueOrDefault(part) is not { } rows ? null : part == UserImagePart.Background ? rows : [.. rows];

    public EntityUserImage.Data? GetAppearanceFaceInfo(string id) => GetUserImageInfo(UserImagePart.AppearanceFace, id);

    public EntityUserImage.Data? GetAppearanceHairInfo(string id) => GetUserImageInfo(UserImagePart.AppearanceHair, id);

    public EntityUserImage.Data? GetOutfitInfo(string id) => GetUserImageInfo(UserImagePart.Outfit, id);

    public EntityUserImage.Data? GetBackgroundInfo(string id) => GetUserImageInfo(UserImagePart.Background, id);

    public EntityUserImage.Data? GetAccessoryHeadInfo(string id) => GetUserImageInfo(UserImagePart.AccessoryHead, id);

    public EntityUserImage.Data? GetAccessoryFaceInfo(string id) => GetUserImageInfo(UserImagePart.AccessoryFace, id);

    public EntityUserImage.Data? GetAccessoryNeckInfo(string id) => GetUserImageInfo(UserImagePart.AccessoryNeck, id);

    public EntityUserImage.Data? GetAccessoryHandInfo(string id) => GetUserImageInfo(UserImagePart.AccessoryHand, id);

    /// <summary>
    /// Null, with nothing logged, for an empty name, an unknown id or a part without an index.
    /// </summary>
    public EntityUserImage.Data? GetUserImageInfo(UserImagePart part, string? name) =>
        string.IsNullOrEmpty(name) ? null : userImagesById.GetValueOrDefault(part)?.GetValueOrDefault(name);

    private void LoadUserImages()
    {
        var model = Load<EntityUserImage>("Config/UserImage/UserImage_Model").DataList;
        // Matches the exact enum name, case included: a row with Part "Outfit" goes to Outfit, one
        // with "outfit" to no list.
        foreach (var part in ModelParts)
            userImages[part] = [.. model.Where(row => row.Part == part.ToString())];
        userImages[UserImagePart.Background] = Load<EntityUserImage>("Config/UserImage/UserImage_Background").DataList;
        // Must come last, since it indexes the lists set above.
        foreach (var (part, rows) in userImages)
            userImagesById[part] = Index(rows, static row => row.ID);
    }
}
