using Fablet.Engine;
using Quorvel.Config;
using Quorvel.CoreUtil;
using Quorvel.MailSystem;
using Quorvel.TaskSystem;
using Quorvel.UI;
using Quorvel.UserData;
using Server.Models.Data;

namespace Fablet.GameTests;

public sealed class MailboxTests : IDisposable
{
    private readonly LobbyScreen screen = new();

    public void Dispose() => screen.Dispose();

    [Fact]
    public void AGiftIsPaidOnceAndTheMailCanGo()
    {
        var player = PlayerDataManager.Instance;
        var (diamonds, tickets) = (player.Diamond, player.Ticket);
        MailManager.Instance.GetAllMails(null, null);
        screen.World.WaitUntil(static () => MailManager.Instance.Mails.Count > 0);
        // The server's, then the game's own.
        foreach (var (moreDiamonds, moreTickets) in new[] { (0, 5), (12, 5) })
        {
            if (moreDiamonds > 0)
                player.CreatJigsawPuzzleFakeMail("JIGSAW_END_EMAIL_TITLE", "JIGSAW_END_EMAIL_DESC", moreDiamonds);
            OpenBox();
            screen.Save("mailbox");
            var taken = Scenes.FindFirst<UIMailBoxListCell>()!.GiftTaken;
            Assert.False(taken.ActiveSelf);
            screen.Tap<UISubviewMailBoxView>("Mail");
            screen.Run(0.5f);
            screen.Save("mail");
            var collect = Scenes.FindFirst<UIPopMail>()!.Object.FindDeep("Collect")!;
            screen.Tap(collect);
            screen.Run(0.6f);
            Assert.Equal((diamonds + moreDiamonds, tickets + moreTickets), (player.Diamond, player.Ticket));
            screen.Tap<UIPopCommonReward>("Collect");
            screen.Run(0.5f);
            Assert.False(collect.ActiveSelf);
            Assert.True(taken.ActiveInHierarchy);
            // A tap too many costs no mail.
            screen.Tap(collect);
            screen.Run(0.5f);
            screen.Tap<UIPopMail>("Delete");
            screen.Run(0.5f);
            Assert.True(Scenes.FindFirst<UISubviewMailBoxView>()!.Object.FindDeep("Empty")!.ActiveInHierarchy);
            screen.Save("mailbox_empty");
            screen.Tap<UISubviewMailBoxView>("Back");
            screen.Run(0.5f);
        }
        Assert.Empty(screen.World.Faults);
    }

    [Fact]
    public void ADoubleTapThrowsOneMailAway()
    {
        for (var i = 0; i < 2; i++)
            UserDataManager.Instance.CreatFakeMail("FAKEMAIL_REISSUE_TITLE", "FAKEMAIL_REISSUE_DES");
        var mails = UserDataManager.Instance.FakeMail!;
        UserDataManager.Instance.ReadFakeMail(mails.Select(static mail => mail.MailId!));
        OpenBox();
        for (var taps = 0; taps < 2; taps++)
        {
            screen.TapAtOnce(Scenes.FindAll<UIMailBoxListCell>().Find(static cell => cell.DeleteButton.Object.ActiveInHierarchy)!.DeleteButton.Object);
            screen.Run(0.45f);
        }
        Assert.Single(mails, static mail => mail.State == MailState.Deleted);
    }

    /// <summary>Neither those of the template nor somebody else's.</summary>
    [Fact]
    public void AMailWithoutWordsOrSignatureShowsNone()
    {
        (PlayerDataManager.Instance.PuzzleEvent.JigsawPuzzleFakeMail ??= []).Add(new MailModel { MailId = "blank", CreateTime = long.MaxValue, SignatureType = (EMailSignature)9 });
        OpenBox();
        screen.Tap<UISubviewMailBoxView>("Mail");
        screen.Run(0.5f);
        var row = Scenes.FindFirst<UISubviewMailBoxView>()!.Object.FindDeep("Mail")!;
        var mail = Scenes.FindFirst<UIPopMail>()!.Object;
        Assert.All([row.FindDeep("Title"), row.FindDeep("Words"), mail.FindDeep("Title"), mail.FindDeep("Words"), mail.FindDeep("Signature")],
            static words => Assert.Equal("", words!.Get<Label>()!.Text));
    }

