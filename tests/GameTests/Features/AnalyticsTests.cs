using System.Text.Json.Nodes;
using Fablet.Engine;
using Quorvel;
using Quorvel.Analytics;
using Quorvel.Login;
using Quorvel.Scene;
using Quorvel.UserData;
using Server.Models.Data;

namespace Fablet.GameTests;

/// <summary>What the services around the game hear, as it stands in the journal of those that stand in for them.</summary>
public sealed class AnalyticsTests : IDisposable
{
    private readonly GameWorld world = new();

    public void Dispose() => world.Dispose();

    internal static List<JsonNode> Journal()
    {
        ServiceJournal.Flush();
        return [.. File.ReadLines(ServiceJournal.FilePath).Select(static line => JsonNode.Parse(line)!)];
    }

    private static string[] Events() => [.. Journal().Where(static line => (string)line["call"]! == "track").Select(static line => (string)line["name"]!)];

    private static JsonNode Values(string name) => Journal().Last(line => (string?)line["name"] == name)["values"]!;

    [Fact]
    public void WhatCameBeforeTheServiceIsToldInOrder()
    {
        AnalyticsUtility.StartLoadingBegin();
        AnalyticsUtility.SocialLoginEnd(ELoginType.Google, "");
        // One that fails costs only itself, and is not told twice.
        AnalyticsMono.DoAnalytics("[Sensors.SensorsAnalyticsWrapper]", SensorsAnalyticsWrapper.IsSensorInit, static () => throw new InvalidOperationException("broken"));
        AnalyticsUtility.SocialLogoutBegin();
        SensorsAnalyticsWrapper.Login("7");
        ServiceJournal.Flush();
        Assert.False(File.Exists(ServiceJournal.FilePath));

        var services = new SceneObject("services");
        services.Add<AnalyticsMono>();
        services.Add<SensorsInit>();
        world.Host.Step(0.1f);
        world.Host.Step(0.1f);
        Assert.Equal(["start", "identify", "login", "track", "profile", "track", "track"], Journal().Select(static line => (string)line["call"]!));
        Assert.Equal(["StartLoadingBegin", "SocialLoginEnd", "SocialLogoutBegin"], Events());
        Assert.Equal("No Error", (string?)Values("SocialLoginEnd")["str1"]);
        Assert.Single(world.Faults);
    }

    /// <summary>Whoever gives something reports it: puzzle coins were in there twice.</summary>
    [Fact]
    public void AGiftDoesNotReportItself()
    {
        new SceneObject("services").Add<SensorsInit>();
        GameWorld.LogIn();
        PlayerDataManager.Instance.AddItems([new ItemGroup(Item.JigsawCoin, 5)], true, "a gift", null, null, ItemSource.res_task, -1);
        world.WaitUntil(static () => PlayerDataManager.Instance.PuzzleCoin == 5);
        Assert.DoesNotContain("RewardGet", Events());
    }

    [Fact]
    public void ALogoutIsReportedAsThePlayersOwn()
    {
        new SceneObject("services").Add<SensorsInit>();
        GameWorld.LogIn();
        LoginManager.RecordedLoginType = ELoginType.Google;
        SocialLoginHelper.LogoutAfterAccountDeletion();
        Assert.Equal(["SocialLogoutBegin", "SocialLogoutEnd", "logout"],
            Journal().Select(static line => (string)line["name"]! is { Length: > 0 } name ? name : (string)line["call"]!).Where(static what => what.Contains("ogout")));
        Assert.Equal(ELoginType.None, LoginManager.RecordedLoginType);
    }

