using System.Globalization;
using Quorvel;
using Quorvel.UI;
using Quorvel.UserData;
using Server.Models.Response;

/// <summary>
/// One paid order on its way to its goods: the server checks the receipt, then it adds them. Wherever this stops, the journal still has the
/// order, the next start begins again, and the server adds the goods of one order once.
/// </summary>
internal sealed class PurchaseRun(IAPData order, bool isReissue, Action ended)
{
    /// <summary>The order is in the player's totals.</summary>
    private const string Booked = "isBooked";

    /// <summary>How much was in the piggy bank when it was sold.</summary>
    public const string PiggyBankDiamonds = "PiggyBankDiamonds";

    /// <summary>Item and count that a secret box has drawn.</summary>
    private const string Prize = "prize";

    private const string Currency = "USD";
    private const float CentsPerDollar = 100;

    private readonly string orderId = order.OrderID!;
    private readonly string productId = order.ProductId!;
    private readonly Dictionary<string, string> tokens = order.Tokens;
    private readonly int userId = PlayerDataManager.Instance.UserId;
    private readonly EntityStoreInfo.Data? row = StoreGoods.RowOf(order.ProductId!);
    private readonly EntityPackage.Data? package = DataEntityManager.Instance.GetPackageByProductID(order.ProductId!);

    private static PlayerDataManager Player => PlayerDataManager.Instance;

    private static ActivitiesManager Activities => ActivitiesManager.Instance;

    /// <summary>The game's own name of what was bought.</summary>
    private string ShopId => row?.ProductId ?? package?.ProductId ?? "";

    private ItemSource Source => ShopId == "DiamondCard" ? ItemSource.res_diamond_card : ItemSource.res_purchase;

    private bool IsSecretBox => package is not null && ShopId == Activities.SecretBoxPurchaseId;

    /// <summary>Nobody else has logged in meanwhile.</summary>
    private bool IsSamePlayer => Player.IsValid() && Player.UserId == userId;

    public void Begin()
    {
        AnalyticsUtility.StartServerVerify(orderId, productId);
        Player.SetIAPState(orderId, IAPState.BeginVerify);
        if (!GameCheat.IsPurchaseWait || UIPopCommonWarningMin.CreateView("ACCOUNT_DELETION_SUCCESS_TITLE", "GAMELOAD_DOWNLOADSIZE_CONFIRM", "", "", bSingleButton: true) is not { } pause)
        {
            Ask();
            return;
        }
        // A tester stretches the time between paying and checking.
        TamberEventManager.Raise(FullScreenLock.UnlockEvent);
        pause.RegisterButton(() =>
        {
            TamberEventManager.Raise(FullScreenLock.LockEvent);
            Ask();
        }, null);
        pause.Open();
    }

    private void Ask()
    {
        if (ReceiptTokens.Read(tokens) is not { } proof)
        {
            Refuse();
            return;
        }
        RequestManager.Instance.PurchaseVerify(productId, proof.Receipt, proof.Signature, proof.PurchaseToken, orderId, proof.Cents, OnVerified, OnFailed);
    }

    private void OnVerified(RpPurchaseVerifyModel reply)
    {
        if (!IsSamePlayer)
        {
            End();
            return;
        }
        Log.Info($"[OrvaneIAPUtility] Verify success {reply.Environment}");
        Player.SetIAPState(orderId, IAPState.Verified);
        if (tokens.TryAdd(Booked, "true"))
            Book(reply.Environment ?? "");
        if (ShopId == ActivitiesManager.ReadingLicensePurchaseId && Player.ReadingRewardId < 1)
            // Between two seasons it would be lost: it waits for the next.
            End();
        else
            Give();
    }

    private void OnFailed(ECode code, string? message)
    {
        Log.Warning($"[OrvaneIAPUtility] Purchase Verify failed {code} : {message}");
        AnalyticsUtility.ServerVerifyResult(orderId, productId, false, (int)code);
        TamberEventManager.Raise(FullScreenLock.UnlockEvent);
        switch (code)
        {
            case ECode.ThirdPartyServerUnavailable when UIPopCommonWarningMin.CreateView("VERIFY_SERVER_UNAVAILABLE_CONTENT", "VERIFY_SERVER_UNAVAILABLE_TITLE",
                "VERIFY_SERVER_UNAVAILABLE_RETRY", "", bSingleButton: true) is { } question:
                question.RegisterButton(() =>
                {
                    TamberEventManager.Raise(FullScreenLock.LockEventForIAP);
                    OrvaneIAPUtility.Instance.Verify(order, isReissue);
                }, null);
                question.Open();
                End();
                break;
            case ECode.PurchaseVerifyError or ECode.HistoryReceipt:
                Refuse();
                break;
            default:
                // No word about the receipt: it is shown again at the next start.
                End();
                break;
        }
    }

