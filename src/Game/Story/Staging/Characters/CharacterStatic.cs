using System.Collections;
using Quorvel;
using Quorvel.UserData;

/// <summary>A character put together from pieces: skin, face, hair, clothes. Changes show when the frame is drawn.</summary>
public sealed class CharacterStatic : CharacterBase
{
    private const string Template = "Stories/CharacterTemplate";

    /// <summary>Units between two neighbouring pieces.</summary>
    private const float OrderDepth = 0.25f;

    /// <summary>A tenth of a second: then the frame waits instead.</summary>
    private const int MostFramesToWait = 6;

    private const float SecondsToKeepPictures = 15;

    private readonly Dictionary<string, SpriteRenderer> comSprites = [];

    /// <summary>New pieces, for which the old look stays until they are read.</summary>
    private List<Sprite?> waitingLoadSprites = [];

    private int waitedFrames;
    private List<string> curAccessory = [];
    private CharacterComponents? components;
    private string curRace = "", curEmotion = "", curPosture = "", curHair = "", curItem = "", curOutfit = "";
    private string curCoat = "", curTrousers = "", curSuit = "", curDress = "", curShoes = "";
    private bool isDrawItemsDirty = true, wasSeen;
    private Routine? emotionChange;
    private Tween? emotionTweener, absence;

    public override string CurEmotion => curEmotion;

    public override CharacterState State { get; set; }

    private static StoryDirector Director => StoryDirector.Instance;

    /// <summary>In its usual look. Null without a catalogue.</summary>
    public static CharacterStatic? CreateView(string charName, CharacterComponents? components, SceneObject? parent)
    {
        if (components is null || Create(charName, parent) is not { } character)
            return null;
        character.components = components;
        character.TakeUsualLook();
        return character;
    }

    public static CharacterStatic? CreateView(string charName, SceneObject? parent, string code) =>
        CreateView(charName, LegacyCharacterConfigSettings.LoadComponents(code, charName), parent);

    /// <summary>One more of the same, where it stands and as it looks now.</summary>
    public static CharacterStatic? CreateView(CharacterStatic toClone, SceneObject? parent, string code)
    {
        if (CreateView(toClone.CharName, toClone.components, parent) is not { } copy)
            return null;
        copy.Object.LocalPosition = toClone.Object.LocalPosition;
        (copy.curRace, copy.curEmotion, copy.curPosture, copy.curHair) = (toClone.curRace, toClone.curEmotion, toClone.curPosture, toClone.curHair);
        (copy.curOutfit, copy.curCoat, copy.curTrousers, copy.curSuit) = (toClone.curOutfit, toClone.curCoat, toClone.curTrousers, toClone.curSuit);
        (copy.curDress, copy.curShoes, copy.curItem, copy.curAccessory) = (toClone.curDress, toClone.curShoes, toClone.curItem, [.. toClone.curAccessory]);
        return copy;
    }

    /// <param name="charName">Whom it stands in for.</param>
    public static CharacterStatic? CreateEmptyCharacter(SceneObject? parent, string charName = EmptyCharacter) => Create(charName, parent);

    public override AppearanceData GetCharacterDataAsClosetData() => new()
    {
        CharacterName = CharName,
        CurFace = curRace,
        CurHair = curHair,
        CurOutfit = curOutfit,
        CurAttach = curItem,
        // Whoever keeps this record must not see later changes.
        CurAccessory = [.. curAccessory],
    };

    public override bool IsWearing(string clothes) => curOutfit == clothes;

    public override void ChangeRace(string? race) => Change(ref curRace, race);

    public override void ChangeHair(string? hair) => Change(ref curHair, hair);

    public override void ChangeItem(string? item) => Change(ref curItem, item);

    /// <summary>An outfit that the character doesn't have changes nothing.</summary>
    public override void ChangeOutfit(string? outfit)
    {
        if (string.IsNullOrEmpty(outfit) || components?.GetOutfitComposite(outfit) is not { } composite)
            return;
        PutOn(composite);
        MarkDirty();
    }

    public override void ChangeAccessories(IReadOnlyCollection<string> accessories)
    {
        foreach (var accessory in accessories)
        {
            if (accessory.IndexOf('_') is not (> 0 and var end))
                continue;
            var part = accessory[..(end + 1)];
            if (curAccessory.FindIndex(worn => worn.StartsWith(part, StringComparison.Ordinal)) is >= 0 and var index)
                curAccessory.RemoveAt(index);
            if (accessory[(end + 1)..] != CommandConstants.NONE)
                curAccessory.Add(accessory);
            MarkDirty();
        }
    }

    public override void ChangeLook(CharacterBase character)
    {
        if (character is not CharacterStatic other)
        {
            LogUtil.Error("[CharacterStatic] **character** is expected to be **CharacterStatic**");
            return;
        }
        (curHair, curRace) = (other.curHair, other.curRace);
        if (components?.GetOutfitComposite(other.curOutfit) is { } composite)
            PutOn(composite);
        curAccessory = [.. other.curAccessory];
        MarkDirty();
    }

