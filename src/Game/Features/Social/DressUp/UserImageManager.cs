using System.Globalization;
using Quorvel;
using Quorvel.RedpointSystem;
using Quorvel.UserData;

/// <summary>The previewed look or the body has changed.</summary>
public sealed class RefreshUserImageEvent : TamberGameEvent;

/// <summary>
/// The player's own figure. Each body has a look that it wears and one that is tried on; what is tried on without being owned lies in the cart.
/// Without a lock everybody may wear a thing, with one only its owner.
/// </summary>
public sealed partial class UserImageManager : SimpleSingleton<UserImageManager>
{
    private const string ModelPrefix = "Model_", FirstModel = "Model_1";

    public static readonly UserImagePart[] AccessoryParts = [UserImagePart.AccessoryHead, UserImagePart.AccessoryFace, UserImagePart.AccessoryNeck, UserImagePart.AccessoryHand];

    private static readonly UserImagePart[] AllParts = [UserImagePart.AppearanceFace, UserImagePart.AppearanceHair, UserImagePart.Outfit, UserImagePart.Background, .. AccessoryParts];

    private readonly Dictionary<string, UserImageData> CurImageModelDic = [], CurPreviewImageModelDic = [];

    /// <summary>The body that the editor shows.</summary>
    public string CurSelectedModel { get; private set; } = FirstModel;

    public int CurSelectedModelIndex => IndexOf(CurSelectedModel, nameof(CurSelectedModel));

    /// <summary>The body that the player chose last.</summary>
    public string Model
    {
        get => Player.UserImageModel is { Length: > 0 } model ? model : FirstModel;
        set => Player.SetUserImageModel(value);
    }

    public int ModelIndex => IndexOf(Model, nameof(Model));

    public bool IsUserImageChoosed => Player.UserImageModel.Length > 0;

    public string Background
    {
        get => Player.UserImageBackground is { Length: > 0 } background ? background : GetDefaultImage(ModelIndex, UserImagePart.Background) ?? "";
        set => Player.SetUserImageBackground(value);
    }

    public PlayerImageModelData? UserImageImageModel => Player.GetUserImageModel(Model);

    public UserImageData CurImageModel => Look(CurImageModelDic);

    public UserImageData CurPreviewImageModel => Look(CurPreviewImageModelDic);

    protected override bool IsOfPlayer => true;

    private static PlayerDataManager Player => PlayerDataManager.Instance;

    private static DataEntityManager Tables => DataEntityManager.Instance;

    public static string GetModelName(int index) => ModelPrefix + index.ToString(CultureInfo.InvariantCulture);

    public void InitImageModel() => ShowModel(Model);

    /// <summary>Turns to another body, as it was saved.</summary>
    public void SetModel(int modelIndex)
    {
        Model = GetModelName(modelIndex);
        ShowModel(Model);
        TamberEventManager.Raise(new RefreshUserImageEvent());
        ClearImageCart();
    }

    /// <summary>A look as it was saved. A body that was never dressed wears the usual things: nobody stands there bare.</summary>
    public UserImageData InitCurImageModel(string model)
    {
        var saved = Player.GetUserImageModel(model);
        var index = IndexOf(model, nameof(Model));
        var look = new UserImageData
        {
            SelectedBackground = Background,
            SelectedFace = Or(saved?.SelectedFace, UserImagePart.AppearanceFace),
            SelectedHair = Or(saved?.SelectedHair, UserImagePart.AppearanceHair),
            SelectedOutfit = Or(saved?.SelectedOutfit, UserImagePart.Outfit),
        };
        foreach (var part in AccessoryParts)
            look.SetImageName(part, saved?.SelectedAccessories?.GetValueOrDefault(part.ToString()) ?? "");
        return look;

        string Or(string? chosen, UserImagePart part) => string.IsNullOrEmpty(chosen) ? GetDefaultImage(index, part) ?? "" : chosen;
    }

    /// <summary>A look of its own: trying things on changes nothing that is worn.</summary>
    public UserImageData InitCurPreviewImageModel(string model) => InitCurImageModel(model);

    public string GetCurImage(UserImagePart part) => CurImageModel.GetImageName(part);

    public string GetCurPreviewImage(UserImagePart part) => CurPreviewImageModel.GetImageName(part);

    /// <summary>The figure wears this thing from now on, in later runs, too.</summary>
    public void SetCurImage(UserImagePart part, string name)
    {
        CurImageModel.SetImageName(part, name);
        SaveCurImageModel();
        // The thing isn't new any more, on whichever body it was.
        foreach (var owner in (string[])[GetModelName(0), .. Models])
            UserDataManager.Instance.CheckUserImageToBeWornList(part, owner, name);
        RedpointManager.Instance.TriggerRedpoint(RedpointEventType.UserImage);
    }

    public void SetCurImages(IReadOnlyDictionary<UserImagePart, EntityUserImage.Data> items)
    {
        foreach (var (part, row) in items)
            SetCurImage(part, row.ID);
    }

