using Quorvel.CoreUtil;
using Quorvel.RedpointSystem;
using Quorvel.UI;

namespace Quorvel.UserData;

// The jigsaw: its pictures, its coins, and the mails that pay out what is left of them at the end.
public sealed partial class PlayerDataManager
{
    public JigsawEvent PuzzleEvent => Events.JigsawEvent;

    public string? PuzzleEventId => PuzzleEvent.EventId;

    /// <summary>By picture.</summary>
    public Dictionary<string, JigsawData> PuzzleDatas => PuzzleEvent.Jigsaws ??= [];

    /// <summary>Purchases in each place of the shop.</summary>
    public List<int> PuzzleEventShopBuyRecord => PuzzleEvent.ShopBuyRecord ??= [.. new int[ShopSlots]];

    public int PuzzleCoin => PuzzleEvent.JigsawCoin;

    public List<MailModel>? JigsawPuzzleFakeMail => playerModel?.EventModule.JigsawEvent.JigsawPuzzleFakeMail;

    public void StartNewPuzzleActivity(EntityActivityPuzzle.Data config) => Change(() => Events.JigsawEvent = new JigsawEvent
    {
        EventId = config.ActivityID,
        ShopBuyRecord = [.. new int[ShopSlots]],
        RewardClaimedState = [],
        JigsawPuzzleFakeMail = PuzzleEvent.JigsawPuzzleFakeMail,
    });

    /// <summary>Coins that are left become diamonds in a mail.</summary>
    public void TryClosePuzzleActivity()
    {
        TellEnd<PuzzleOpenOrCloseEvent>(PuzzleEventId);
        PayOutPuzzleCoins();
    }

    public void PayOutPuzzleCoins()
    {
        if (PuzzleCoin <= 0)
            return;
        // Rounded up; a table without a rate still pays one.
        var rate = DataEntityManager.Instance.ActivityPuzzle.FirstOrDefault()?.ToDiamondRate ?? 0;
        CreatJigsawPuzzleFakeMail("JIGSAW_END_EMAIL_TITLE", "JIGSAW_END_EMAIL_DESC", rate <= 0 ? 1 : (PuzzleCoin + rate - 1) / rate);
    }

    /// <param name="title">A text id, as is the description.</param>
    public void CreatJigsawPuzzleFakeMail(string title, string description, int diamondCount)
    {
        var now = TimeUtil.MilliTimestamp;
        PuzzleEvent.JigsawCoin = 0;
        AddJigsawPuzzleFakeMail(new MailModel
        {
            MailId = NewJigsawMailId(),
            ParentSystemMailId = "",
            UserId = UserId,
            LanguageContentDict = UserDataManager.Instance.CreateMailContent(title, description),
            IconName = "Default",
            Diamond = diamondCount,
            SendTime = now,
            CreateTime = now,
        });
        TamberEventManager.Raise(new RefreshMailListEvent());
    }

    public void AddJigsawPuzzleFakeMail(MailModel mail) => Change(() => (PuzzleEvent.JigsawPuzzleFakeMail ??= []).Add(mail));

    /// <summary>What was not collected stays: it is the player's, whoever plays on this device next.</summary>
    public void ClearJigsawPuzzleFakeMail()
    {
        if (JigsawPuzzleFakeMail is not { Count: > 0 } mails || mails.RemoveAll(mail => mail.IsRewardCollected || mail.Diamond == 0) == 0)
            return;
        UpdateDirtyFlag();
        Save();
    }

    public void ReadJigsawPuzzleFakeMail(IEnumerable<string> mailIds) => SetJigsawMails(mailIds, MailState.Read);

    public void DeleteJigsawPuzzleFakeMail(IEnumerable<string> mailIds) => SetJigsawMails(mailIds, MailState.Deleted);

