using Fablet.Engine;
using Quorvel.Scene;
using Quorvel.UI;

namespace Fablet.GameTests;

/// <summary>The lobby as players come into it.</summary>
public sealed class LobbyTests
{
    [Fact]
    public void ItsPagesChangeWithATap()
    {
        using var game = new GameRun(720, 1280);
        game.Reader.Enabled = false;
        game.ReadUntil(static () => Scenes.FindFirst<UILobbyScene>() is not null && !OrvaneSceneDirector.Instance.SceneIsLoading);
        game.World.Host.Run(1);
        var places = Scenes.FindAll<UINavigationItem>();
        foreach (var page in (int[])[1, 2, 3, 0])
        {
            game.World.Host.Tap(places[page].Object.Box.ToScreen(places[page].Object.Box.Area.Center));
            game.World.Host.Run(0.6f);
            Assert.Equal(page, UILobbyScene.CurrentPageIndex);
            game.World.Host.SavePicture(Path.Combine(AppContext.BaseDirectory, "lobby", $"page{page}.png"));
        }
        Assert.Empty(game.World.Faults);
    }

    [Theory]
    [InlineData(-5, "-5")]
    [InlineData(9_999, "9999")]
    [InlineData(10_000, "10k")]
    [InlineData(999_999, "999k")]
    [InlineData(1_000_000, "1m")]
    public void LargeBalancesAreShort(int count, string shown) => Assert.Equal(shown, UIStatusItem.GetStatusFormattedString(count));
}
