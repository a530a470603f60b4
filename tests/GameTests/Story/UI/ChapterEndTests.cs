using Fablet.Engine;
using Quorvel;
using Quorvel.Config;
using Quorvel.Purchasing;

namespace Fablet.GameTests;

/// <summary>What the views at a chapter's end tell of the reading.</summary>
public sealed class ChapterEndTests
{
    [Theory]
    [InlineData(ChapterCompleteView.UIExploreView, 3, 1920)]
    [InlineData(ChapterCompleteView.UIExploreView, 8, 1920)]
    [InlineData(ChapterCompleteView.UIPrestigeView, 3, 2400)]
    [InlineData(ChapterCompleteView.UIIntimacyView, 3, 1920)]
    public void TheReaderSeesWhatHasChanged(ChapterCompleteView kind, int attributes, int height)
    {
        using var screen = new ReadingScreen(height: height, story: "S007");
        var usual = screen.Director.StoryConfig!;
        screen.Director.StoryConfig = new StoryConfig
        {
            _completeViews = [kind],
            _SpecialAttributes = [.. Enumerable.Range(0, attributes).Select(i => new SpecialAttribute { _attributeName = "Courage" + i, _icon = "red_glove", MaxValue = 8 })],
            _ChapterConfigs = [new ChapterConfig { _ChapterIndex = 1, _ChapterData =
            [
                .. usual.GetChapterConfig(1)!._ChapterData,
                new ChapterConfig.CharacterData { _name = "Aslak", _maxValue = 10 },
                new ChapterConfig.CharacterData { _name = "Fame", _maxValue = 10, type = AttributeType.Popularity },
            ] }],
        };
        string[] gains = [.. Enumerable.Range(0, attributes).Select(i => $"*AddAttribute Courage{i} {i % 5 + 3} #c{i}")];
        screen.Read([.. gains, "*AddAttribute Aslak 7 #a", "*AddAttribute Fox 4 #f", "*AddAttribute Fame 6 #p", "Narrator: That’s all."]);
        screen.Run(3);
        screen.Tap();
        screen.Run(5);
        screen.World.Host.SavePicture(Path.Combine(AppContext.BaseDirectory, "questions", $"end {kind} {attributes}.png"));
        Assert.Empty(screen.World.Faults);
        var bars = UIStoryScene.UIInteractable!.GetAllInChildren<UIIntimacyProgress>();
        Assert.Equal(["Aslak", "Fox", "Companion"], bars.Select(static bar => bar.Name));
        Assert.Equal([7, 4, 0], bars.Select(static bar => bar.Object.GetInChildren<Slider>()!.Value));

        screen.Tap(UIStoryScene.UIInteractable!.FindDeep("Comments")!);
        screen.Run(1);
        Assert.True(Scenes.FindFirst<Quorvel.UI.UISubviewComment>()?.Object.ActiveInHierarchy);
    }

    /// <summary>A chapter with a next one has a single view; what the reader has become comes when the story ends.</summary>
    [Fact]
    public void OnlyTheStorysEndTakesAnotherTap()
    {
        using var screen = new ReadingScreen(story: "S007");
        Assert.Single(screen.Director.StoryConfig!.GetCompleteViews(1));
        screen.Director.ChapterIndex = 3;
        screen.Director.SDM.InitCurStoryChapter("S007", 3);
        screen.Read("Narrator: That’s all.");
        screen.Run(3);
        screen.Tap();
        screen.Run(3);
        screen.Tap(screen.Shown<UIItemGainViewModern>()!.Object.FindDeep("Hint")!);
        screen.Run(2);
        Assert.NotNull(screen.Shown<UIExploreViewModern>());
    }

    [Fact]
    public void FameAddsUpOverTheChapters()
    {
        using var screen = new ReadingScreen(story: "S007");
        var director = screen.Director;
        director.SDM.SetAttribute("Fame", 6);
        director.ChapterIndex = 2;
        director.SDM.InitCurStoryChapter("S007", 2);
        director.StoryConfig = new StoryConfig
        {
            _completeViews = [ChapterCompleteView.UIPrestigeView],
            _ChapterConfigs = [new ChapterConfig { _ChapterIndex = 2, _ChapterData = [new ChapterConfig.CharacterData { _name = "Fame", _maxValue = 10, type = AttributeType.Popularity }] }],
        };
        screen.Read("*AddAttribute Fame 2 #p", "Narrator: That’s all.");
        screen.Run(3);
        screen.Tap();
        Assert.True(screen.World.Host.RunUntil(() => Fame is not null), string.Join('\n', screen.World.Faults));
        Assert.Equal(6, Fame!.Value);
        screen.Run(6);
        Assert.Equal(8, Fame!.Value);
    }

    /// <summary>Whatever becomes of the advert, the chapter ends.</summary>
    [Theory]
    [InlineData(AdvertSupply.None)]
    [InlineData(AdvertSupply.Empty)]
    [InlineData(AdvertSupply.Broken)]
    [InlineData(AdvertSupply.Silent)]
    [InlineData(AdvertSupply.House)]
    public void AnAdvertNeverHoldsTheEndBack(AdvertSupply supply)
    {
        using var screen = new ReadingScreen();
        EndBefore(screen, supply);
        if (Scenes.FindFirst<UIPopHouseAdvert>() is { } advert)
        {
            Assert.False(screen.Director.IsEnding());
            screen.Tap(advert.Object.FindDeep("Close")!);
        }
        Assert.True(screen.World.Host.RunUntil(screen.Director.IsEnding));
    }

    [Fact]
    public void AnAdvertThatComesTooLateEndsNoOtherChapter()
    {
        using var screen = new ReadingScreen();
        EndBefore(screen, AdvertSupply.Silent);
        screen.Read("Narrator: Something else.");
        screen.Run(12);
        Assert.False(screen.Director.IsEnding());
    }

    /// <summary>Reads to where the advert stands.</summary>
    private static void EndBefore(ReadingScreen screen, AdvertSupply supply)
    {
        DeviceAdverts.Supply = supply;
        PlacementConfig.Current!.GetPlacementById(EPlacement.FinishChapter, out _)!.Enabled = true;
        ResourcesAssetHelper.LoadGameObject("SDK/SDKInitialization");
        MaxSDKInit.Instance!.InitSDK();
        screen.Read("Narrator: That’s all.");
        screen.Run(3);
        screen.Tap();
        screen.Run(1);
    }

    private static Slider? Fame => UIStoryScene.UIInteractable!.GetInChildren<UIPrestigeGroup>()?.Object.GetInChildren<Slider>();
}
