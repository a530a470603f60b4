using System.Numerics;
using Quorvel;
using Quorvel.UserData;

/// <summary>
/// The characters on stage and what they wear. Made anew by the display facade for each story scene. How speakers move is up to the
/// context of the present mode.
/// </summary>
public partial class CharacterDisplayManager
{
    private readonly CharacterCache characterCache = new();
    private CharacterDisplayContextBase? curContext;

    public CharacterStorage CharacterStorage { get; } = new();

    public bool CharacterMoveOver => curContext?.IsMoveOver ?? true;

    private static StoryDirector Director => StoryDirector.Instance;

    /// <summary>Nothing has to be prepared.</summary>
    public virtual void Init() { }

    // The context counts as long as it is held, even in the frame in which it was replaced: its way out is still to come.

    /// <summary>Makes the context the current one at once; the answer is its way in.</summary>
    public Tween OnEnterContext(CharacterDisplayContextBase context, LineComponent line)
    {
        curContext = context;
        return new Sequence().Append(context.OnEnter(line));
    }

    public Tween OnExitContext() => new Sequence().Append(curContext?.OnExit());

    public void OnInstantEnterContext(CharacterDisplayContextBase context, LineComponent line)
    {
        curContext = context;
        context.OnInstantEnter(line);
    }

    public void OnInstantExitContext() => curContext?.OnInstantExit();

    public Tween DOInitDialogue(LineDialogue line, ModelZoom modelZoom) =>
        curContext?.DODialogueCharacterMove(line, modelZoom) ?? new Sequence();

    public Tween DOInitChoiceDialogue(LineGroupChoice group, ModelZoom modelZoom) =>
        curContext?.DOChoiceDialogueCharacterMove(group, modelZoom) ?? new Sequence();

    public Tween DOMoveOutCurChar() => curContext?.DOMoveOutCurChar() ?? new Sequence();

    public void InstantDisplayDialogue(LineDialogue line) => curContext?.InstantDisplayDialogue(line);

    public void StartChangeEmotion(LineDialogue line) => curContext?.StartChangeEmotion(line);

    /// <summary>Only where a letter, a comment or a post takes the stage.</summary>
    public void TryMoveOutCharacter() => (curContext as CharacterDisplayContextWriteLetter)?.TryMoveOutCharacter();

    public void ChangeChangeTVScene(IReadOnlyList<TVCharacter> characters) => (curContext as CharacterDisplayContextTV)?.ChangeChangeTVScene(characters);

    // Who is on stage

    /// <summary>Loads the character if need be, dressed as the reader left it. One that was there keeps its look.</summary>
    public void InitCharacter(string IDName)
    {
        var name = CharacterStorage.TransAppearanceName(IDName);
        if (CharacterStorage.InitCharacter(name) && CharacterStorage.GetCharacterByAppearanceNameWithoutTrans(name) is { } character)
            ChangeCharacterAppearanceUsingClosetData(character, name);
    }

    public void DisplayCharacter(string charName)
    {
        InitCharacter(charName);
        if (Stored(charName) is not { } character)
            return;
        character.TurnOffSilhouette();
        character.OpenEffects();
        Director.ScriptInterpreter.CacheLineManager.ShowCharacterEffect(charName);
        // The character may be back before it was quite gone.
        Tweens.KillTarget(character);
        Tweens.KillTarget(character.Object);
        ShowCharacter(character);
    }

    public void ShowCharacter(CharacterBase character)
    {
        character.Alpha = 1;
        character.Object.SetActive(true);
    }

    public void HideCharacter(CharacterBase character)
    {
        character.Alpha = 0;
        character.Object.SetActive(false);
    }

    public virtual void InstantHideAllCharacters()
    {
        CharacterStorage.Clean();
        foreach (var character in CharacterStorage.GetAllCharacters())
            character.Object.SetActive(false);
        curContext?.ResetLocalCharacterRecords();
    }

    /// <summary>For something else to see, such as an effect or a question. A broadcast goes on behind it.</summary>
    public void ClearStage()
    {
        if (curContext?.KeepsPeople != true)
            InstantHideAllCharacters();
    }

    public void PassScene() => CharacterStorage.GetAllCharacters().ForEach(static character => character.PassScene());

    /// <summary>From invisible to visible.</summary>
    public Tween FadeInChar(CharacterBase? character, float duration) => Fade(character, 0, 1, duration);

