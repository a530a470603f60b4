using Quorvel.CoreUtil;

/// <summary>Lets the animation of a background say whether an effect of its own lies on the scene or on the characters.</summary>
public sealed class SceneFadeEffect : Component
{
    [Field] private SceneObject _Volume = null!;

    private void OnSwitchScene() => _Volume.Layer = LayerMaskUtil.LayerScene;

    private void OnSwitchCharacter() => _Volume.Layer = LayerMaskUtil.LayerCharacter;
}
