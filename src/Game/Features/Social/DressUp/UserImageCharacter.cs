using Quorvel;
using Quorvel.CoreUtil;

/// <summary>The player's figure, put together from the pieces of its look. Changes show when the frame is drawn.</summary>
public sealed class UserImageCharacter : Component
{
    /// <summary>Units between two neighbouring pieces.</summary>
    private const float OrderDepth = 0.25f;

    /// <summary>A tenth of a second: then the frame waits for the pieces instead.</summary>
    private const int MostFramesToWait = 6;

    [Field] private SceneObject root = null!;
    [Field] private SceneObject? FrontEffectRootTrans, BackEffectRootTrans;
    [Field] private SortingGroup? group;

    private readonly Dictionary<string, SpriteRenderer> comSprites = [];
    private string curModel = "", curRace = "", curFace = "", curPosture = "", curHair = "", curOutfit = "";
    private Dictionary<string, string> curAccessory = [];
    private CharacterComponents? components;

    /// <summary>Folder and name of each piece.</summary>
    private List<(UserImagePart Part, string Name)> drawList = [];

    private List<Sprite?> waitingLoadSprites = [];
    private int waitedFrames;
    private bool isDrawItemsDirty, isSilhouetteMode;

    public float Alpha
    {
        get => group.Alive() ? group.Alpha : 0;
        set => group?.Alpha = value;
    }

    public void InitView(UserImageData look)
    {
        var manager = UserImageManager.Instance;
        if (curModel != manager.CurSelectedModel)
        {
            if (ResourcesAsset.Load<CharacterComponents>(ResourcesRoute.UserImageCharConfig(manager.CurSelectedModel)) is not { } loaded)
            {
                LogUtil.Error("[UserImage] Components is null!");
                return;
            }
            foreach (var sprite in comSprites.Values)
                sprite.Object.Destroy();
            comSprites.Clear();
            (components, curModel) = (loaded, manager.CurSelectedModel);
        }
        Object.Name = curModel;
        (curFace, curHair, curOutfit, curAccessory) = (look.SelectedFace, look.SelectedHair, look.SelectedOutfit, new(look.SelectedAccessories));
        curRace = DataEntityManager.Instance.GetAppearanceFaceInfo(curFace) is { } face ? ((FaceRaceType)face.Type).ToString() : nameof(FaceRaceType.W);
        if (components?.postureArray is [var posture, ..])
            curPosture = posture;
        MarkDirty();
    }

    public void ChangeFace(string face) => Change(ref curFace, face);

    public void ChangeHair(string hair) => Change(ref curHair, hair);

    public void ChangeOutfit(string outfit)
    {
        if (components?.GetOutfitComposite(outfit) is not { } composite)
            return;
        curPosture = composite.Posture.Length > 0 ? composite.Posture : components.defaultPosture;
        Change(ref curOutfit, outfit);
    }

    public void ChangeAccessory(UserImagePart part, string id)
    {
        curAccessory[part.ToString()] = id;
        MarkDirty();
    }

    public void ShowSilhouette() => SwitchSilhouette(true);

    public void CloseSilhouette() => SwitchSilhouette(false);

    public void OpenEffects() => SwitchEffects(true);

    public void CloseEffects() => SwitchEffects(false);

    /// <summary>The old look stays until all pieces of the new one are read.</summary>
    protected override void OnLateUpdate()
    {
        if (isDrawItemsDirty && (waitedFrames++ == MostFramesToWait || waitingLoadSprites.TrueForAll(static sprite => sprite?.Texture.IsReady != false)))
            RefreshViewInternal();
    }

    private void Change(ref string part, string value)
    {
        if (value.Length == 0)
            return;
        part = value;
        MarkDirty();
    }

    private void MarkDirty()
    {
        isDrawItemsDirty = true;
        waitedFrames = 0;
        drawList = GetDrawList();
        waitingLoadSprites = [.. drawList.Where(piece => !comSprites.ContainsKey(piece.Name)).Select(LoadSprite)];
    }

    private List<(UserImagePart Part, string Name)> GetDrawList()
    {
        if (components is not { } parts)
            return [];
        List<(UserImagePart, string)> list = [];
        Add(UserImagePart.AppearanceFace, parts.GetFaceSpriteList(curRace, curFace));
        Add(UserImagePart.AppearanceBody, parts.GetBodySpriteList(curRace, curPosture));
        Add(UserImagePart.AppearanceHair, parts.GetHairSpriteList(curHair));
        Add(UserImagePart.Outfit, parts.GetOutfitSpriteList(curOutfit));
        foreach (var part in UserImageManager.AccessoryParts)
            // "AccessoryHead" is "head" in the pieces' names.
            Add(part, parts.GetAccessorySpriteList(part.ToString()["Accessory".Length..].ToLowerInvariant(), curAccessory.GetValueOrDefault(part.ToString(), "")));
        return list;

        void Add(UserImagePart part, List<string> names) => list.AddRange(names.Select(name => (part, name)));
    }

    private Sprite? LoadSprite((UserImagePart Part, string Name) piece) =>
        ResourcesAsset.Load<Sprite>($"UserImage/{curModel}/{ResourcesRoute.GetModelExtensionPath(piece.Part)}/{piece.Name}");

    private void RefreshViewInternal()
    {
        isDrawItemsDirty = false;
        waitingLoadSprites = [];
        foreach (var (name, sprite) in comSprites.ToList())
            if (!drawList.Exists(piece => piece.Name == name))
            {
                comSprites.Remove(name);
                if (sprite.Alive())
                    sprite.Object.Destroy();
            }
        foreach (var piece in drawList)
            if (!comSprites.ContainsKey(piece.Name))
            {
                var index = components!.GetSpriteIndex(piece.Name);
                var depth = components.GetSortingOrder(index) * -OrderDepth;
                var item = new SceneObject(piece.Name, root) { LocalPosition = components.GetLocalPosition(index) with { Z = depth } };
                (comSprites[piece.Name] = item.Add<SpriteRenderer>()).Sprite = LoadSprite(piece);
            }
        ApplyLayer();
    }

    private void SwitchSilhouette(bool isOn)
    {
        isSilhouetteMode = isOn;
        TamberEventManager.Raise(isOn ? SilhouetteCameraControl.OpenEvent : SilhouetteCameraControl.CloseEvent);
        ApplyLayer();
    }

    private void ApplyLayer()
    {
        Object.SetLayerRecursively(LayerMaskUtil.LayerCharacter);
        if (isSilhouetteMode)
            root.SetLayerRecursively(LayerMaskUtil.LayerCharacterSilhouette);
    }

    private void SwitchEffects(bool isOn)
    {
        FrontEffectRootTrans?.SetActive(isOn);
        BackEffectRootTrans?.SetActive(isOn);
    }
}
