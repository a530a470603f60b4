/*
 * Builds a tween that shakes the scene or the character camera with the same tuned values; when
 * that camera is not alive, the caller gets an empty sequence and needs no null check.
 */
using Quorvel;
using Quorvel.Scene;

/// <summary>Shakes the story's cameras.</summary>
public sealed class ScriptControlledEffectManager
{
    public Tween ShakeScene() => DoShake(ScriptControlledEffectsSettings.Current.SceneShakeData, StoryScene.SceneCamera);

    public Tween ShakeCharacter() => DoShake(ScriptControlledEffectsSettings.Current.SceneShakeData, StoryScene.CharacterCamera);

    private static Tween DoShake(ShakeData shake, Camera? camera) => camera.Alive()
        ? camera.ShakeView(shake.Duration, shake.StrengthFloat, shake.Vibrato, shake.Randomness, shake.Snapping, shake.FadeOut)
        : new Sequence();
}
