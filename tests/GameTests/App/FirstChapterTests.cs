using Quorvel.Scene;
using Quorvel.UserData;
using Server.Models.Data;

namespace Fablet.GameTests;

/// <summary>The first chapter as it is read in the game, from the start of the program on.</summary>
public sealed class FirstChapterTests : IDisposable
{
    private readonly GameRun game = new();

    private static int Line => StoryDirector.Instance.ScriptInterpreter.CurLineComp?.TextLineCount ?? 0;

    public void Dispose() => game.Dispose();

    /// <summary>All pairs of choices.</summary>
    [Theory]
    [InlineData("AAA"), InlineData("BAB"), InlineData("AAC"), InlineData("BBA"), InlineData("ABB"), InlineData("BBC"), InlineData("ACA"), InlineData("ACB"), InlineData("BCC")]
    public void EveryWayThroughItComesToItsEnd(string letters)
    {
        game.Reader.Letters = letters;
        game.ReadUntil(() => game.Pages.Count > 0);
        var purse = PlayerDataManager.Instance.Diamond;
        game.ReadToTheEnd();
        game.World.Host.Run(0.2f);
        Assert.Empty(game.World.Faults);
        // Anna remembers whether she was shown the letter; the tape costs more diamonds than the chapter brings.
        Assert.Equal(letters[0] == 'A', game.Pages.Exists(static page => page.Contains("That’s my key")));
        Assert.Equal(letters[1] == 'C' ? -1 : 1, Math.Sign(PlayerDataManager.Instance.Diamond - purse));
    }

    /// <summary>The reader hears of it after each try, and tries again.</summary>
    [Fact]
    public void WithoutAConnectionItWaitsForThePayment()
    {
        game.Reader.Letters = "BCCCCC";
        game.ReadUntil(() => game.Pages.Count > 0);
        var tries = 0;
        game.Server.Obstacle = http =>
        {
            var isLost = http.Request.Path == "/Player/StoryDiamondCostV2" && ++tries < 4;
            if (isLost)
                http.Abort();
            return Task.FromResult(isLost);
        };
        game.ReadToTheEnd();
        Assert.InRange(tries, 4, 5);
    }

    [Fact]
    public void ClosedAndOpenedItGoesOnAtTheSameLine()
    {
        const string letters = "BAC";
        game.Reader.Letters = letters;
        var picks = 0;
        for (var stop = 9; ; stop = game.Pages.Count + 9)
        {
            game.ReadUntil(() => game.Pages.Count > stop || StoryDirector.Instance.IsEnding());
            if (StoryDirector.Instance.IsEnding())
                break;
            var left = Line;
            picks += game.Reader.Choices;
            game.Restart();
            game.Reader.Letters = letters[picks..];
            game.ReadUntil(static () => Line > 0);
            Assert.Equal(left, Line);
        }
        Assert.Empty(game.World.Faults);
    }

    [Fact]
    public void InAnotherLanguageItGoesOnAtTheSameLine()
    {
        game.ReadUntil(() => game.Pages.Count > 8);
        var left = Line;
        UserDataManager.Instance.ChangeLanguageCode((int)ELanguageCode.Fr, isRefresh: true);
        var read = game.Pages.Count;
        game.ReadUntil(() => game.Pages.Count > read);
        Assert.Equal(left, Line);
        Assert.StartsWith("Un jour", game.Pages[^1]);
        Assert.Empty(game.World.Faults);
    }

    [Fact]
    public void WhatTheDeviceLostComesBackFromTheServer()
    {
        game.Reader.Letters = "ACA";
        ReadToTheSecond();
        var (diamonds, player) = (PlayerDataManager.Instance.Diamond, PlayerDataManager.Instance.UserId);
        game.Restart(Path.Combine(game.World.Folder, "new"));
        game.ReadUntil(static () => Line > 0);
        Assert.Equal((player, diamonds), (PlayerDataManager.Instance.UserId, PlayerDataManager.Instance.Diamond));
        Assert.True(PlayerDataManager.Instance.GetStoryBrief("S001")!.ChapterReadProgress![1]);
        Assert.Empty(game.World.Faults);
    }

    /// <summary>What was under way when the story was left doesn't go on without its reader.</summary>
    [Fact]
    public void LeftBetweenTwoScenesItGoesOnAtTheSecond()
    {
        game.ReadUntil(static () => StoryDirector.Instance.ScriptInterpreter.CurLineComp is LineClearDialogue);
        var read = game.Pages.Count;
        UserDataManager.Instance.ChangeLanguageCode((int)ELanguageCode.Fr, isRefresh: true);
        game.ReadUntil(() => game.Pages.Count > read);
        Assert.StartsWith("La cuisine du gardien", game.Pages[^1]);
    }

    /// <summary>The game starts anew from what is saved.</summary>
    [Fact]
    public void AnotherLanguageCostsNothingThatWasJustGained()
    {
        // For the chapter, and for its first reading.
        var before = PlayerDataManager.Instance.Diamond;
        game.ReadUntil(() => PlayerDataManager.Instance.Diamond >= before + 4);
        var gained = PlayerDataManager.Instance.Diamond;
        UserDataManager.Instance.ChangeLanguageCode((int)ELanguageCode.Fr, isRefresh: true);
        game.ReadUntil(static () => !OrvaneSceneDirector.Instance.SceneIsLoading && BaseOrvaneScene.CurrentSceneType == ESceneType.Story);
        Assert.InRange(PlayerDataManager.Instance.Diamond, gained, int.MaxValue);
    }

    [Fact]
    public void AfterItsEndTheSecondBegins()
    {
        ReadToTheSecond();
        Assert.Equal(ESceneType.Story, BaseOrvaneScene.CurrentSceneType);
    }

    private void ReadToTheSecond()
    {
        game.ReadToTheEnd();
        game.ReadUntil(static () => StoryDirector.Instance.ChapterIndex == 2 && !OrvaneSceneDirector.Instance.SceneIsLoading);
    }
}
