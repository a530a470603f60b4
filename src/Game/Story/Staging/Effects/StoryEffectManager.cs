using System.Numerics;
using Quorvel;
using Quorvel.CoreUtil;
using Quorvel.Scene;

/// <summary>
/// The effects of a story: over the scene or the whole screen, at characters, clips and animated backgrounds. Kept by name, so that later
/// lines can restart, change or remove them. They live in the story scene and go with it.
/// </summary>
public sealed partial class StoryEffectManager
{
    /// <summary>How far in front of the scene effects for the whole screen hang at their camera.</summary>
    private const float SCREEN_EFFECT_Z = 50;

    private const string OutState = "out";
    private const float ChangeSeconds = 0.2f;

    // An effect whose object has gone counts as absent.
    private readonly Dictionary<string, SceneObject> effects = [];
    private readonly Dictionary<string, Tween> timers = [];

    private static string StoryCode => StoryDirector.Instance.StoryCode;

    /// <summary>The names of all effects in place.</summary>
    public IEnumerable<string> PlacedEffects => effects.Where(entry => entry.Value.Alive()).Select(entry => entry.Key);

    /// <summary>An effect that is there already starts anew.</summary>
    public void AddEffect(LineEffect line, Action? onDone)
    {
        PlayCharacterEffect(line);
        CheckDuration(line, onDone);
    }

    public void AddScreenEffect(LineEffect line, Action? onDone) => AddEffect(line, onDone);

    public void AddFrontCharScreenEffect(LineEffect line, Action? onDone) => AddEffect(line, onDone);

    public void AddSceneEffect(LineEffect line, Action? onDone) => AddEffect(line, onDone);

    /// <summary>The character must be on stage.</summary>
    public void PlayCharacterEffect(LineEffect line)
    {
        if (!InitEffect(line))
            RestartEffect(effects[line.FixedEffectName]);
    }

    /// <returns>False when the effect was there already.</returns>
    public bool InitEffect(LineEffect line)
    {
        if (!IsNewEffect(line.FixedEffectName))
            return false;
        LoadNewEffect(line);
        return true;
    }

    public bool IsNewEffect(string name) => !effects.GetValueOrDefault(name).Alive();

    public void RemoveEffect(LineEffect line)
    {
        if (timers.Remove(line.FixedEffectName, out var timer))
            timer.Kill();
        if (!effects.TryGetValue(line.FixedEffectName, out var effect) || !effect.Alive() || GoesByItself(line.FixedEffectName, effect))
            return;
        // Forgotten from now on: the same effect can be added again while this one fades.
        effects.Remove(line.FixedEffectName);
        RemoveEffect(effect);
    }

    /// <summary>Plays its way out, if it has one.</summary>
    public void RemoveEffect(SceneObject effect)
    {
        if (effect.Get<Animator>() is not { } animator)
        {
            effect.Destroy();
            return;
        }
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

    public void LoadNewEffect(LineEffect line) => effects[line.FixedEffectName] =
        line.EffectType is StoryEffectType.Scene or StoryEffectType.Screen or StoryEffectType.FrontCharScreen
            ? GetNewEffect(line.FixedEffectName, line.EffectType)
            : GetNewCharacterEffect(line.CharacterName, line.CharacterEffectPos ?? CommandConstants.FRONT, line.FixedEffectName);

    /// <summary>Over the scene or the whole screen.</summary>
    public SceneObject GetNewEffect(string name, StoryEffectType type)
    {
        var effect = Place(LineEffect.AssetPath(StoryCode, name, type), GetEffectParentTransform(type),
            type == StoryEffectType.FrontCharScreen ? LayerMaskUtil.LayerFrontChar : LayerMaskUtil.LayerScene);
        if (type != StoryEffectType.Scene)
            effect.LocalPosition = new Vector3(0, 0, SCREEN_EFFECT_Z);
        return effect;
    }

    public SceneObject? GetEffectParentTransform(StoryEffectType type) => type switch
    {
        StoryEffectType.Screen => StoryScene.SceneCamera?.Object,
        StoryEffectType.FrontCharScreen => StoryScene.FrontCharacterCamera?.Object,
        _ => StoryScene.SceneParent,
    };

    public void RestartEffect(SceneObject effect)
    {
        effect.SetActive(false);
        effect.SetActive(true);
    }

    /// <summary>Removes the effect later, if the line says so; the story goes on now.</summary>
    public void CheckDuration(LineEffect line, Action? onDone)
    {
        if (timers.Remove(line.FixedEffectName, out var earlier))
            earlier.Kill();
        if (line.DurationForAutoDelete > 0)
            timers[line.FixedEffectName] = Tweens.Call(line.DurationForAutoDelete, () => RemoveEffect(line)).OwnedBy(effects[line.FixedEffectName]);
        onDone?.Invoke();
    }

    /// <summary>A missing effect leaves an empty object: it shows nothing and can be removed like any other.</summary>
    private static SceneObject Place(string path, SceneObject? parent, int layer)
    {
        var effect = ResourcesAssetHelper.LoadGameObject(path, parent) ?? new SceneObject(path, parent);
        effect.SetLayerRecursively(layer);
        return effect;
    }

    private static bool GoesByItself(string name, SceneObject effect)
    {
        if (!CommandConstants.PRE_DISABLE_EFFECTS.Contains(name) || effect.GetInChildren<ScriptControlledEffect>(includeInactive: true) is not { } own)
            return false;
        own.PreDisable();
        return true;
    }
}
