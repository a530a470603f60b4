using System.Numerics;
using Quorvel;
using Quorvel.CoreUtil;
using Quorvel.Effect;
using Quorvel.Scene;

/// <summary>
/// The effects of a story: over the scene or the whole screen, at characters, clips and animated backgrounds. Kept by name, so that later
/// lines can restart, change or remove them. They live in the story scene and go with it.
/// </summary>
public sealed class StoryEffectManager
{
    /// <summary>How far in front of the scene effects for the whole screen hang at their camera.</summary>
    private const float ScreenEffectZ = 50;

    private const string Front = "Front";
    private const string OutState = "out";
    private const float ChangeSeconds = 0.2f;

    // One whose object has gone counts as absent.
    private readonly Dictionary<string, SceneObject> effects = [];
    private readonly Dictionary<string, SceneObject> stateEffects = [];
    private readonly Dictionary<string, Tween> timers = [];
    private AnimBackgroundPlayer? animBackground;
    private CGPlayer? clip;

    private static string StoryCode => StoryDirector.Instance.StoryCode;

    private static CharacterDisplayManager Characters => StoryDisplayManager.Instance.CharManager;

    /// <summary>The names of all effects in place.</summary>
    public IEnumerable<string> PlacedEffects => effects.Where(entry => entry.Value.Alive()).Select(entry => entry.Key);

    /// <summary>One that is there already starts anew.</summary>
    public void AddEffect(LineEffect line, Action? onDone)
    {
        PlayCharacterEffect(line);
        if (timers.Remove(line.FixedEffectName, out var earlier))
            earlier.Kill();
        if (line.DurationForAutoDelete > 0)
            timers[line.FixedEffectName] = Tweens.Call(line.DurationForAutoDelete, () => RemoveEffect(line)).OwnedBy(effects[line.FixedEffectName]);
        onDone?.Invoke();
    }

    /// <summary>The character must be on stage.</summary>
    public void PlayCharacterEffect(LineEffect line)
    {
        if (IsNewEffect(line.FixedEffectName))
            effects[line.FixedEffectName] = LoadEffect(line);
        else
            Restart(effects[line.FixedEffectName]);
    }

    public bool IsNewEffect(string name) => !effects.GetValueOrDefault(name).Alive();

    public void RemoveEffect(LineEffect line)
    {
        if (timers.Remove(line.FixedEffectName, out var timer))
            timer.Kill();
        if (!effects.TryGetValue(line.FixedEffectName, out var effect) || !effect.Alive() || GoesByItself(line.FixedEffectName, effect))
            return;
        effects.Remove(line.FixedEffectName);
        if (effect.Get<Animator>() is not { } animator)
        {
            effect.Destroy();
            return;
        }
        // Forgotten from now on: the same effect can be added again while this one fades.
        animator.Play(OutState);
        Tweens.Call(GlobalSettings.Current.effectOutTime, effect.Destroy).OwnedBy(effect);
    }

    public void ChangeSceneEffect(LineChangeFxAnim line)
    {
        if (!effects.TryGetValue(line.FXName ?? "", out var effect) || !effect.Alive())
            return;
        if (effect.Get<Animator>() is { } animator)
            animator.CrossFade(line.AnimName ?? "", ChangeSeconds);
        else
            LogUtil.Error($"[ChangeFxAnim] Fx {line.FXName} don't have Animator!");
    }

    public void RemoveAllEffect()
    {
        foreach (var effect in effects.Values.Concat(stateEffects.Values))
            effect.Destroy();
        effects.Clear();
        stateEffects.Clear();
        timers.Clear();
    }

    // Emotions and states of characters

    public static string GetEmotionEffectName(string characterName, string emotionName, string effectPosition) =>
        $"{characterName}_{effectPosition}_{char.ToUpperInvariant(emotionName[0])}{emotionName[1..]}";

    public void PlayEmotionEffect(string characterName, string emotionName)
    {
        var name = GetEmotionEffectName(characterName, emotionName, Front);
        if (IsNewEffect(name))
            effects[name] = PlaceAtCharacter(ResourcesRoute.StoryCharacterVFX(StoryCode, name), characterName, Front);
        else
            Restart(effects[name]);
    }

    public void RemoveEmotionEffect(string characterName, string emotionName)
    {
        var name = GetEmotionEffectName(characterName, emotionName, Front);
        if (!effects.TryGetValue(name, out var effect) || !effect.Alive() || GoesByItself(name, effect))
            return;
        effects.Remove(name);
        effect.Destroy();
    }

    /// <summary>Shows what the line's speaker is doing, such as telephoning.</summary>
    public void ShowCharacterState(LineDialogue line)
    {
        if (line.CharacterState == CharacterState.None)
        {
            HideStateEffect(line.IDName);
            return;
        }
        if (StoryDirector.Instance.StoryConfig?.IgnoreCheckCharacter.Contains(line.IDName) == true)
            return;
        var name = GetStateEffectName(line.IDName, line.CharacterState);
        if (!stateEffects.GetValueOrDefault(name).Alive())
            stateEffects[name] = PlaceAtCharacter(ResourcesRoute.StoryCharacterStateVFX($"State_{Front}_{line.CharacterState}"), line.IDName, Front);
        var effect = stateEffects[name];
        // Signs must not be mirrored with a character that faces left.
        effect.LocalScale = new Vector2(effect.Parent?.WorldScale.X < 0 ? -1 : 1, 1);
        effect.SetActive(true);
    }