    public override void ChangeEmotion(string? emotion)
    {
        if (string.IsNullOrEmpty(emotion))
            return;
        StopRoutine(emotionChange);
        emotionTweener?.Kill();
        SwitchEmotionEffect(curEmotion, on: false);
        curEmotion = Resolve(emotion);
        SwitchEmotionEffect(curEmotion, on: true);
        MarkDirty();
    }

    /// <summary>The new face comes in over the old one. Nothing happens while the character is away.</summary>
    public override void ChangeEmotionWithAnimation(string? emotion)
    {
        if (string.IsNullOrEmpty(emotion) || !Object.ActiveInHierarchy)
            return;
        StopRoutine(emotionChange);
        emotionChange = StartRoutine(CrossFadeTo(Resolve(emotion)));
    }

    /// <summary>Who doesn't soon come into the new scene puts its pictures away, some 20 MB, and reads them again on its next entrance.</summary>
    public override void PassScene()
    {
        wasSeen = false;
        absence?.Kill();
        absence = Tweens.Call(SecondsToKeepPictures, () =>
        {
            if (!wasSeen)
                PutPicturesAway();
        }).OwnedBy(this);
    }

    protected override void OnEnable()
    {
        wasSeen = true;
        base.OnEnable();
    }

    protected override void OnLateUpdate()
    {
        if (!isDrawItemsDirty)
            return;
        if (waitedFrames == 0)
            waitingLoadSprites = GetDrawList().FindAll(name => !comSprites.ContainsKey(name)).ConvertAll(LoadSprite);
        if (waitedFrames++ == MostFramesToWait || waitingLoadSprites.TrueForAll(static sprite => sprite?.Texture.IsReady != false))
            RefreshView();
    }

    private static CharacterStatic? Create(string charName, SceneObject? parent)
    {
        if (ResourcesAsset.Load<CharacterStatic>(Template)?.Instantiate(parent) is not { } character)
            return null;
        character.Object.Name = $"Character ({charName})";
        character.CharName = charName;
        return character;
    }

    private void TakeUsualLook()
    {
        var parts = components!;
        (curRace, curHair) = MatchOthers(parts.defaultRace, parts.defaultHair);
        curEmotion = DefaultEmotion = parts.defaultEmotion;
        curPosture = parts.defaultPosture;
        (curCoat, curTrousers, curSuit) = (parts.defaultCoat, parts.defaultTrousers, parts.defaultSuit);
        (curDress, curShoes, curItem) = (parts.defaultDress, parts.defaultShoes, parts.defaultItem);
        curAccessory = [.. parts.defaultAccessoryArray];
        if (parts.defaultOutfit.Length == 0)
            return;
        var outfit = parts.GetOutfitComposite(parts.defaultOutfit);
        CustomDebugControl.Assert(outfit is not null, CharName + "人物的.cfg 文件中，Outfits没有填好");
        if (outfit is not null)
            PutOn(outfit);
    }

    /// <summary>Relatives look like the character whose face the reader chose, and like themselves until then.</summary>
    private (string Race, string Hair) MatchOthers(string race, string hair)
    {
        var progress = Director.SDM;
        if (CharacterTools.MatchColour(CharName, out var fromName) && progress.TryGetCharacterRace(fromName, out var colour))
        {
            (race, hair) = (colour, CharacterTools.MatchColourDefaultHair(colour));
            if (fromName == CommandConstants.MC)
                progress.SetSameCharacterCustomName(CharName, fromName);
            else
                progress.SetFirstNameCustom(CharName, fromName);
        }
        if (CharName == CommandConstants.MC || Director.StoryConfig is not { } config || !progress.TryGetCharacterRace(CommandConstants.MC, out var ofMC))
            return (race, hair);
        if (CharacterTools.MatchName(CharName, config.SamplesToMatchMC))
            return (ofMC, hair);
        return CharacterTools.MatchName(CharName, config.RaceAndHairToMatchMC) ? (ofMC, CharacterTools.MatchColourDefaultHair(ofMC)) : (race, hair);
    }

    private void PutOn(OutfitComposite outfit)
    {
        (curOutfit, curCoat, curTrousers, curSuit) = (outfit.Outfit, outfit.Coat, outfit.Trousers, outfit.Suit);
        (curDress, curShoes, curItem) = (outfit.Dress, outfit.Shoes, outfit.Item);
        curPosture = outfit.Posture.Length > 0 ? outfit.Posture : components!.defaultPosture;
    }

    private void Change(ref string part, string? value)
    {
        if (string.IsNullOrEmpty(value))
            return;
        part = value;
        MarkDirty();
    }