    /// <summary>The receipt is worth nothing. The order stays in the journal for whoever looks into it.</summary>
    private void Refuse()
    {
        if (IsSamePlayer)
        {
            Player.SetIAPState(orderId, IAPState.Failed);
            Player.Save();
            TellRefusal(orderId);
        }
        End();
    }

    internal static void TellRefusal(string orderId)
    {
        if (UIPopCommonWarningMax.CreateView("PURCHASE_REFUSED", "PURCHASE_REFUSED_TITLE", "", "", bSingleButton: true) is not { } notice)
            return;
        notice.RefreshContentText("PURCHASE_REFUSED", new Dictionary<string, string> { ["ORDER"] = orderId });
        notice.Open();
    }

    private void Book(string environment)
    {
        var cents = row?.PriceUSD ?? package?.PriceUSD ?? 0;
        Player.AddTotalPayAmount(cents);
        Player.AddTotalPayTimes(1);
        Player.SetLatestPaidTime();
        TamberEventManager.Raise(new ChoicePaymentEvent(cents / CentsPerDollar));
        TamberEventManager.Raise(new OnPlayerGroupingChangeEvent());
        TamberEventManager.Raise(new WatchAdRefreshEvent());
        AnalyticsUtility.ServerVerifyResult(orderId, productId, true, -1);
        AnalyticsUtility.PayRecharge(orderId, productId, OrvaneIAPUtility.Instance.PayOrigin.ToString(), tokens.GetValueOrDefault("DayPassStoryCode", ""),
            Player.TotalPayTimes == 1, cents / CentsPerDollar, environment);
        AnalyticsUtility.AdjustPurchase(cents / CentsPerDollar, Currency, environment, tokens.GetValueOrDefault(ReceiptTokens.TransactionId));
        AnalyticsUtility.UpdatePaymentProperties();
        AnalyticsUtility.TrackZEVEvent(Currency, cents);
        // Not once more after a crash.
        Player.SaveLocal();
    }

    private void Give()
    {
        var goods = Goods();
        if (goods.Count == 0)
        {
            Complete(goods);
            return;
        }
        var cardEnds = Source == ItemSource.res_diamond_card ? new DateTimeOffset(Player.DiamondCardExpireTime, TimeSpan.Zero).ToUnixTimeSeconds() : -1;
        ItemGrant.Give(goods, $"{ShopId}#{orderId}", Source, () => Complete(goods), End, cardEnds);
    }

    private List<ItemGroup> Goods()
    {
        // The product may be another one in the next round.
        if (tokens.TryGetValue(PiggyBankDiamonds, out var saved))
            return int.TryParse(saved, out var diamonds) && diamonds > 0 ? [new ItemGroup(Item.Diamond, diamonds)] : [];
        if (row is not null)
        {
            var counts = row.FirstSwitch && Player.IsFirstStorePay(row.ProductId) ? row.FirstItemCountList : row.ItemCountList;
            return [.. row.ItemList.Zip(counts, static (item, count) => new ItemGroup(item, count))];
        }
        if (package is null)
            return [];
        List<ItemGroup> goods = [.. package.ItemList.Zip(package.ItemCountList, static (item, count) => new ItemGroup(item, count))];
        // After the end of the event the box holds what it surely holds.
        if (IsSecretBox && DrawPrize() is { } prize)
            goods.Add(prize);
        return goods;
    }

    /// <summary>Drawn once for an order, however often it takes until it is given.</summary>
    private ItemGroup? DrawPrize()
    {
        if (tokens.GetValueOrDefault(Prize)?.Split(' ') is [var item, var count])
            return new ItemGroup(int.Parse(item, CultureInfo.InvariantCulture), int.Parse(count, CultureInfo.InvariantCulture));
        if (Activities.GetSecretBoxRandomReward() is not { } prize)
            return null;
        tokens[Prize] = FormattableString.Invariant($"{prize.ItemId} {prize.ItemCount}");
        Player.UpdateDirtyFlag();
        Player.SaveLocal();
        return prize;
    }

