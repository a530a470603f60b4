namespace Quorvel.Scene;

public enum ESceneType
{
    Loading,
    Lobby,
    Story,
}

/// <summary>Base of the scenes' controllers.</summary>
public abstract class BaseOrvaneScene : Component
{
    [Field] public ESceneType sceneType;

    public static BaseOrvaneScene? CurrentScene { get; protected set; }

    /// <summary><see cref="ESceneType.Loading"/> while no scene has a controller.</summary>
    public static ESceneType CurrentSceneType => CurrentScene.Alive() ? CurrentScene.sceneType : ESceneType.Loading;
}
