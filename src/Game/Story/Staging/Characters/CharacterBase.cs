using Quorvel;
using Quorvel.CoreUtil;
using Quorvel.UserData;

/// <summary>A character on the stage. Faces right, and left when its scale is mirrored.</summary>
public abstract class CharacterBase : Component
{
    /// <summary>Stands in for whoever has no figure: moves and speaks unseen.</summary>
    public const string EmptyCharacter = "EmptyCharacter";

    [Field] private SceneObject? root, FrontEffectRootTrans, BackEffectRootTrans;

    /// <summary>Keeps the pieces together when characters overlap, and fades them as one.</summary>
    [Field] private SortingGroup? group;

    private bool isSilhouetteMode;

    /// <summary>Of the appearance that it shows, not of who speaks with it.</summary>
    public string CharName { get; protected set; } = "";

    /// <summary>What "default" means for this character.</summary>
    public string DefaultEmotion { get; protected set; } = CommandConstants.LOW_DEFAULT;

    public bool IsSilhouetteMode => isSilhouetteMode && ActiveAndEnabled;

    /// <summary>0 to 1.</summary>
    public float Alpha
    {
        get => group.Alive() ? group.Alpha : 0;
        set => group?.Alpha = value;
    }

    public abstract string CurEmotion { get; }

    /// <summary>What the character is doing, such as telephoning.</summary>
    public abstract CharacterState State { get; set; }

    /// <summary>Parent of all pieces.</summary>
    protected SceneObject Root => root ?? Object;

    /// <summary>Null when the character has no figure.</summary>
    public static CharacterBase? CreateView(string code, string charName, SceneObject? parent)
    {
        if (charName == EmptyCharacter)
            return CreateEmptyView(parent);
        return ResourcesAsset.Load<StoryConfig>(ResourcesRoute.StoryConfig(code))?._statefulCharacters.Contains(charName) == true
            ? CharacterStateful.CreateView(charName, parent, code)
            : CharacterStatic.CreateView(charName, LegacyCharacterConfigSettings.LoadComponents(code, charName), parent);
    }

    /// <summary>One more of the same, in the look that the reader saved.</summary>
    public static CharacterBase? CreateView(string code, CharacterBase? toClone, SceneObject? parent) => toClone switch
    {
        CharacterStatic => StoryDisplayManager.Instance.CharManager.LoadCharacterByAppearData(toClone.CharName, parent),
        CharacterStateful stateful => CharacterStateful.CreateView(stateful, parent, code),
        _ => null,
    };

    public static CharacterBase? CreateEmptyView(SceneObject? parent) => CharacterStatic.CreateEmptyCharacter(parent);

    public void ChangeDefaultEmotion(string emotion) => DefaultEmotion = emotion;

    public void OpenEffects() => SwitchEffects(true);

    public void CloseEffects() => SwitchEffects(false);

    /// <param name="vfxType">"Front" or "Back".</param>
    public SceneObject? GetEffectTransform(string vfxType)
    {
        switch (vfxType)
        {
            case CommandConstants.BACK:
                return BackEffectRootTrans;
            case CommandConstants.FRONT:
                return FrontEffectRootTrans;
            default:
                LogUtil.Error("[CharacterEffect] Error Effect Type: " + vfxType);
                return FrontEffectRootTrans;
        }
    }

    /// <summary>Only its outline shows, as someone the reader doesn't know yet.</summary>
    public void ShowSilhouette()
    {
        isSilhouetteMode = true;
        Object.SetActive(true);
        ApplySilhouetteMode();
    }

    public void TurnOffSilhouette()
    {
        isSilhouetteMode = false;
        ApplySilhouetteMode();
    }

    public void SetInvisible() => Object.SetActive(false);

    public void ShowNormal() => Object.SetActive(true);

    /// <summary>Null when its look never changes.</summary>
    public abstract AppearanceData? GetCharacterDataAsClosetData();

    public abstract bool IsWearing(string clothes);

    /// <summary>The background changes, and all are hidden.</summary>
    public virtual void PassScene() { }

    // What is empty or null stays as it is.

    public abstract void ChangeEmotion(string? emotion);

    public abstract void ChangeEmotionWithAnimation(string? emotion);

    public abstract void ChangeLook(CharacterBase character);

    public abstract void ChangeRace(string? race);

    public abstract void ChangeHair(string? hair);

    public abstract void ChangeOutfit(string? outfit);

    public abstract void ChangeItem(string? item);

    /// <param name="accessory">"ear_gold", or "ear_None" to take off what is there.</param>
    public void ChangeAccessory(string accessory) => ChangeAccessories([accessory]);

    public abstract void ChangeAccessories(IReadOnlyCollection<string> accessories);

    protected override void OnEnable() => ApplySilhouetteMode();

    protected override void OnDisable()
    {
        if (isSilhouetteMode)
            TurnOffSilhouette();
    }

    protected void ApplyLayer() =>
        Root.SetLayerRecursively(isSilhouetteMode ? LayerMaskUtil.LayerCharacterSilhouette : LayerMaskUtil.LayerCharacter);

    private void ApplySilhouetteMode()
    {
        // Characters also stand in views outside of stories.
        if (StoryDisplayManager.IsInstanceExist)
            StoryDisplayManager.Instance.CharManager.CheckSilhouetteModeSwitch();
        ApplyLayer();
    }

    private void SwitchEffects(bool on)
    {
        FrontEffectRootTrans?.SetActive(on);
        BackEffectRootTrans?.SetActive(on);
    }
}