    /// <summary>The character is hidden at the end.</summary>
    public Tween DOFadeOutChar(CharacterBase? character, float duration) =>
        Fade(character, 1, 0, duration).OnComplete(() => character?.Object.SetActive(false));

    public Tween FadeOutChar(string charName, float duration) => DOFadeOutChar(Stored(charName), duration);

    public void CentralizeCharacterPosition(CharacterBase character) =>
        character.Object.LocalPosition = character.Object.LocalPosition with { X = 0 };

    public void TurnLeftCurChar(string charName) => Turn(Stored(charName), -1);

    public void TurnRightCurChar(string charName) => Turn(Stored(charName), 1);

    /// <summary>Where effects at this position ("Front", "Back") of the character go; null when it isn't loaded.</summary>
    public SceneObject? GetCharacterEffectTransform(string charName, string position) =>
        CharacterStorage.GetCharacterByIDName(charName)?.GetEffectTransform(position);

    /// <summary>Tells the camera of the silhouettes whether there are any.</summary>
    public void CheckSilhouetteModeSwitch() =>
        TamberEventManager.Raise(CharacterStorage.IsAnyInSilhouetteMode ? SilhouetteCameraControl.OpenEvent : SilhouetteCameraControl.CloseEvent);

    /// <summary>From now on the character speaks with the other one's body.</summary>
    public virtual void ChangeBody(string charName, string bodyName)
    {
        InitCharacter(charName);
        InitCharacter(bodyName);
        CharacterStorage.ChangeAppearancePointer(charName, bodyName);
        curContext?.OnBodyChanged();
    }

    public virtual void ChangeDefaultEmotion(string charName, string emotion)
    {
        InitCharacter(charName);
        CharacterStorage.GetCharacterByIDName(charName)?.ChangeDefaultEmotion(emotion);
    }

    /// <summary>Forgets every character whose name contains this one.</summary>
    public virtual void ClearCharacter(string charName) => CharacterStorage.ClearCharacter(charName);

    // What they wear

    /// <summary>Asks the main character, whoever is on stage.</summary>
    public virtual bool IsWearing(string clothes)
    {
        InitCharacter(CommandConstants.MC);
        return Stored(CommandConstants.MC)?.IsWearing(clothes) ?? false;
    }

    public virtual AppearanceData? GetAppearanceData(string charName) => Stored(charName)?.GetCharacterDataAsClosetData();

    public bool ContainsAppearanceData(string charName) => CharacterStorage.ContainsCharacterByAppearanceName(charName);

    /// <summary>Also for a character that isn't on stage: as the reader left it, else in its usual look. Null without a figure.</summary>
    public AppearanceData? GetCurrentAppearanceData(string IDName, bool initIfNotExists)
    {
        if (CharacterStorage.GetCharacterByAppearanceName(IDName, initIfNotExists) is { } character)
            return character.GetCharacterDataAsClosetData();
        var name = CharacterStorage.TransAppearanceName(IDName);
        if (Director.SDM.TryGetCurClosetData(name, out var saved))
            return new AppearanceData(name, saved.CurRace, saved.CurHair, saved.CurOutfit, saved.CurAttach, null, [.. saved.CurAccessories]);
        return LegacyCharacterConfigSettings.LoadComponents(Director.StoryCode, name) is { } usual
            ? new AppearanceData(name, usual.defaultRace, usual.defaultHair, usual.defaultOutfit, usual.defaultItem, null, [.. usual.defaultAccessoryArray])
            : null;
    }

    /// <summary>The faces that the character's art has to choose from.</summary>
    public virtual IReadOnlyList<string> GetFaces(string charName) =>
        LegacyCharacterConfigSettings.LoadComponents(Director.StoryCode, charName)?.GetFaceList() ?? [];

    /// <summary>A figure of its own for another place, in the look that the reader saved.</summary>
    public CharacterBase? LoadCharacterByAppearData(string IDName, SceneObject? parent)
    {
        var character = CharacterStorage.LoadCharacter(IDName, parent);
        if (character is not null)
            ChangeCharacterAppearanceUsingClosetData(character, Director.SDM.GetGenderCharacterName(IDName));
        return character;
    }

