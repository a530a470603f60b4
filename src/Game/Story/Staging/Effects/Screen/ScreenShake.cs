namespace Quorvel;

/// <summary>The background shakes as the settings say, for as long as the effect is there.</summary>
public sealed class ScreenShake : ScriptControlledEffect
{
    private Tween? shakeAnim;

    protected override void OnEnable() => shakeAnim = StoryDisplayManager.Instance.ScriptEffectManager.ShakeScene().Loop(int.MaxValue);

    protected override void OnDisable() => shakeAnim?.Kill();
}
