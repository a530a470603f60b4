using Quorvel.CoreUtil;
using Quorvel.RedpointSystem;
using Quorvel.UI;
using Quorvel.UserData;

namespace Quorvel.MailSystem;

/// <summary>
/// The player's mails: those of the server, and those that the game writes itself, which the server never sees. A change counts when
/// whoever keeps the mail has made it.
/// </summary>
public sealed class MailManager : SimpleSingleton<MailManager>
{
    private List<MailModel> _mails = [];
    private bool _hasGetMailHistory, _isInFetchingMails;

    /// <summary>Answers to an account that has left are not for the next one.</summary>
    private int account;

    /// <summary>Seconds between two looks at the server.</summary>
    public static int MailGetCD => DataEntityManager.Instance.GetKVInt("MailGetCD");

    public DateTime LastGetMailTime { get; private set; } = TimeUtil.UnixEpoch;

    public List<MailModel> Mails => [.. LocalMails, .. JigsawMails, .. _mails];

    private static List<MailModel> LocalMails => UserDataManager.Instance.FakeMail ?? [];

    private static List<MailModel> JigsawMails => PlayerDataManager.Instance.JigsawPuzzleFakeMail ?? [];

    /// <summary>False before the login, when it is too early for another look, or when one is under way.</summary>
    public bool RequestMails()
    {
        if (!RequestManager.HasSession || _isInFetchingMails || (_hasGetMailHistory && LastGetMailTime.AddSeconds(MailGetCD) > TimeUtil.UtcNow))
            return false;
        LastGetMailTime = TimeUtil.UtcNow;
        GetAllMails(null, null);
        return true;
    }

    public void GetAllMails(Action? onSuccess, Action? onFailed)
    {
        _isInFetchingMails = true;
        var asked = account;
        RequestGetAllMails(mails =>
        {
            if (asked != account)
                return;
            (_hasGetMailHistory, _isInFetchingMails) = (true, false);
            _mails = [.. (mails ?? []).Where(static mail => mail?.SendTime <= TimeUtil.MilliTimestamp)];
            LastGetMailTime = TimeUtil.UtcNow;
            TamberEventManager.Raise(new RefreshMailListEvent());
            onSuccess?.Invoke();
        }, () =>
        {
            if (asked != account)
                return;
            (_hasGetMailHistory, _isInFetchingMails) = (false, false);
            LogUtil.Error("Get All Mails Fail!");
            // Whoever waits for them shows what is known.
            TamberEventManager.Raise(new RefreshMailListEvent());
            onFailed?.Invoke();
        });
    }

    public void RequestGetAllMails(Action<List<MailModel>?>? onSuccess, Action? onFailed) =>
        RequestManager.Instance.GetAllMails(reply => onSuccess?.Invoke(reply?.Mails), onFailed);

    /// <summary>Another account comes.</summary>
    public void ClearMail()
    {
        account++;
        LastGetMailTime = TimeUtil.UnixEpoch;
        (_hasGetMailHistory, _isInFetchingMails) = (false, false);
        _mails = [];
        UserDataManager.Instance.ClearFakeMail();
        PlayerDataManager.Instance.ClearJigsawPuzzleFakeMail();
    }

    public void ReadMail(string mailId, Action? onSuccess, Action? onFailed)
    {
        if (Has(LocalMails, mailId))
            UserDataManager.Instance.ReadFakeMail([mailId]);
        else if (Has(JigsawMails, mailId))
            PlayerDataManager.Instance.ReadJigsawPuzzleFakeMail([mailId]);
        else
        {
            RequestReadMails([mailId], onSuccess, onFailed);
            return;
        }
        RedpointManager.Instance.TriggerRedpoint(RedpointEventType.ReadMail);
        onSuccess?.Invoke();
    }

    public void ReadMails(List<string> mailIds, Action? onSuccess, Action? onFailed)
    {
        UserDataManager.Instance.ReadFakeMail(mailIds);
        PlayerDataManager.Instance.ReadJigsawPuzzleFakeMail(mailIds);
        RequestReadMails(mailIds, onSuccess, onFailed);
    }