    public void ChangeCharacterAppearanceUsingClosetData(CharacterBase character, string charName)
    {
        if (Director.SDM.TryGetCurClosetData(charName, out var saved))
            ChangeWholeBodyAppearance(character, saved.CurHair, saved.CurRace, saved.CurOutfit, saved.CurAttach, null, saved.CurAccessories);
    }

    /// <summary>Every character dresses when it is loaded.</summary>
    public virtual void InitCharacterAppearanceUsingClosetData() { }

    /// <summary>In the look that the reader saved, if the character is loaded.</summary>
    /// <param name="appearanceName">With the chosen gender.</param>
    public void DressAgain(string appearanceName)
    {
        if (CharacterStorage.GetAllCharacters().Find(character => character.CharName == appearanceName) is { } character)
            ChangeCharacterAppearanceUsingClosetData(character, appearanceName);
    }

    /// <summary>What is empty or null stays as it is.</summary>
    public void ChangeWholeBodyAppearance(CharacterBase character, string? hairFile, string? faceFile, string? outfitFile, string? attachFile,
        string? emotionFile, IReadOnlyCollection<string> accessoryFile)
    {
        character.ChangeHair(hairFile);
        character.ChangeRace(faceFile);
        character.ChangeOutfit(outfitFile);
        character.ChangeItem(attachFile);
        character.ChangeEmotion(emotionFile);
        character.ChangeAccessories(accessoryFile);
    }

    public virtual void InstantChangeAppearance(AppearanceData appearance)
    {
        InitCharacter(appearance.CharacterName);
        foreach (var character in FiguresOf(appearance.CharacterName))
            ChangeWholeBodyAppearance(character, appearance.CurHair, appearance.CurFace, appearance.CurOutfit, appearance.CurAttach,
                appearance.CurEmotion, appearance.CurAccessory);
    }

    /// <summary>Puts on what the reader chose at the tag, in this chapter or an earlier one.</summary>
    public virtual void InstantChangeAppearanceByTag(string charName, string tag)
    {
        InitCharacter(charName);
        if (PlayerDataManager.Instance.FindNearChoiceOptionRecursively(Director.StoryCode, Director.ChapterIndex, tag) is not { } chosen)
            return;
        foreach (var character in FiguresOf(charName))
            ChangeWholeBodyAppearance(character, chosen.Hair, chosen.Race, chosen.Outfit, "", "", chosen.Accessories);
    }

    // A look that is shown and taken back

    /// <summary>Keeps the character's present look, to return to it.</summary>
    public virtual void CacheAppearance(string charName)
    {
        InitCharacter(charName);
        characterCache.CacheCharacter(charName, Stored(charName));
    }

    public void DisplayShowAppearance(LineShowAppearance line)
    {
        InitCharacter(line.CharName);
        if (Stored(line.CharName) is not { } character)
            return;
        ShowCharacter(character);
        character.ChangeEmotion(character.DefaultEmotion);
        CentralizeCharacterPosition(character);
        Turn(character, line.NeedReverseCharacter() ? -1 : 1);
        var look = line.Look;
        ChangeWholeBodyAppearance(character, look.HairFile, look.FaceFile, look.OutfitFile, look.AttachFile, look.EmotionFile, look.AccessoryFiles);
    }

    public virtual void RevertCachedAppearance(string charName)
    {
        if (characterCache.GetCachedCharacter(charName) is not { } earlier)
            return;
        if (Stored(charName) is { } shown)
            earlier.Object.LocalPosition = shown.Object.LocalPosition;
        CharacterStorage.SetCharacterByAppearanceName(charName, earlier);
    }

    private static void Turn(CharacterBase? character, int scale) => character?.Object.LocalScale = new Vector2(scale, 1);

    private static Tween Fade(CharacterBase? character, float from, float to, float duration)
    {
        if (character is null)
            return new Sequence();
        character.Alpha = from;
        return Tween.Float(() => character.Alpha, value => character.Alpha = value, to, duration).For(character);
    }

    /// <summary>The one for the stage, and during a video call also the one in the picture.</summary>
    private IEnumerable<CharacterBase> FiguresOf(string charName) =>
        new[] { Stored(charName), (curContext as CharacterDisplayContextVideoCall)?.HalfOf(charName) }.OfType<CharacterBase>();

    private CharacterBase? Stored(string charName) => CharacterStorage.GetCharacterByAppearanceName(charName, initIfNotExists: true);
}