    /// <summary>The figure tries this thing on.</summary>
    public void SetCurPreviewImage(UserImagePart part, string name)
    {
        CurPreviewImageModel.SetImageName(part, name);
        TamberEventManager.Raise(new RefreshUserImageEvent());
        SetImageCart(part, name);
    }

    /// <summary>Keeps what is worn.</summary>
    public void SaveCurImageModel()
    {
        var look = CurImageModel;
        Model = CurSelectedModel;
        Background = look.SelectedBackground;
        Player.SetUserImageFace(Model, look.SelectedFace);
        Player.SetUserImageHair(Model, look.SelectedHair);
        Player.SetUserImageOutfit(Model, look.SelectedOutfit);
        foreach (var part in AccessoryParts)
            Player.SetUserImageAccessory(Model, part.ToString(), look.GetImageName(part));
    }

    /// <summary>Back to what was saved.</summary>
    public void ClearCurImageModel()
    {
        CurImageModelDic.Clear();
        CurPreviewImageModelDic[CurSelectedModel] = InitCurPreviewImageModel(CurSelectedModel);
    }

    /// <summary>Null when there is none.</summary>
    public string? GetDefaultImage(int modelIndex, UserImagePart part) => Rows(part).FirstOrDefault(row => row.Default && Fits(row, modelIndex))?.ID;

    /// <summary>What everybody may wear.</summary>
    public List<string> GetDefaultOwnImage(int modelIndex, UserImagePart part) =>
        [.. Rows(part).Where(row => !HasLock(row) && Fits(row, modelIndex)).Select(static row => row.ID)];

    public bool HasLock(EntityUserImage.Data row) => row.Price.Count > 0 || row.UnlockStory.Length > 0 || (row.ActivityType.Length > 0 && row.ActivityID.Length > 0);

    /// <summary>Whether the player owns it.</summary>
    public bool IsImageUnlock(string name, string model, UserImagePart part) => part switch
    {
        UserImagePart.AppearanceFace => IsAppearanceFaceUnlock(name, model),
        UserImagePart.AppearanceHair => IsAppearanceHairUnlock(name, model),
        UserImagePart.Outfit => IsOutfitUnlock(name, model),
        UserImagePart.Background => IsBackgroundUnlock(name),
        UserImagePart.AccessoryHead => IsAccessoryHeadUnlock(name, model),
        UserImagePart.AccessoryFace => IsAccessoryFaceUnlock(name, model),
        UserImagePart.AccessoryNeck => IsAccessoryNeckUnlock(name, model),
        UserImagePart.AccessoryHand => IsAccessoryHandUnlock(name, model),
        _ => false,
    };

    public bool IsAppearanceFaceUnlock(string name, string model) => Player.GetUserImageModel(model)?.Faces?.Contains(name) == true;

    public bool IsAppearanceHairUnlock(string name, string model) => Player.GetUserImageModel(model)?.Hairs?.Contains(name) == true;

    public bool IsOutfitUnlock(string name, string model) => Player.GetUserImageModel(model)?.Outfits?.Contains(name) == true;

    public bool IsBackgroundUnlock(string name) => GetAllUnlockBackgrounds().Contains(name);

    public bool IsAccessoryHeadUnlock(string name, string model) => IsAccessoryUnlock(name, model, UserImagePart.AccessoryHead);

    public bool IsAccessoryFaceUnlock(string name, string model) => IsAccessoryUnlock(name, model, UserImagePart.AccessoryFace);

    public bool IsAccessoryNeckUnlock(string name, string model) => IsAccessoryUnlock(name, model, UserImagePart.AccessoryNeck);

    public bool IsAccessoryHandUnlock(string name, string model) => IsAccessoryUnlock(name, model, UserImagePart.AccessoryHand);

    public List<string> GetAllUnlockBackgrounds() => Player.UserImageBackgrounds;

    /// <summary>The player owns it from now on. What fits every body, every body owns.</summary>
    public void AddImage(UserImagePart part, string model, string name)
    {
        var isForAll = part != UserImagePart.Background && Tables.GetUserImageInfo(part, name)?.Model == 0;
        string[] owners = isForAll ? [.. Models] : [model];
        if (owners.All(owner => IsImageUnlock(name, owner, part)))
            return;
        UserDataManager.Instance.AddUserImageToBeWornList(part, isForAll ? GetModelName(0) : model, name);
        RedpointManager.Instance.TriggerRedpoint(RedpointEventType.UserImage);
        foreach (var owner in owners)
            Own(part, owner, name);
    }

    /// <summary>What the player owns already isn't given again: in its place come the diamonds that it costs.</summary>
    public int PriceOfOwned(int bonusPack) => OwnedOf(bonusPack).Sum(static row => GetTuple(row)?.Price ?? 0);

    /// <summary>The pack has something that the player doesn't own.</summary>
    public bool HasNew(int bonusPack) => OwnedOf(bonusPack).Count() < Tables.GetBonusPack(bonusPack)?.ArticleType.Count;

    public void AddImage(UserImagePart part, int modelIndex, string name) => AddImage(part, GetModelName(modelIndex), name);

