using System.Collections;

namespace Quorvel.Scene;

/// <summary>The game goes from one scene to another.</summary>
public sealed class OnSwitchSceneEvent(ESceneType fromType, ESceneType toType) : TamberGameEvent
{
    public readonly ESceneType _fromType = fromType, _toType = toType;
}

/// <summary>Leads from one scene to the next, one change at a time.</summary>
public sealed class OrvaneSceneDirector : Singleton<OrvaneSceneDirector>
{
    /// <summary>The story whose cover the loading screen shows.</summary>
    public string SceneLoadingStoryCode { get; set; } = "";

    public bool SceneIsLoading { get; private set; }

    public static string GetScene(ESceneType sceneType) => sceneType switch
    {
        ESceneType.Loading => "LoadingScene",
        ESceneType.Lobby => "LobbyScene",
        ESceneType.Story => "StoryScene",
        _ => throw new ArgumentOutOfRangeException(nameof(sceneType), sceneType, "There is no such scene."),
    };

    /// <summary>Dropped while another change is under way.</summary>
    public void SwitchTo(ESceneType sceneType, bool withLoadingView)
    {
        if (SceneIsLoading)
            return;
        SceneIsLoading = true;
        TamberEventManager.Raise(new OnSwitchSceneEvent(BaseOrvaneScene.CurrentSceneType, sceneType));
        StartRoutine(Load(sceneType));
    }

    private IEnumerator Load(ESceneType sceneType)
    {
        yield return Wait.For(Scenes.LoadNextFrame(GetScene(sceneType)));
        SceneIsLoading = false;
    }
}
