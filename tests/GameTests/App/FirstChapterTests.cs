using Quorvel.Scene;
using Quorvel.UserData;

namespace Fablet.GameTests;

/// <summary>The first chapter as it is read in the game, from the start of the program on.</summary>
public sealed class FirstChapterTests : IDisposable
{
    private readonly GameRun game = new();

    public void Dispose() => game.Dispose();

    public static TheoryData<string> Ways() => [.. from letter in "AB" from question in "ABC" from hold in "ABC" select $"{letter}{question}{hold}"];

    [Theory, MemberData(nameof(Ways))]
    public void EveryWayThroughItComesToItsEnd(string letters)
    {
        game.Reader.Letters = letters;
        game.ReadToTheEnd();
        Assert.Empty(game.World.Faults);
        // Anna remembers whether she was shown the letter; the tape costs diamonds, the chapter brings one.
        Assert.Equal(letters[0] == 'A', game.Pages.Exists(static page => page.Contains("That’s my key")));
        Assert.Equal(letters[1] == 'C' ? 19 : 31, PlayerDataManager.Instance.DecentHat);
    }

    [Fact]
    public void ClosedAndOpenedItGoesOnAtTheSameLine()
    {
        game.Reader.Letters = "BAC";
        var isOver = false;
        game.OnPage = page => isOver = page == ReaderPage.End;
        while (!isOver)
        {
            var before = game.Pages.Count;
            game.ReadUntil(() => isOver || game.Pages.Count > before + 9);
            if (isOver)
                break;
            var (left, picks) = (game.Pages[^1], game.Reader.Choices);
            game.Restart();
            game.Reader.Letters = "BAC"[picks..];
            game.ReadUntil(() => game.Pages[^1] != left || game.Pages.Count > before + 10);
            Assert.Equal(left, game.Pages[before + 10]);
        }
        Assert.Empty(game.World.Faults);
    }

    /// <summary>As long as there is no second chapter and no lobby, the end leads back to the beginning.</summary>
    [Fact]
    public void AfterItsEndItBeginsAnew()
    {
        game.ReadToTheEnd();
        var (first, read) = (game.Pages[0], game.Pages.Count);
        game.ReadUntil(() => game.Pages.Count > read);
        Assert.Equal(first, game.Pages[^1]);
        Assert.Equal(ESceneType.Story, BaseOrvaneScene.CurrentSceneType);
    }
}
