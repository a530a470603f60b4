using Quorvel;
using Quorvel.CoreUtil;
using Quorvel.PostProcessing;

/// <summary>Lets the animation of a background say whether an effect of its own lies on the scene or on the characters.</summary>
public sealed class SceneFadeEffect : Component
{
    [Field] private SceneObject _Volume = null!;

    private void OnSwitchScene() => Move(LayerMaskUtil.LayerScene);

    private void OnSwitchCharacter() => Move(LayerMaskUtil.LayerCharacter);

    private void Move(int layer)
    {
        _Volume.Layer = layer;
        TamberEventManager.Raise(new CamPostProcessForceUpdateEvent());
    }
}