    [Fact]
    public void EventsCarryWhatIsCommonAndTheirOwn()
    {
        new SceneObject("services").Add<SensorsInit>();
        AnalyticsUtility.SocialLogoutBegin();
        var early = Values("SocialLogoutBegin").AsObject();
        Assert.Equal(("fablet_gp", "release", 0, "Unknown"), ((string?)early["channel"], (string?)early["mode"], (int)early["diamond"]!, (string?)early["language"]));
        Assert.False(early.ContainsKey("pay_diamond"));

        GameWorld.LogIn(new SimplePlayerModel { UserId = 7, AssetModule = new AssetModule { Diamond = 12 } });
        AnalyticsData.SetStorySessionID("S001");
        AnalyticsUtility.ChannelVerifyResult("o", "p", false, 3, new string('x', 801));
        AnalyticsData.ResetStorySession();
        AnalyticsUtility.ClickStory("S001", 1, EnterStorySource.page_discover, new("carousel", "", 2, "", 1));
        AnalyticsUtility.RewardGet("", "res_mail", 1, 0);
        AnalyticsUtility.PayRecharge("o", "p", "store", "", true, 4.99, "Sandbox");
        Assert.Equal(803, ((string)Values("ChannelVerifyResult")["str2"]!).Length);
        var click = Values("ClickStory").AsObject();
        // The last reading stays in what follows, until another one begins.
        Assert.StartsWith("device.S001.", (string?)click["StorySessionID"]);
        Assert.Equal((12, "page_discover", "S001", -1, 1, 1, "carousel", 2),
            ((int)click["diamond"]!, (string?)click["str0"], (string?)click["str3"], (int)click["int0"]!, (int)click["int7"]!, (int)click["int1"]!, (string?)click["str1"], (int)click["int2"]!));
        Assert.False(click.ContainsKey("str2"));
        Assert.Equal(DiscoverSessionManager.CurrentSessionId.Replace(DeviceUtil.DeviceId, "device"), (string?)click["str4"]);
        Assert.DoesNotContain("RewardGet", Events());
        Assert.Equal(("Default", "Default", 1, 4.99), ((string?)Values("PayRecharge")["str3"], (string?)Values("PayRecharge")["str4"], (int)Values("PayRecharge")["int3"]!, (double)Values("PayRecharge")["double0"]!));
    }

    [Fact]
    public void NothingPrivateStandsInTheJournal()
    {
        new SceneObject("services").Add<SensorsInit>();
        GameWorld.LogIn();
        AnalyticsUtility.StartLoadingEnd("");
        AnalyticsUtility.UserFeedback("ada@example.org");
        AnalyticsUtility.UpdateLatestFeedbackEmail("ada@example.org");
        AnalyticsUtility.GiftCodeConfirm("LANTERN");
        AnalyticsUtility.InputNameConfirm("Ada", "Byron", "S001", 1);
        AnalyticsUtility.Feedback("S001", "My own words");
        ServiceJournal.Flush();
        var text = File.ReadAllText(ServiceJournal.FilePath);
        Assert.All((string[])["ada@", "LANTERN", "Ada", "Byron", "My own words", DeviceUtil.DeviceId], secret => Assert.DoesNotContain(secret, text));
    }

    [Theory]
    [InlineData("ORGANIC", "spring_L4", EAdsLevels.Lv0)]
    [InlineData("net", "spring_l4_l1", EAdsLevels.Lv4)]
    [InlineData("net", "test-L2-L1", EAdsLevels.Lv1)]
    [InlineData("net", "brand", EAdsLevels.Lv0)]
    [InlineData("net", null, EAdsLevels.Lv0)]
    public void TheCampaignTellsWhichAdvertsAPlayerIsFor(string network, string? campaign, EAdsLevels tier) =>
        Assert.Equal(tier, AdjustInit.DetermineUserTier(new(network, campaign)));

    [Fact]
    public void ThePlayersFirstTierStays()
    {
        DeviceAttribution.Current = new("net", "spring_L2");
        var services = new SceneObject("services").Add<AdjustInit>();
        services.AdjustInitSDK();
        world.Host.Run(0.2f);
        GameWorld.LogIn();
        Assert.True(AdjustInit.TryApplyCachedUserTier());
        services.OnAttributionChangedCallBack(new("net", "summer_L3"));
        Assert.Equal((EAdsLevels.Lv3, (int)EAdsLevels.Lv2), (AdjustInit.UserTier, PlayerDataManager.Instance.UserTier));
    }

