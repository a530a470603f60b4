using Quorvel.UserData;

namespace Quorvel.UI;

/// <summary>Begins a chapter or a whole story anew, after asking.</summary>
public sealed class UIPopRestart : UIOrvaneAnimView
{
    [Field] private SceneObject NeedCostObj = null!, NotCostObj = null!;

    /// <summary>
    /// Begins the chapter anew. Hidden in the first one, where beginning the whole story anew does the same without a ticket, and in one that
    /// hasn't been begun.
    /// </summary>
    [Field] private SceneObject? ChapterWay;

    [Field] private UITextLocalization? StoryHint;

    private string _storyCode = "";
    private int _index = -1;

    private static PlayerDataManager Player => PlayerDataManager.Instance;

    public void SetStoryInfo(string storyCode, int index)
    {
        (_storyCode, _index) = (storyCode, index);
        var isFree = Player.IsDonotNeedKey(storyCode);
        NotCostObj.SetActive(isFree);
        NeedCostObj.SetActive(!isFree);
        ChapterWay?.SetActive(index > 1 && Player.CanRestartChapter(storyCode, index));
        // Its other chapters cost no tickets.
        if (isFree && StoryHint.Alive())
            StoryHint.text = "RESTART_CHAPTER_HINT";
    }

    public override void Open() => OpenWith(Manager, overlap: true);

    public override void Close()
    {
        TamberEventManager.Raise(new RefreshStoryLauncherViewEvent());
        base.Close();
    }

    public override void Resume()
    {
        base.Resume();
        EnableAllButtons();
    }

    public void OnRestartChapterButton() => Ask(() =>
    {
        if (!Player.CanRestartChapter(_storyCode, _index))
            CloseWith(ShowRestartChapterWarning);
        else
            TryFetchStoryDetail(PayAndRestartChapter);
    });

    public void OnRestartBookButton() => Ask(() =>
    {
        if (!Player.CanRestartBook(_storyCode))
            CloseWith(ShowRestartBookWarning);
        else
            TryFetchStoryDetail(() =>
            {
                Player.RestartStory(_storyCode);
                AnalyticsUtility.ResetBook(_storyCode);
                CloseWith(ShowRestartSuccessWarning);
            });
    });

    /// <summary>What the story remembers must be here before it can be changed.</summary>
    public void TryFetchStoryDetail(Action callback)
    {
        if (Player.GetStoryDetail(_storyCode) is not null)
        {
            callback();
            return;
        }
        TamberEventManager.Raise(FullScreenLock.LockEvent);
        Player.FetchStoryDetail(_storyCode, (_, isFetched) =>
        {
            TamberEventManager.Raise(FullScreenLock.UnlockEvent);
            if (!this.Alive())
                return;
            if (isFetched)
                callback();
            else
                WarnOfNetwork();
        });
    }

    public static void ShowRestartChapterWarning() => UITipCache.Instance.AddTipsDict("WARNING_RESTARTCHAPTER");

    public static void ShowRestartBookWarning() => UITipCache.Instance.AddTipsDict("WARNING_RESTARTBOOK");

    public static void ShowRestartSuccessWarning() => UITipCache.Instance.AddTipsDict("WARNING_RESTART_SUCCESS");

    private void Ask(Action onYes)
    {
        DisableAllButtons();
        var question = UIPopCommonWarningMin.CreateView(
            "RESTART_WARNING_CONTENT", "RESTART_WARNING_TITLE", "BTN_YES", "BTN_NO", bSingleButton: false, isCareful: true);
        if (question is null)
        {
            EnableAllButtons();
            return;
        }
        question.RegisterButton(onYes, EnableAllButtons);
        question.Open();
    }

    private void PayAndRestartChapter()
    {
        if (Player.IsDonotNeedKey(_storyCode))
            RestartChapter();
        else if (!Player.HasTickets(1))
            OpenOffer();
        else
            Player.CostTicket(1, true, _ =>
            {
                TamberEventManager.Raise(new UpdateStatusCount(Item.Ticket));
                RestartChapter();
            }, () =>
            {
                if (Player.HasTickets(1))
                    WarnOfNetwork();
                else
                    OpenOffer();
            }, ItemUseSource.use_reset_chapter);
    }

    private void OpenOffer()
    {
        if (!this.Alive())
            return;
        EnableAllButtons();
        if (WindowManager.Instance?.LoadPanel<UIPopNotEnoughTicket>(nameof(UIPopNotEnoughTicket)) is not { } offer)
            return;
        offer.StoryCode = _storyCode;
        offer.Open();
    }

    private void RestartChapter()
    {
        StoryDirector.Instance.SDM.RestartChapter(_storyCode, _index, isSave: true);
        AnalyticsUtility.ResetChapter(_storyCode, _index);
        CloseWith(ShowRestartSuccessWarning);
    }

    private void WarnOfNetwork()
    {
        if (!this.Alive())
            return;
        EnableAllButtons();
        UIPopCommonWarningMin.AboutNetwork()?.Open();
    }

    private void CloseWith(Action showTip)
    {
        Close();
        showTip();
    }
}
