namespace Quorvel;

/// <summary>Effects that scripts start and that are the same in every story.</summary>
public sealed class ScriptControlledEffectsSettings : TuningAsset<ScriptControlledEffectsSettings>
{
    [Field("sceneShockData")] public ShakeData SceneShakeData = new();
}