    public void HideStateEffect(string characterName)
    {
        foreach (var (name, effect) in stateEffects)
            if (name.StartsWith(characterName + "_", StringComparison.Ordinal) && effect.Alive())
                effect.SetActive(false);
    }

    /// <summary>The character leaves or turns to something else.</summary>
    public void RemoveStateEffect(string characterName, CharacterState state)
    {
        if (stateEffects.TryGetValue(GetStateEffectName(characterName, state), out var effect) && effect.Alive())
            effect.SetActive(false);
    }

    // Clips and animated backgrounds

    /// <summary>Without the clip the story goes on at once.</summary>
    public void PlayCG(LinePlayCG line)
    {
        var name = StoryDirector.Instance.SexChooseAnim(line.FileName, line.CGType, line.GetCGName(), line.GetCGOtherName());
        if (Load<CGPlayer>(ResourcesRoute.StoryCG(StoryCode, name), StoryScene.CGParent, LayerMaskUtil.LayerCG) is not { } player)
        {
            TamberEventManager.Raise(new CGEndEvent());
            return;
        }
        StopCG();
        clip = player;
        player.Init(line);
    }

    public void StopCG()
    {
        if (clip.Alive())
            clip.Object.Destroy();
        clip = null;
    }

    /// <summary>Without the background the block is read over the usual one.</summary>
    public void AddAnimBackground(LineGroupAnim group, Action? onDone)
    {
        if (LoadAnimBackground(group))
            animBackground!.Open(group, onDone, isInstant: false);
        else
            onDone?.Invoke();
    }

    public void InstantAddAnimBackground(LineGroupAnim group)
    {
        if (LoadAnimBackground(group))
            animBackground!.Open(group, null, isInstant: true);
    }

    public void RemoveAnimBackground(Action? onDone)
    {
        var closing = animBackground;
        animBackground = null;
        if (closing.Alive())
            closing.Close(onDone);
        else
            onDone?.Invoke();
    }

    public void PlayAnimState(string stateName, Action? onDone)
    {
        if (CanPlayState())
            animBackground!.PlayState(stateName, onDone, isInstant: false);
        else
            onDone?.Invoke();
    }

    public void InstantPlayAnimState(string stateName)
    {
        if (CanPlayState())
            animBackground!.PlayState(stateName, null, isInstant: true);
    }

    private static string GetStateEffectName(string characterName, CharacterState state) => $"{characterName}_{state}";

    private SceneObject LoadEffect(LineEffect line)
    {
        var path = line.AssetPath(StoryCode);
        switch (line.EffectType)
        {
            case StoryEffectType.Scene:
                return Place(path, StoryScene.SceneParent, LayerMaskUtil.LayerScene);
            case StoryEffectType.Screen:
            case StoryEffectType.FrontCharScreen:
                var isInFront = line.EffectType == StoryEffectType.FrontCharScreen;
                var camera = isInFront ? StoryScene.FrontCharacterCamera : StoryScene.SceneCamera;
                var effect = Place(path, camera?.Object, isInFront ? LayerMaskUtil.LayerFrontChar : LayerMaskUtil.LayerScene);
                effect.LocalPosition = new Vector3(0, 0, ScreenEffectZ);
                return effect;
            default:
                return PlaceAtCharacter(path, line.CharacterName, line.CharacterEffectPos ?? Front);
        }
    }

    private static SceneObject PlaceAtCharacter(string path, string characterName, string position) =>
        Place(path, Characters.GetCharacterEffectTransform(characterName, position), LayerMaskUtil.LayerCharacterEffect);

    /// <summary>A missing effect leaves an empty object: it shows nothing and can be removed like any other.</summary>
    private static SceneObject Place(string path, SceneObject? parent, int layer)
    {
        var effect = ResourcesAssetHelper.LoadGameObject(path, parent) ?? new SceneObject(path, parent);
        effect.SetLayerRecursively(layer);
        return effect;
    }

    private static T? Load<T>(string path, SceneObject? parent, int layer) where T : Component
    {
        var player = ResourcesAsset.Load<T>(path)?.Instantiate(parent);
        player?.Object.SetLayerRecursively(layer);
        return player;
    }

    private static void Restart(SceneObject effect)
    {
        effect.SetActive(false);
        effect.SetActive(true);
    }

    private static bool GoesByItself(string name, SceneObject effect)
    {
        if (!CommandConstants.PRE_DISABLE_EFFECTS.Contains(name) || effect.GetInChildren<ScriptControlledEffect>(includeInactive: true) is not { } own)
            return false;
        own.PreDisable();
        return true;
    }

    private bool LoadAnimBackground(LineGroupAnim group)
    {
        var name = StoryDirector.Instance.SexChooseAnim(group.Filename, group.AnimType, group.Name, group.Name2);
        var path = ResourcesRoute.AnimBackground(StoryCode, name);
        if (Load<AnimBackgroundPlayer>(path, StoryScene.CharacterParentAnimBG, LayerMaskUtil.LayerCharacter) is not { } loaded)
            return false;
        RemoveAnimBackground(null);
        animBackground = loaded;
        return true;
    }

    private bool CanPlayState()
    {
        if (animBackground.Alive())
            return true;
        CustomDebugControl.LogError("There is no anim background for playing the state");
        return false;
    }
}
