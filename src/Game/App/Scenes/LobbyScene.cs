using System.Collections;
using Quorvel.Config.Remote;
using Quorvel.Loading;
using Quorvel.UI;
using Quorvel.UserData;

namespace Quorvel.Scene;

/// <summary>Where stories are chosen. As long as there is nothing to choose, it leads back into the one there is, from its first chapter on.</summary>
public sealed class LobbyScene : BaseOrvaneScene
{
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

    private IEnumerator OpenStory()
    {
        yield return Wait.While(static () => OrvaneSceneDirector.Instance.SceneIsLoading || GameLoading.Instance.Status < ELoadingStatus.End);
        const string story = "S001";
        var player = PlayerDataManager.Instance;
        var available = GameConfigManager.Instance.GetStoryAvailableChapterLength(story);
        if (available == 0 || !ResourcesAsset.Has<TextAsset>(ResourcesRoute.StoryMinScript(story, 1, 0)))
        {
            AskForAnotherTry();
            yield break;
        }
        if (player.GetStoryBrief(story) is { } brief && brief.CurChapterIndex > available)
        {
            if (!player.ContainsStoryDetail(story))
                player.RecallStoryDetail(story);
            player.RestartStory(story);
        }
        player.AddVisitedStory(story);
        StoryDirector.Instance.SwitchChapter(story);
        OrvaneSceneDirector.Instance.SwitchTo(ESceneType.Story, withLoadingView: true);
        OrvaneSceneDirector.Instance.SceneLoadingStoryCode = story;
    }

    private void AskForAnotherTry()
    {
        if (UIPopCommonWarningMin.CreateView("STORY_DAMAGED_CONTENT", "STORY_DAMAGED_TITLE", "BTN_RETRY", "", bSingleButton: true) is not { } view)
            return;
        view.RegisterButton(() => StartRoutine(OpenStory()), null);
        view.Open();
    }
}
