using Quorvel.Config;
using Quorvel.CoreUtil;
using Quorvel.UserData;
using Server.Models.Data;

namespace Fablet.GameTests;

public sealed class DeviceSettingsTests : IDisposable
{
    private readonly GameWorld world = new();

    public DeviceSettingsTests() => TimeUtil.SetupStartPoint(new DateTime(2031, 5, 1, 12, 0, 0, DateTimeKind.Utc));

    public void Dispose() => world.Dispose();

    private static UserDataManager Settings => UserDataManager.Instance;

    [Fact]
    public void SettingsAreThereAfterARestart()
    {
        Assert.True(Settings.IsSoundOn && Settings.IsAdultContentOn && Settings.IsNotificationOn);
        Assert.Equal(-1, Settings.LanguageCode);
        Settings.SwitchAdultContent();
        Settings.ChangeLanguageCode(3, isRefresh: false);
        Settings.AddUserImageToBeWornList(UserImagePart.Outfit, "Model_1", "coat");
        Settings.SetQuestionnaireRecord("Lobby", new QuestionnaireRecord(3) { Progress = 2 });
        Settings.SetDebugOffsetTime(-90);
        Settings.AddStoryLastReadTimeRecords("D001");

        world.Restart();
        Assert.False(Settings.IsAdultContentOn);
        Assert.True(Settings.IsMusicOn);
        Assert.Equal((3, 1, TimeSpan.FromMinutes(-90)), (Settings.LanguageCode, Settings.GetUserImageToBeWornCount(UserImagePart.Outfit), Settings.GetDebugOffsetTime()));
        var answers = Settings.GetOrCreateQuestionnaireRecord("Lobby", QuestionnairePage.LobbyPrize);
        Assert.Equal((2, 3), (answers.Progress, answers.QuestionRecord.Count));
        Assert.Equal(new DateTime(2031, 5, 1, 12, 0, 0), DateTime.UnixEpoch.AddSeconds(Settings.StoryLastReadTimeRecords!["D001"]));
    }

    [Fact]
    public void TheFiveLatestSearchesAreKept()
    {
        foreach (var word in "abcdefd")
            Settings.AddSearchHistory(word.ToString());
        Assert.Equal(["d", "f", "e", "c", "b"], Settings.SearchHistory!);
    }

    [Fact]
    public void MailsOfOneSecondAreReadOneByOne()
    {
        Settings.CreatFakeMail("TITLE", "TEXT");
        Settings.CreatFakeMail("TITLE", "TEXT");
        var mails = Settings.FakeMail!;
        Settings.ReadFakeMail([mails[1].MailId!, "unknown"]);
        Assert.Equal([MailState.Unread, MailState.Read], mails.Select(mail => mail.State));
        Assert.Equal((13, "TITLE"), (mails[0].LanguageContentDict.Count, mails[0].LanguageContentDict["Fr"].Title));
    }
}
