using Quorvel.Analytics;
using Quorvel.Config.Remote;
using Quorvel.Login;
using Quorvel.MailSystem;
using Quorvel.RedpointSystem;
using Quorvel.TaskSystem;
using Quorvel.UserData;
using Server.Models.Data;
using Server.Models.Response;

namespace Fablet.GameTests;

public sealed class ProfileTests : IDisposable
{
    private readonly GameWorld world = new();

    public ProfileTests() => GameWorld.LogIn();

    public void Dispose() => world.Dispose();

    private static PlayerDataManager Player => PlayerDataManager.Instance;

    [Fact]
    public void EachPlayerHasAWardrobeOfHisOwnAlsoAfterARestart()
    {
        Player.AddUserImageOutfit("Model_1", "coat");
        Player.AddUserImageOutfit("Model_1", "coat");
        Player.SetUserImageAccessory("Model_1", "AccessoryHead", "hat");
        Player.SetUserImageModel("Model_1");
        GameWorld.LogIn(new SimplePlayerModel { UserId = 8 });
        Assert.Equal(("", null), (Player.UserImageModel, Player.GetUserImageModel("Model_1")));

        world.Restart();
        GameWorld.LogIn();
        var worn = Player.GetUserImageModel(Player.UserImageModel)!;
        Assert.Equal(["coat"], worn.Outfits);
        Assert.Equal("hat", worn.SelectedAccessories["AccessoryHead"]);
    }

    [Fact]
    public void NothingOfOnePlayerIsLeftWhenAnotherLogsIn()
    {
        Player.CreateNewStory("S001");
        Player.SetStatus(UserStatus.SearchGameTutorial, 1);
        var (tasks, mails, badges) = (TaskManager.Instance, MailManager.Instance, RedpointManager.Instance);
        Player.SaveLocal();
        GameWorld.LogIn();
        Assert.Same(tasks, TaskManager.Instance);

        GameWorld.LogIn(new SimplePlayerModel { UserId = 8 });
        Assert.False(Player.HasReadStory("S001") || Player.ContainsStoryDetail("S001") || Player.IsSearchGameTutorialOver());
        Assert.False(tasks == TaskManager.Instance || mails == MailManager.Instance || badges == RedpointManager.Instance);

        Player.SaveLocal();
        GameWorld.LogIn();
        Assert.True(Player.HasReadStory("S001") && Player.IsSearchGameTutorialOver());
    }

    [Fact]
    public void APlayerHasANameAndATierFromTheBeginning()
    {
        Assert.Equal(("User_7", "0", ELoginType.None), (Player.UserName, Player.Avatar, Player.LoginType));
        Player.SetUserTier(2);
        Player.SetUserTier(3);
        Player.RefreshNameAndAvatar(new SocialModule { Google = new GoogleData { DisplayName = "Ada" } });
        Assert.Equal(("Ada", 2), (Player.UserName, Player.UserTier));
    }

    /// <summary>What is no answer leaves the name as it is.</summary>
    [Theory]
    [InlineData("""{"id":"1","name":"Ada","picture":{"data":{"url":"x"}}}""", "Ada")]
    [InlineData("{}", "User_7")]
    [InlineData("} busy {", "User_7")]
    [InlineData("{busy}", "User_7")]
    public void TheSocialNetworkNamesWhoSignedInThere(string answer, string name)
    {
        (SignInProvider.Ask, DeviceSocialNetwork.Person) = (static (_, name) => name("Ada"), answer);
        var isSignedIn = false;
        FacebookWrapper.LogInWithDefaultPermission(_ => isSignedIn = true);
        world.WaitUntil(() => isSignedIn);
        Player.RefreshNameAndAvatar(new SocialModule { Facebook = new FacebookData() });
        world.Host.Step();
        Assert.Equal(name, Player.UserName);
    }

    [Fact]
    public void NewStoriesAreRecommendedBeforeBegunOnesAndReadOnesNotAtAll()
    {
        GameConfigManager.Instance.InitializeBaseInfo(new RpServerBaseInfoModel
        {
            Stories = [Story("S001", "Read", "Begun", "Gone", "New", "Adult"), Story("Read"), Story("Begun"), Story("New"), Story("Adult", isAdult: true)],
        });
        foreach (var (code, chapter) in new[] { ("Read", 2), ("Begun", 1) })
        {
            Player.CreateNewStory(code);
            Player.GetStoryBrief(code)!.CurChapterIndex = chapter;
        }
        UserDataManager.Instance.SwitchAdultContent();
        Assert.Equal(["New", "Begun"], Player.GetRecommendedStories("S001", isSimilar: true)!);
        Assert.Null(Player.GetRecommendedStories("S001", isSimilar: false));

        Player.LastStory = "Adult";
        Assert.Equal("S001", Player.GetFixedLastStory());
        UserDataManager.Instance.SwitchAdultContent();
        Assert.Equal("Adult", Player.GetFixedLastStory());
    }

    private static StoryInfoModel Story(string code, params string[] similar) => Story(code, isAdult: false, similar);

    private static StoryInfoModel Story(string code, bool isAdult, params string[] similar) => new()
    {
        Code = code,
        Stacking = true,
        AdultContent = isAdult,
        TotalChapterCount = 2,
        Chapters = [new ChapterInfo { ID = 1 }, new ChapterInfo { ID = 2 }],
        SimilarStories = [.. similar],
    };
}