    /// <summary>A mail counts as paid when the server has paid it.</summary>
    public void CollectJigsawPuzzleFakeMail(IEnumerable<string> mailIds, Action? onSuccess = null, Action? onFailed = null)
    {
        var waiting = FindJigsawMails(mailIds).Where(mail => !mail.IsRewardCollected).ToList();
        if (waiting.Count == 0)
        {
            onSuccess?.Invoke();
            return;
        }
        var diamonds = waiting.Sum(mail => mail.Diamond);
        AddItems([new ItemGroup(Item.Diamond, diamonds)], false, string.Join(' ', waiting.Select(mail => mail.MailId)),
            (_, _, _) =>
            {
                Change(() => waiting.ForEach(mail => (mail.State, mail.IsRewardCollected) = (MailState.Read, true)));
                RedpointManager.Instance.TriggerRedpoint(RedpointEventType.CollectMail);
                AnalyticsUtility.RewardGet("", nameof(ItemSource.res_jigsaw_end), (int)Item.Diamond, diamonds);
                UIPopCommonReward.PopReward([new ItemGroup(Item.Diamond, diamonds)], null, () => TamberEventManager.Raise(new UpdateStatusCount(Item.Diamond)));
                onSuccess?.Invoke();
            },
            onFailed, ItemSource.res_jigsaw_end, -1);
    }

    public JigsawData? GetPuzzleActivityDataByName(string name) => PuzzleDatas.GetValueOrDefault(name);

    public void SaveNewPuzzleData(string name) => Change(() =>
        PuzzleDatas[name] = new JigsawData { JigsawName = name, CompletePartId = [], UnlockedPartId = [] });

    public int GetCompletePuzzlePictureCount() => PuzzleDatas.Values.Count(picture => picture.IsCompleted);

    /// <param name="index">Of the reward, counted from 0.</param>
    public void SetPuzzleRewardData(int index)
    {
        Change(() => (PuzzleEvent.RewardClaimedState ??= [])[index] = true);
        RedpointManager.Instance.TriggerRedpoint(RedpointEventType.JigsawPuzzle);
    }

    /// <param name="puzzlePartId">The piece that was just placed.</param>
    public void SetPuzzleCompleteData(string name, List<int> completeList, int puzzlePartId, int pictureId, int puzzlePieceId, bool isJigsawAllDone)
    {
        if (GetPuzzleActivityDataByName(name) is not { } picture)
            return;
        var isComplete = completeList.Count >= DataEntityManager.Instance.GetPuzzlePieces(name).Count;
        Change(() =>
        {
            picture.IsCompleted |= isComplete;
            picture.CompletePartId = completeList;
        });
        if (isComplete)
            RedpointManager.Instance.TriggerRedpoint(RedpointEventType.JigsawPuzzle);
        AnalyticsUtility.JigsawProgress(pictureId, puzzlePartId, pictureId, isJigsawAllDone);
    }

    public void SetPuzzleUnlockedData(string name, List<int> unlockedList)
    {
        if (GetPuzzleActivityDataByName(name) is { } picture)
            Change(() => picture.UnlockedPartId = unlockedList);
    }

    public void SetPuzzleEventShopBuyRecordData(int shopItemId) => Change(() => PuzzleEventShopBuyRecord[shopItemId]++);

    /// <param name="isShopBuy">Reported as a purchase, not as a gain.</param>
    public void SetPuzzleCoinData(int puzzleCoinCount, bool isAdd, string itemSource, bool isShopBuy)
    {
        Change(() => PuzzleEvent.JigsawCoin += isAdd ? puzzleCoinCount : -puzzleCoinCount);
        if (!isAdd)
            AnalyticsUtility.ResUseItem((int)Item.JigsawCoin, Math.Abs(puzzleCoinCount), nameof(ItemUseSource.use_unlock_jigsaw_piece));
        else if (!isShopBuy)
            AnalyticsUtility.RewardGet("", itemSource, (int)Item.JigsawCoin, puzzleCoinCount);
    }

    /// <summary>Several mails can come within a second.</summary>
    private string NewJigsawMailId()
    {
        var first = $"JigsawPuzzleFakeMail_{TimeUtil.Timestamp}";
        var id = first;
        for (var number = 2; JigsawPuzzleFakeMail?.Exists(mail => mail.MailId == id) == true; number++)
            id = $"{first}_{number}";
        return id;
    }

    private IEnumerable<MailModel> FindJigsawMails(IEnumerable<string> mailIds) =>
        mailIds.Select(id => JigsawPuzzleFakeMail?.Find(mail => mail.MailId == id)).OfType<MailModel>();

    private void SetJigsawMails(IEnumerable<string> mailIds, MailState state)
    {
        foreach (var mail in FindJigsawMails(mailIds))
            mail.State = state;
        UpdateDirtyFlag();
        Save();
    }
}
