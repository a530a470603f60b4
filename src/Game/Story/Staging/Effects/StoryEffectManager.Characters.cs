/*
 * Places effects at the transforms that characters offer and keeps them in two dictionaries with
 * different lifetimes. Emotion effects share the effects dictionary with those of script lines,
 * and are destroyed when removed unless they have their own way out. State signs lie in
 * stateEffects by figure and state; they are only hidden, so that InitStateEffect can hand them
 * out again, until RemoveAllEffect destroys both kinds. ShowCharacterState runs for a line and
 * either hides the figure's signs or finds, turns and shows one.
 */
using System.Numerics;
using Quorvel.CoreUtil;

// Effects at characters: those of script lines, of emotions, and signs of what somebody is doing.
public sealed partial class StoryEffectManager
{
    private readonly Dictionary<string, SceneObject> stateEffects = [];

    public SceneObject GetNewCharacterEffect(string characterName, string effectPosition, string name) =>
        PlaceAtCharacter(ResourcesRoute.StoryCharacterVFX(StoryCode, name), characterName, effectPosition);

    public SceneObject GetNewEmotionEffect(string characterName, string effectPosition, string name) => GetNewCharacterEffect(characterName, effectPosition, name);

    /// <summary>
    /// Only the first letter is raised: "Ann", "happy" and position "P" give "Ann_P_Happy". The
    /// emotion must have at least one letter, since its first one is read without a check.
    /// </summary>
    public static string GetEmotionEffectName(string characterName, string emotionName, string effectPosition) =>
        $"{characterName}_{effectPosition}_{char.ToUpperInvariant(emotionName[0])}{emotionName[1..]}";

    public void PlayEmotionEffect(string characterName, string emotionName)
    {
        // One name serves as the key in effects and as the name of the asset, so removing must
        // build it in the same way.
        var name = GetEmotionEffectName(characterName, emotionName, CommandConstants.FRONT);
        if (IsNewEffect(name))
            effects[name] = GetNewEmotionEffect(characterName, CommandConstants.FRONT, name);
        else
            RestartEffect(effects[name]);
    }

    public void RemoveEmotionEffect(string characterName, string emotionName)
    {
        var name = GetEmotionEffectName(characterName, emotionName, CommandConstants.FRONT);
        // GoesByItself does more than ask: when it returns true, it has already called PreDisable.
        // The effect then leaves by itself and keeps its entry, so playing the emotion again
        // restarts it while it is alive.
        if (!effects.TryGetValue(name, out var effect) || !effect.Alive() || GoesByItself(name, effect))
            return;
        effects.Remove(name);
        effect.Destroy();
    }

    /// <summary>Shows what the line's speaker is doing, such as telephoning.</summary>
    public void ShowCharacterState(LineDialogue line)
    {
        // The sign is the figure's, whoever speaks with it next.
        var figure = StoryDisplayManager.Instance.CharManager.CharacterStorage.TryGetAppearanceNameByIDName(line.IDName);
        if (line.CharacterState == CharacterState.None)
        {
            HideStateEffect(figure);
            return;
        }
        // Checked only after None, so a line can still hide a sign of a character who gets no new
        // ones.
        if (StoryDirector.Instance.StoryConfig?.IgnoreCheckCharacter.Contains(line.IDName) == true)
            return;
        var effect = InitStateEffect(line.IDName, line.CharacterState, GetStateEffectName(figure, line.CharacterState), CommandConstants.FRONT);
        // Signs must not be mirrored with a character that faces left.
        effect.LocalScale = new Vector2(effect.Parent?.WorldScale.X < 0 ? -1 : 1, 1);
        // A known sign may come back hidden by an earlier line, so it has to be switched on each
        // time.
        effect.SetActive(true);
    }

    /// <param name="effectIndex">Under this name the effect is kept.</param>
    public SceneObject InitStateEffect(string charName, CharacterState state, string effectIndex, string effectPosition)
    {
        // An entry whose object has gone is not reused; the new sign overwrites it below.
        if (stateEffects.GetValueOrDefault(effectIndex) is { } known && known.Alive())
            return known;
        var effect = LoadStateEffectResource(GetStateEffectResourceName(state, CommandConstants.FRONT))
            .Instantiate(StoryDisplayManager.Instance.CharManager.GetCharacterEffectTransform(charName, effectPosition));
        effect.SetLayerRecursively(LayerMaskUtil.LayerCharacterEffect);
        return stateEffects[effectIndex] = effect;
    }

    /// <summary>The template; an empty one when there is none.</summary>
    public SceneObject LoadStateEffectResource(string effectName) =>
        ResourcesAsset.Load<SceneObject>(ResourcesRoute.StoryCharacterStateVFX(effectName)) ?? SceneObject.NewTemplate(effectName);

    public void HideStateEffect(string characterName)
    {
        // The underscore ends the name: "Ann" hides "Ann_X" but not "Anna_X".
        foreach (var (name, effect) in stateEffects)
            if (name.StartsWith(characterName + "_", StringComparison.Ordinal) && effect.Alive())
                effect.SetActive(false);
    }

    /// <summary>The character leaves or turns to something else.</summary>
    public void RemoveStateEffect(string characterName, CharacterState state)
    {
        // Hidden, not destroyed: the entry stays, and the next line with this state shows the same
        // object.
        if (stateEffects.TryGetValue(GetStateEffectName(characterName, state), out var effect) && effect.Alive())
            effect.SetActive(false);
    }

    public static string GetStateEffectName(string charName, CharacterState state) => $"{charName}_{state}";

    public static string GetStateEffectResourceName(CharacterState state, string effectPosition) => $"State_{effectPosition}_{state}";

    private static SceneObject PlaceAtCharacter(string path, string characterName, string position) =>
        Place(path, StoryDisplayManager.Instance.CharManager.GetCharacterEffectTransform(characterName, position), LayerMaskUtil.LayerCharacterEffect);
}
