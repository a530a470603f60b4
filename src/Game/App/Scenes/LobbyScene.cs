using System.Collections;
using Quorvel.Loading;
using Quorvel.UserData;

namespace Quorvel.Scene;

/// <summary>Where stories are chosen. As long as there is nothing to choose, it leads back into the one there is, from its first chapter on.</summary>
public sealed class LobbyScene : BaseOrvaneScene
{
    private const string OnlyStory = "S001";

    /// <summary>The player comes from a story.</summary>
    public static bool IsFromStory { get; set; }

    public override void OnEnter()
    {
        base.OnEnter();
        InitSDKOrManager();
        LoadChiefDirector();
        GameLoading.Instance.Run();
        StartRoutine(OpenStory());
    }

    private static IEnumerator OpenStory()
    {
        yield return Wait.While(static () => OrvaneSceneDirector.Instance.SceneIsLoading || GameLoading.Instance.Status < ELoadingStatus.End);
        StoryDirector.Instance.SwitchChapter(OnlyStory);
        PlayerDataManager.Instance.AddVisitedStory(OnlyStory);
        OrvaneSceneDirector.Instance.SwitchTo(ESceneType.Story, withLoadingView: true);
        OrvaneSceneDirector.Instance.SceneLoadingStoryCode = OnlyStory;
    }
}