    public void RequestReadMails(List<string> mailIds, Action? onSuccess, Action? onFailed) => Ask(onSuccess, onFailed, (done, failed) =>
        RequestManager.Instance.ReadMails(mailIds, changed => done(() =>
        {
            ReadMailCallBack(changed.MailIds ?? []);
            RedpointManager.Instance.TriggerRedpoint(RedpointEventType.ReadMail);
        }), failed));

    public void ReadMailCallBack(List<string> mailIds) => SetState(mailIds, MailState.Read);

    public void DeleteMail(string mailId, Action? onSuccess, Action? onFailed)
    {
        if (Has(LocalMails, mailId))
            UserDataManager.Instance.DeleteFakeMail([mailId]);
        else if (Has(JigsawMails, mailId))
            PlayerDataManager.Instance.DeleteJigsawPuzzleFakeMail([mailId]);
        else
        {
            RequestDeleteMails([mailId], onSuccess, onFailed);
            return;
        }
        onSuccess?.Invoke();
    }

    public void DeleteMails(List<string> mailIds, Action? onSuccess, Action? onFailed)
    {
        UserDataManager.Instance.DeleteFakeMail(mailIds);
        PlayerDataManager.Instance.DeleteJigsawPuzzleFakeMail(mailIds);
        RequestDeleteMails(mailIds, onSuccess, onFailed);
    }

    public void RequestDeleteMails(List<string> mailIds, Action? onSuccess, Action? onFailed) => Ask(onSuccess, onFailed, (done, failed) =>
        RequestManager.Instance.DeleteMails(mailIds, changed => done(() => DeleteMailCallBack(changed.MailIds ?? [])), failed));

    public void DeleteMailCallBack(List<string> mailIds) => SetState(mailIds, MailState.Deleted);

    public void CollectMail(string mailId, EMailSource source, Action? onSuccess, Action? onFailed)
    {
        if (Has(LocalMails, mailId))
        {
            UserDataManager.Instance.CollectFakeMail([mailId]);
            onSuccess?.Invoke();
        }
        else if (Has(JigsawMails, mailId))
            PlayerDataManager.Instance.CollectJigsawPuzzleFakeMail([mailId], onSuccess, onFailed);
        else
            RequestCollectMailRewards([mailId], source, onSuccess, onFailed);
    }

    public void RequestCollectMailRewards(List<string> mailIds, EMailSource source, Action? onSuccess, Action? onFailed) =>
        PlayerDataManager.Instance.CollectMailRewards(mailIds, source, (coins, diamonds, tickets, collected) =>
        {
            ReadMailCallBack(collected);
            RedpointManager.Instance.TriggerRedpoint(RedpointEventType.CollectMail);
            List<ItemGroup> rewards = [new(Item.Coin, coins), new(Item.Ticket, tickets), new(Item.Diamond, diamonds)];
            rewards.RemoveAll(static item => item.ItemCount == 0);
            if (rewards.Count > 0)
                UIPopCommonReward.PopReward(rewards, null, null);
            onSuccess?.Invoke();
        }, onFailed);

    protected override bool IsOfPlayer => true;

    protected override void Init()
    {
        base.Init();
        RequestMails();
    }

    private static bool Has(List<MailModel> mails, string mailId) => mails.Exists(mail => mail.MailId == mailId);

    /// <summary>The player waits, without a sign.</summary>
    private static void Ask(Action? onSuccess, Action? onFailed, Action<Action<Action>, Action> request)
    {
        TamberEventManager.Raise(FullScreenLock.LockWithoutUIEvent);
        request(change =>
        {
            TamberEventManager.Raise(FullScreenLock.UnlockEvent);
            change();
            onSuccess?.Invoke();
        }, () =>
        {
            TamberEventManager.Raise(FullScreenLock.UnlockEvent);
            onFailed?.Invoke();
        });
    }

    private void SetState(List<string> mailIds, MailState state)
    {
        foreach (var id in mailIds)
            if (_mails.Find(mail => mail.MailId == id) is { } mail)
                mail.State = state;
    }
}
