using Fablet.Engine;
using Quorvel.Scene;
using Quorvel.UI;

namespace Fablet.GameTests;

/// <summary>Links to stories, from outside the game.</summary>
public sealed class LinkTests : IDisposable
{
    private readonly GameRun game = new();

    public void Dispose() => game.Dispose();

    [Fact]
    public void AReaderIsTakenToTheStoryOfALink()
    {
        game.ReadUntil(() => game.Pages.Count > 3);
        game.Reader.Enabled = false;
        AppLink.Open("mkt.halcyra://book/?v=S003");
        game.ReadUntil(static () => Scenes.FindFirst<UIPopStoryLauncher>() is not null);
        game.World.Host.Run(1);
        game.World.Host.SavePicture(Path.Combine(AppContext.BaseDirectory, "events", "link.png"));
        Assert.Equal(ESceneType.Lobby, BaseOrvaneScene.CurrentSceneType);
        Assert.Equal("S003", (string?)AnalyticsTests.Journal().Last(static line => (string?)line["name"] == "ClickStory")["values"]!["str3"]);
        Assert.Empty(game.World.Faults);
    }

    [Fact]
    public void ALinkToTheOpenStoryDisturbsNobody()
    {
        game.ReadUntil(() => game.Pages.Count > 3);
        game.Reader.Enabled = false;
        AppLink.Open("mkt.halcyra://book/?v=" + StoryDirector.Instance.StoryCode);
        game.World.Host.Run(5);
        Assert.Equal(ESceneType.Story, BaseOrvaneScene.CurrentSceneType);
        Assert.False(OrvaneSceneDirector.Instance.SceneIsLoading);
    }
}
