using Fablet.Engine;
using Quorvel.Config;
using Quorvel.UI;
using Quorvel.UserData;
using Server.Models.Data;

namespace Fablet.GameTests.Features;

public sealed class MailboxTests : IDisposable
{
    private readonly LobbyScreen screen = new();

    public void Dispose() => screen.Dispose();

    [Fact]
    public void AGiftIsPaidOnceAndTheMailCanGo()
    {
        PlayerDataManager.Instance.CreatJigsawPuzzleFakeMail("JIGSAW_END_EMAIL_TITLE", "JIGSAW_END_EMAIL_DESC", 12);
        var before = PlayerDataManager.Instance.DecentHat;
        OpenBox();
        screen.Save("mailbox");
        screen.Tap<UISubviewMailBoxView>("Mail");
        screen.Run(0.5f);
        screen.Save("mail");
        screen.Tap<UIPopMail>("Collect");
        screen.Run(0.6f);
        Assert.Equal(before + 12, PlayerDataManager.Instance.DecentHat);
        screen.Tap<UIPopCommonReward>("Collect");
        screen.Run(0.5f);
        Assert.False(Scenes.FindFirst<UIPopMail>()!.Object.FindDeep("Collect")!.ActiveSelf);
        screen.Tap<UIPopMail>("Delete");
        screen.Run(0.5f);
        Assert.True(Scenes.FindFirst<UISubviewMailBoxView>()!.Object.FindDeep("Empty")!.ActiveInHierarchy);
        screen.Save("mailbox_empty");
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
        Assert.Equal(500, rows.Children.Count(row => row.ActiveSelf));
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
        foreach (var row in DataEntityManager.Instance.GetDailyTaskInfoList().Keys)
            PlayerDataManager.Instance.DeleteDailyTaskDict(row);
        Quorvel.TamberEventManager.Raise(new RefreshTaskViewEvent());
        screen.Run(0.5f);
        screen.Save("tasks_done");
        screen.Tap<UISubviewTaskView>("Back");
        screen.Run(0.5f);
        Assert.Null(Scenes.FindFirst<UISubviewTaskView>());
    }

    private void OpenBox()
    {
        SubviewManager.Instance!.LoadPanel<UISubviewMailBoxView>(nameof(UISubviewMailBoxView))!.Open();
        screen.Run(1.2f);
    }
}