    private void PutPicturesAway()
    {
        emotionTweener?.Kill();
        foreach (var piece in comSprites.Values)
            piece.Object.Destroy();
        comSprites.Clear();
        MarkDirty();
    }

    private void MarkDirty()
    {
        isDrawItemsDirty = true;
        waitedFrames = 0;
    }

    private string Resolve(string emotion) => emotion == CommandConstants.LOW_DEFAULT ? DefaultEmotion : emotion;

    private List<string> GetDrawList() => components is not { } parts ? [] :
    [
        .. parts.GetFaceSpriteList(curRace, curEmotion),
        .. parts.GetBodySpriteList(curRace, curPosture),
        .. parts.GetHairSpriteList(curHair),
        .. parts.GetCoatSpriteList(curCoat),
        .. parts.GetTrousersSpriteList(curTrousers),
        .. parts.GetSuitSpriteList(curSuit),
        .. parts.GetDressSpriteList(curDress),
        .. parts.GetShoesSpriteList(curShoes),
        .. parts.GetItemSpriteList(curItem, curRace),
        .. parts.GetAccessoryArraySpriteList(curAccessory),
    ];

    private void RefreshView()
    {
        isDrawItemsDirty = false;
        waitingLoadSprites.Clear();
        var drawList = GetDrawList();
        foreach (var (name, renderer) in comSprites)
            if (!drawList.Contains(name) || !renderer.Alive())
            {
                comSprites.Remove(name);
                if (renderer.Alive())
                    renderer.Object.Destroy();
            }
        foreach (var name in drawList)
            if (!comSprites.ContainsKey(name))
                comSprites[name] = AddSprite(name);
        ApplyLayer();
    }

    private SpriteRenderer AddSprite(string name)
    {
        var index = components!.GetSpriteIndex(name);
        var piece = new SceneObject(name, Root)
        {
            LocalPosition = components.GetLocalPosition(index) with { Z = components.GetSortingOrder(index) * -OrderDepth },
        };
        var renderer = piece.Add<SpriteRenderer>();
        renderer.Sprite = LoadSprite(name);
        return renderer;
    }

    // Its folder bears the atlas' name without the first three letters.
    private Sprite? LoadSprite(string name) =>
        ResourcesAsset.Load<Sprite>(ResourcesRoute.CharSprite(string.Concat(components!.atlasName.Skip(3)), name));

    private IEnumerator CrossFadeTo(string emotion)
    {
        if (curEmotion == emotion || components is null)
            yield break;
        if (components.GetFaceSpriteList(curRace, emotion).Count == 0)
        {
            CustomDebugControl.LogError($"[Script] 人物{CharName} 没有表情 **{emotion}**");
            yield break;
        }
        if (emotionTweener is not null)
        {
            emotionTweener.Kill();
            yield return Wait.NextFrame;
        }

        var oldFaces = components.GetFaceSpriteList(curRace, curEmotion).FindAll(comSprites.ContainsKey);
        var leaving = oldFaces.ConvertAll(name => comSprites[name]);
        SwitchEmotionEffect(curEmotion, on: false);
        curEmotion = emotion;
        // The old face stays until the new one covers it.
        oldFaces.ForEach(name => comSprites.Remove(name));
        RefreshView();
        // Who has just come may have no face yet: over nothing, the new one would let through what lies behind it.
        if (leaving.Count > 0)
            emotionTweener = Fade(leaving, components.GetFaceSpriteList(curRace, emotion).ConvertAll(name => comSprites[name]));
        SwitchEmotionEffect(emotion, on: true);
    }

    private Tween Fade(List<SpriteRenderer> leaving, List<SpriteRenderer> coming)
    {
        var settings = GlobalSettings.Current;
        var fade = new Sequence();
        var back = coming.Max(static face => face.Object.LocalPosition.Z) + OrderDepth / 2;
        foreach (var face in leaving)
            face.Object.LocalPosition = face.Object.LocalPosition with { Z = back };
        foreach (var face in coming)
        {
            face.Alpha = 0;
            fade.Join(face.FadeTo(1, settings.emotionSwitchDuration).Ease(settings.emotionSwitchCurve));
        }
        return fade.OwnedBy(this).OnKill(() =>
        {
            emotionTweener = null;
            foreach (var face in coming)
                face.Alpha = 1;
            foreach (var face in leaving)
                face.Object.Destroy();
        });
    }

    private void SwitchEmotionEffect(string emotion, bool on)
    {
        if (Director.StoryConfig is not { } config || !config.EffectEmotionList.Any(entry =>
            entry.emotionList.Contains(emotion) && Director.SDM.GetGenderCharacterName(entry.characterName) == CharName))
            return;
        if (on)
            StoryDisplayManager.Instance.EffectManager.PlayEmotionEffect(CharName, emotion);
        else
            StoryDisplayManager.Instance.EffectManager.RemoveEmotionEffect(CharName, emotion);
    }
}