    /// <summary>What changes here is saved as one: goods without an end of the order, or the other way round, are never on the disk.</summary>
    private void Complete(List<ItemGroup> goods)
    {
        if (!IsSamePlayer)
        {
            End();
            return;
        }
        Player.AddStorePayTimes(ShopId);
        Player.SetLatestPaidLoginDays();
        Player.RemoveIAPData(orderId);
        if (row is null)
            Player.IsPackageBought = true;
        GiveRights();
        Player.Save();
        OrvaneIAPUtility.Instance.IAPController.Confirm(tokens.GetValueOrDefault(ReceiptTokens.TransactionId));

        Report(goods);
        Tell(goods);
        TaskManager.Instance.TriggerTask(new PurchasePackageTaskEvent(ShopId));
        TamberEventManager.Raise(new RefreshStoreViewEvent());
        End();
    }

    /// <summary>What isn't counted: cards, passes, and events that are over with the purchase.</summary>
    private void GiveRights()
    {
        switch (ShopId)
        {
            case "DiamondCard":
                Player.PurchaseDiamondCard();
                TamberEventManager.Raise(new HideDiamondStatusEvent());
                AnalyticsUtility.UpdateDiamondCardProperty();
                break;
            case DayPassManager.DayPassPurchaseId:
                if (tokens.GetValueOrDefault("DayPassStoryCode") is { Length: > 0 } story)
                    Player.AddDayPassCard(story);
                else
                    Log.Error("DayPassStoryCode not exist!");
                TamberEventManager.Raise(new RefreshDayPassPopEvent());
                TamberEventManager.Raise(new PurchaseDayPassCardEvent());
                break;
            case ActivitiesManager.ReadingLicensePurchaseId:
                if (int.TryParse(tokens.GetValueOrDefault("ReadingLicenseId"), out var season) && season >= 1)
                {
                    Player.AddReadingRewardLicense(season);
                    TamberEventManager.Raise(new ReadingRewardLicenseSuccessEvent());
                }
                else
                    Log.Error("ReadingLicenseId not exist!");
                break;
            case var _ when tokens.ContainsKey(PiggyBankDiamonds):
                Activities.PurchasePiggyBankSuccessCallBack(tokens.GetValueOrDefault("PiggyBankActivityID", ""));
                break;
            case var id when package is not null && id == Activities.LimitedPackPurchaseId:
                Activities.PurchaseLimitedPackSuccessCallBack(id);
                TamberEventManager.Raise(new PurchaseLimitedPackSuccessEvent());
                break;
            case var id when package is not null:
                if (IsSecretBox)
                    Player.AddSecretBoxOpenBoxCount();
                if (DataEntityManager.Instance.JigsawShop.FindIndex(offer => offer.ProductId == id) is >= 0 and var place)
                    Player.SetPuzzleEventShopBuyRecordData(place);
                PackageManager.Instance.CheckProcess();
                TamberEventManager.Raise(new BuyPackageSuccessEvent(id));
                break;
        }
    }

    private void Report(List<ItemGroup> goods)
    {
        // What was drawn comes last.
        var drawn = IsSecretBox && tokens.ContainsKey(Prize) ? goods[^1] : null;
        foreach (var item in goods)
        {
            var source = item == drawn ? ItemSource.res_secretbox_random : IsSecretBox ? ItemSource.res_secretbox_confirmed : Source;
            AnalyticsUtility.RewardGet(orderId, source.ToString(), item.ItemId, item.ItemCount);
        }
        if (drawn is not null)
            AnalyticsUtility.SecretBox(Player.SecretBoxEvent.OpenBoxCount, drawn.ItemId, drawn.ItemCount);
    }

    private void Tell(List<ItemGroup> goods)
    {
        if (isReissue)
        {
            UserDataManager.Instance.CreatFakeMail("FAKEMAIL_REISSUE_TITLE", "FAKEMAIL_REISSUE_DES");
            foreach (var item in (Item[])[Item.Ticket, Item.Diamond, Item.Coin, Item.JigsawCoin])
                TamberEventManager.Raise(new UpdateStatusCount(item));
        }
        else if (goods.Count > 0 && !OpensBox(goods))
            UIPopCommonReward.PopReward(goods, null, null);
    }

    /// <summary>The view of the secret boxes, where it is open, shows what was in one when that has opened.</summary>
    private bool OpensBox(List<ItemGroup> goods)
    {
        if (!IsSecretBox)
            return false;
        var box = new BuySecretBoxPackageSuccessEvent(ShopId, goods);
        TamberEventManager.Raise(box);
        return box.IsShown;
    }

    /// <summary>Every way through a run ends here, once.</summary>
    private void End()
    {
        TamberEventManager.Raise(FullScreenLock.UnlockEvent);
        ended();
    }
}