    /// <summary>Whichever id comes second sends it, and every login does so again.</summary>
    [Fact]
    public void TheAttributionServiceLearnsBothIdsOnce()
    {
        new SceneObject("services").Add<FirebaseInit>();
        FirebaseInit.SetCurrentUserId(7);
        world.WaitUntil(static () => FirebaseInit.IsFirebaseReady);
        world.Host.Run(0.2f);
        FirebaseInit.TryReportAdjustFirebaseInit();
        FirebaseInit.SetCurrentUserId(8);
        Assert.Equal(["7", "8"], Journal().Where(static line => (string?)line["name"] == "fbinit").Select(static line => (string)line["values"]!["user_id"]!));
    }

    [Fact]
    public void EveryFaultIsReportedOnce()
    {
        new SceneObject("services").Add<FirebaseInit>();
        world.WaitUntil(static () => FirebaseInit.IsFirebaseReady);
        CrashlyticsUtility.LogHandledException("A line is passed over", new InvalidOperationException("Handled"));
        // In every frame.
        new SceneObject("lamp").Add<BrokenLamp>();
        world.Host.Run(0.5f);
        Assert.Equal(["Handled", "Frame 1"],
            Journal().Where(static line => (string?)line["call"] == "report").Select(static line => ((string)line["values"]!["message"]!).Split('\n')[0].Split(": ")[1].TrimEnd()));
    }

    [Fact]
    public void WithoutTheSocialNetworkTheGameGoesOn()
    {
        DeviceSocialNetwork.IsAvailable = false;
        new SceneObject("services").Add<FacebookInit>();
        var calls = 0;
        FacebookInit.EnsureFacebookInitialized(() => calls++);
        world.Host.Run(2);
        Assert.Equal(0, calls);
        world.Host.Run(5);
        Assert.Equal(1, calls);
    }

    [Theory]
    [InlineData("mkt.halcyra://book/?v=S002&x=1", "S002")]
    [InlineData("https://go.fablet.example/book?v=S002", "S002")]
    [InlineData("https://go.fablet.example/book/?v=S002", "")]
    [InlineData("https://elsewhere.example/book?v=S002", "")]
    [InlineData("mkt.halcyra://book/?x=1", "")]
    [InlineData("no link", "")]
    public void ALinkNamesItsStory(string link, string story)
    {
        MarketingManager.RegisterStoryMarketingDeeplinkActivatedEvent();
        AppLink.Open(link);
        OrvaneDeeplinkReceiver.RegisterDeeplinkHandler();
        Assert.Equal(story, MarketingManager.MarketingStoryFromAppLink);
        Assert.Equal(story.Length == 0, world.Faults.Any());
        Assert.DoesNotContain(world.Lines, static line => line.Text.Contains("S002"));
    }

    [Fact]
    public void AQueryIsTakenApartAsItStands() => Assert.Equal(
        new Dictionary<string, string?> { ["a"] = "1", ["b"] = null, [""] = null, ["c"] = "3" }, OrvaneDeeplinkReceiver.SplitQueries("?a=1=2&b&&c=3#d=4"));

    [Fact]
    public void ALongPauseBeginsAnotherVisit()
    {
        DiscoverSessionManager.Touch();
        var first = DiscoverSessionManager.StartSessionIfNeeded();
        Assert.True(StoryImpressionDeduplicator.TryMarkReported(first, EnterStorySource.page_discover, "carousel", "", "S001", 2));
        Pause(30);
        Assert.Equal(first, DiscoverSessionManager.CurrentSessionId);
        Assert.False(StoryImpressionDeduplicator.TryMarkReported(first, EnterStorySource.page_discover, "carousel", "", "S001", 2));
        Pause(30.5);
        Assert.NotEqual(first, DiscoverSessionManager.CurrentSessionId);

        void Pause(double seconds)
        {
            TamberEventManager.Raise(new ApplicationFocusEvent(false));
            TamberEventManager.Raise(new ApplicationPauseEvent(true));
            world.Device.Elapsed += (long)(seconds * 1000);
            TamberEventManager.Raise(new ApplicationPauseEvent(false));
            TamberEventManager.Raise(new ApplicationFocusEvent(true));
        }
    }

    private sealed class BrokenLamp : Component
    {
        private int frame;

        protected override void OnUpdate() => throw new InvalidOperationException($"Frame {++frame}");
    }
}