    public void AddImages(IReadOnlyDictionary<UserImagePart, EntityUserImage.Data> items, string model)
    {
        foreach (var (part, row) in items)
            AddImage(part, model, row.ID);
    }

    /// <summary>Gives what finished chapters bring.</summary>
    public void CheckUnlockState()
    {
        foreach (var part in AllParts)
            CheckUnlockImage(Rows(part), part);
    }

    public void CheckUnlockImage(IEnumerable<EntityUserImage.Data> rows, UserImagePart part)
    {
        foreach (var row in rows)
            if (row.UnlockStory.Length > 0 && !IsOwned(row, part) && TryReadUnlockStory(row, out var story, out var chapter)
                && Player.GetStoryBrief(story)?.CompletedChapterList?.Contains(chapter) == true)
                AddImage(part, row.Model, row.ID);
    }

    /// <summary>Whether the player owns it, on the body that it is for.</summary>
    internal bool IsOwned(EntityUserImage.Data row, UserImagePart part) => IsImageUnlock(row.ID, row.Model == 0 ? CurSelectedModel : GetModelName(row.Model), part);

    /// <summary>"S001_2" is the second chapter of S001.</summary>
    internal static bool TryReadUnlockStory(EntityUserImage.Data row, out string story, out int chapter)
    {
        (story, chapter) = ("", 0);
        if (row.UnlockStory.Split('_') is [var code, var number] && int.TryParse(number, NumberStyles.None, CultureInfo.InvariantCulture, out chapter))
        {
            story = code;
            return true;
        }
        LogUtil.Error($"[UIUserImageUnlockTips] Image {row.ID} UnlockStory {row.UnlockStory} is not illegal! Eg: STR_1, DIR_4");
        return false;
    }

    protected override void Init()
    {
        // Packs once laid what fits every body into a wardrobe of its own, from which nobody wears anything.
        if (Models.ToArray() is not { Length: > 0 } models || Player.GetUserImageModel(GetModelName(0)) is not { } forAll)
            return;
        foreach (var model in models)
        {
            forAll.Hairs.ForEach(name => Own(UserImagePart.AppearanceHair, model, name));
            forAll.Outfits.ForEach(name => Own(UserImagePart.Outfit, model, name));
            foreach (var part in AccessoryParts)
                forAll.Accessories.GetValueOrDefault(part.ToString())?.ForEach(name => Own(part, model, name));
        }
        Player.RemoveUserImageModel(GetModelName(0));
    }

    private IEnumerable<EntityUserImage.Data> OwnedOf(int bonusPack)
    {
        if (Tables.GetBonusPack(bonusPack) is not { } pack)
            yield break;
        foreach (var (type, name) in pack.ArticleType.Zip(pack.ArticleDetail))
            if (Enum.TryParse<UserImagePart>(type, out var part) && Tables.GetUserImageInfo(part, name) is { } row && IsOwned(row, part))
                yield return row;
    }

    private static void Own(UserImagePart part, string model, string name)
    {
        switch (part)
        {
            case UserImagePart.AppearanceBody:
                break;
            case UserImagePart.AppearanceFace:
                Player.AddUserImageFace(model, name);
                break;
            case UserImagePart.AppearanceHair:
                Player.AddUserImageHair(model, name);
                break;
            case UserImagePart.Outfit:
                Player.AddUserImageOutfit(model, name);
                break;
            case UserImagePart.Background:
                Player.AddUserImageBackground(name);
                break;
            default:
                Player.AddUserImageAccessory(model, part.ToString(), name);
                break;
        }
    }

    private static bool IsAccessoryUnlock(string name, string model, UserImagePart part) =>
        Player.GetUserImageModel(model)?.Accessories?.GetValueOrDefault(part.ToString())?.Contains(name) == true;

    private static IEnumerable<string> Models =>
        Rows(UserImagePart.AppearanceFace).Select(static row => row.Model).Where(static model => model > 0).Distinct().Select(GetModelName);

    private static List<EntityUserImage.Data> Rows(UserImagePart part) => Tables.GetUserImageInfoList(part) ?? [];

    private static bool Fits(EntityUserImage.Data row, int modelIndex) => row.Model == 0 || row.Model == modelIndex;

    private static int IndexOf(string model, string what)
    {
        if (int.TryParse(model.Replace(ModelPrefix, ""), NumberStyles.None, CultureInfo.InvariantCulture, out var index))
            return index;
        LogUtil.Error($"[UserImageManager]{what} {model} is illegal! eg: Model_1, Model_2");
        return 1;
    }

    private void ShowModel(string model)
    {
        CurSelectedModel = model;
        CurImageModelDic[model] = InitCurImageModel(model);
        CurPreviewImageModelDic[model] = InitCurPreviewImageModel(model);
    }

    private UserImageData Look(Dictionary<string, UserImageData> looks)
    {
        if (!looks.TryGetValue(CurSelectedModel, out var look))
            looks[CurSelectedModel] = look = InitCurImageModel(CurSelectedModel);
        return look;
    }
}
