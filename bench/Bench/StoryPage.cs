using Fablet.Content;
using Fablet.Engine;
using Quorvel;
using Quorvel.UI;
using Quorvel.UserData;
using Server.Models.Data;

namespace Fablet.Bench;

/// <summary>A story's screen, as a new player has it before the first line.</summary>
internal static class StoryPage
{
    public static StoryDirector Open(string story)
    {
        ResourcesAsset.UseServed(ProjectFolder.ServedContent);
        UIChiefDirector.Load();
        PlayerDataManager.Instance.Init(new PlayerModel());
        PlayerDataManager.Instance.InitStory(story);
        ResourcesAsset.Load<SceneObject>("Scenes/StoryScene")!.Instantiate();
        UIChiefDirector.Instance!.LoadStoryScene();
        var director = StoryDirector.Instance;
        director.SwitchChapter(story);
        director.SDM.InitCurStoryChapter(story, 1);
        return director;
    }
}