    [Fact]
    public void TheButtonsOfALongLetterAreInReach()
    {
        var player = PlayerDataManager.Instance;
        player.CreatJigsawPuzzleFakeMail("JIGSAW_END_EMAIL_TITLE", "JIGSAW_END_EMAIL_DESC", 12);
        player.JigsawPuzzleFakeMail![0].LanguageContentDict!["En"].Description = string.Concat(Enumerable.Repeat("It goes on and on. ", 300));
        OpenBox();
        screen.Tap<UISubviewMailBoxView>("Mail");
        screen.Run(1);
        screen.Save("mail_long");
        var mail = Scenes.FindFirst<UIPopMail>()!.Object;
        Assert.All((string[])["Close", "Collect"], name => Assert.True(Focus.IsReachable(mail.FindDeep(name)!.Get<Button>()!)));
    }

    [Fact]
    public void FiveHundredMailsScroll()
    {
        for (var i = 0; i < 500; i++)
            (PlayerDataManager.Instance.PuzzleEvent.JigsawPuzzleFakeMail ??= []).Add(new MailModel
            {
                MailId = $"{i}", CreateTime = i, State = i % 3 == 0 ? MailState.Unread : MailState.Read, Diamond = i % 2,
                LanguageContentDict = { ["En"] = new() { Title = $"Mail {i} with a rather long title that goes on and on", SubTitle = "And a line below" } },
            });
        OpenBox();
        var rows = Scenes.FindFirst<UISubviewMailBoxView>()!.Object.FindDeep("Rows")!;
        // Made at once they would stop the game for a moment.
        Assert.InRange(rows.Children.Count(row => row.ActiveSelf), 12, 400);
        screen.Run(1.5f);
        // The server's own mail may have come meanwhile.
        Assert.InRange(rows.Children.Count(row => row.ActiveSelf), 500, 501);
        var clock = System.Diagnostics.Stopwatch.StartNew();
        for (var i = 0; i < 30; i++)
        {
            rows.Box.AnchoredPosition += new System.Numerics.Vector2(0, 150);
            screen.World.Host.Step();
        }
        screen.Save("mailbox_500");
        // A slow machine may take longer; a list that is laid out or drawn as a whole takes ten times as long.
        Assert.True(clock.Elapsed.TotalSeconds / 30 < 0.1, $"{clock.Elapsed.TotalMilliseconds / 30} ms a frame");
    }

    [Fact]
    public void TheDaysTasksShowWhatIsLeftToDo()
    {
        TaskManager.Instance.RefreshTask();
        TaskManager.Instance.TriggerTask(new ChoiceOptionTaskEvent(ChooseType.Free));
        SubviewManager.Instance!.LoadPanel<UISubviewTaskView>(nameof(UISubviewTaskView))!.Open();
        screen.Run(2);
        screen.Save("tasks");
        var choices = PlayerDataManager.Instance.GetDailyTaskDict((int)DailyTaskType.Choice_Free)!;
        // The day's last second still belongs to it.
        foreach (var (late, done) in new[] { (-500, 1), (0, 0) })
        {
            screen.World.Device.Elapsed += (long)(TimeUtil.UtcNow.Date.AddDays(1).AddMilliseconds(late) - TimeUtil.UtcNow).TotalMilliseconds;
            screen.Run(0.1f);
            Assert.Equal(done, choices.FinishedCount);
        }
        foreach (var row in DataEntityManager.Instance.GetDailyTaskInfoList().Keys)
            PlayerDataManager.Instance.DeleteDailyTaskDict(row);
        Quorvel.TamberEventManager.Raise(new RefreshTaskViewEvent());
        screen.Run(0.5f);
        screen.Save("tasks_done");
        screen.Tap<UISubviewTaskView>("Back");
        screen.Run(0.5f);
        Assert.Null(Scenes.FindFirst<UISubviewTaskView>());
    }

    /// <summary>Each moves up to where another one was.</summary>
    [Fact]
    public void TasksKeepTheirPicturesWhenOneIsDone()
    {
        TaskManager.Instance.RefreshTask();
        SubviewManager.Instance!.LoadPanel<UISubviewTaskView>(nameof(UISubviewTaskView))!.Open();
        screen.Run(1);
        var pictures = Pictures();
        TaskManager.Instance.TriggerTask(new FinishChapterTaskEvent(StoryPublisher.Default));
        screen.Run(1);
        var left = Pictures();
        Assert.Equal(pictures.Count - 1, left.Count);
        Assert.All(left, task => Assert.Same(pictures[task.Key], task.Value));

        static Dictionary<string, Sprite?> Pictures() => Scenes.FindFirst<UISubviewTaskView>()!.Object.GetAllInChildren<UITaskListCell>()
            .ToDictionary(static cell => cell.Content.text!, static cell => cell.Icon.Sprite);
    }

    private void OpenBox()
    {
        // As the lobby does.
        WindowManager.Instance!.LoadPage<UISubviewMailBoxView>()!.Open();
        screen.Run(1.2f);
    }
}
