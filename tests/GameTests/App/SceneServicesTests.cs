using System.Numerics;
using Fablet.Engine;
using Quorvel.Assets;
using Quorvel.UI;

namespace Fablet.GameTests;

/// <summary>What scenes do beside their own business.</summary>
public sealed class SceneServicesTests : IDisposable
{
    private readonly GameRun game = new();

    public SceneServicesTests()
    {
        game.ReadUntil(() => game.Pages.Count > 0);
        game.Reader.Enabled = false;
    }

    public void Dispose() => game.Dispose();

    [Theory]
    [InlineData(60, 2)]
    [InlineData(40, 1)]
    [InlineData(20, 0)]
    public void SlowDevicesDrawMorePlainly(int frameRate, int level)
    {
        Quorvel.Scene.BaseOrvaneScene.DisableFPSAnalytics();
        Quorvel.Scene.BaseOrvaneScene.EnableFPSAnalytics();
        Quorvel.QualityControl.Instance.ReEvaluateQualityLevel();
        for (var frame = 0; frame < 8 * frameRate; frame++)
            game.World.Host.Step(1f / frameRate);
        Assert.Equal(level, Screen.QualityLevel);
    }

    [Fact]
    public void TheQualityThatATesterChoosesStays()
    {
        SlowDevicesDrawMorePlainly(60, 2);
        var tools = WindowManager.Instance!.LoadPanel<CheatPop>(nameof(CheatPop))!;
        tools.Open();
        tools.Object.FindDeep("GameTab")!.Get<Button>()!.Click();
        game.World.Host.Run(0.5f);
        tools.Object.FindDeep("Q0")!.Get<Toggle>()!.IsOn = true;
        game.World.Host.Run(1);
        Assert.Equal(0, Screen.QualityLevel);
    }

    /// <summary>In units of half a minute, until a minute has passed without a touch or a key.</summary>
    [Fact]
    public void OnlyReadingCountsAsReadingTime()
    {
        game.World.Host.Tap(new(100, 100));
        Assert.Equal(60, TimeAfterAWhile());
        game.World.Host.Press(Key.Enter);
        Assert.Equal(120, TimeAfterAWhile());

        long TimeAfterAWhile()
        {
            for (var half = 0; half < 10; half++)
                game.World.Host.Run(30);
            return StoryDirector.Instance.SDM.CurChapterReadDuration;
        }
    }

    [Fact]
    public void EscapeLeavesWhenItIsPressedAgainSoon()
    {
        game.World.Host.Press(Key.Escape);
        game.World.Host.Run(5);
        Assert.Null(Scenes.FindFirst<UIPopCommonTip>());
        game.World.Host.Press(Key.Escape);
        game.World.Host.Run(1);
        Assert.Null(GameLoop.ExitCode);
        game.World.Host.Press(Key.Escape);
        Assert.Equal(0, GameLoop.ExitCode);
    }

    /// <summary>What the player taps meanwhile opens at once, and the tip stays readable.</summary>
    [Fact]
    public void ATipHoldsNothingUp()
    {
        game.World.Host.Press(Key.Escape);
        game.World.Host.Run(0.5f);
        var tip = Scenes.FindFirst<UIPopCommonTip>()!;
        var first = Open();
        Assert.True(first.Object.ActiveInHierarchy);
        Assert.Same(tip.Object, tip.Object.Parent!.Children[^1]);
        var second = Open();
        Assert.False(second.Object.ActiveInHierarchy);
        first.Close();
        Assert.True(tip.Alive());
        Assert.True(second.Object.ActiveInHierarchy);

        static UIPopRedemptionCodeView Open()
        {
            var view = WindowManager.Instance!.LoadPanel<UIPopRedemptionCodeView>(nameof(UIPopRedemptionCodeView))!;
            view.Open();
            return view;
        }
    }

    [Fact]
    public void EscapeAnswersANoticeThatHasOneButton()
    {
        var answers = 0;
        var notice = UIPopCommonWarningMin.CreateView("TIPS_NETWORK_ERROR_DESC", "TIPS_NETWORK_ERROR_TITLE", "BTN_RETRY", "", bSingleButton: true)!;
        notice.RegisterButton(() => answers++, null);
        notice.Open();
        game.World.Host.Run(1);
        // Who presses it twice hasn't asked to leave.
        game.World.Host.Press(Key.Escape);
        game.World.Host.Run(0.4f);
        game.World.Host.Press(Key.Escape);
        game.World.Host.Run(1);
        Assert.Equal(1, answers);
        Assert.Null(Scenes.FindFirst<UIPopCommonTip>());
    }

    [Fact]
    public void EscapeClosesTheNoticeThatSpaceIsFree()
    {
        UIPopCleanCacheTips.Load()!.ShowCleanFinishView(null);
        game.World.Host.Run(1);
        game.World.Host.Press(Key.Escape);
        game.World.Host.Run(1);
        Assert.Null(Scenes.FindFirst<UIPopCleanCacheTips>());
    }

    /// <summary>A wide window keeps the height of the story's screen, a narrow one its width. Players pull at it while they read.</summary>
    [Fact]
    public void TheStoryFitsEveryShapeOfTheWindow()
    {
        foreach (var (width, size) in new[] { (300, new Vector2(1200, 1920)), (240, new Vector2(1080, 2160)) })
        {
            Screen.Resize(width, 480);
            game.World.Host.Step();
            Assert.Equal(size, UIChiefDirector.Instance!.overlay.SafeRoot.Box.Size);
        }
    }

    [Fact]
    public void AStoryGoesOnWhenMemoryRunsLow()
    {
        Assert.NotEqual(0, ResourcesCache.BundleCache.Count);
        MemoryWatch.Warn();
        Assert.Equal(0, ResourcesCache.BundleCache.Count);
        game.Reader.Enabled = true;
        game.ReadToTheEnd();
        Assert.Empty(game.World.Faults);
    }
}
