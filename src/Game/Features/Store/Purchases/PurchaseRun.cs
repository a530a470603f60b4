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

    private readonly string orderId = order.OrderID!;
    private readonly string productId = order.ProductId!;
    private readonly Dictionary<string, string> tokens = order.Tokens;
    private readonly int userId = PlayerDataManager.Instance.UserId;
    private readonly PurchaseGoods goods = new(order);

    private static PlayerDataManager Player => PlayerDataManager.Instance;

    /// <summary>Nobody else has logged in meanwhile.</summary>
    private bool IsSamePlayer => Player.IsValid() && Player.UserId == userId;

    public void Begin()
    {
        if (!GameCheat.IsPurchaseWait
            || UIPopCommonWarningMin.CreateView("", "ACCOUNT_DELETION_SUCCESS_TITLE", "GAMELOAD_DOWNLOADSIZE_CONFIRM", "", bSingleButton: true) is not { } pause)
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
        AnalyticsUtility.StartServerVerify(orderId, productId);
        Player.SetIAPState(orderId, IAPState.BeginVerify);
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
        Book(reply.Environment ?? "");
        AddGoods();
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

    /// <summary>Once for an order, also after a crash.</summary>
    private void Book(string environment)
    {
        if (!tokens.TryAdd(Booked, "true"))
            return;
        var dollars = DealPlayerData() / OrvaneIAPUtility.CentsPerDollar;
        AnalyticsUtility.ServerVerifyResult(orderId, productId, true, -1);
        AnalyticsUtility.PayRecharge(orderId, productId, OrvaneIAPUtility.Instance.PayOrigin.ToString(), tokens.GetValueOrDefault("DayPassStoryCode", ""),
            Player.TotalPayTimes == 1, dollars, environment);
        AnalyticsUtility.AdjustPurchase(dollars, OrvaneIAPUtility.Currency, environment, tokens.GetValueOrDefault(ReceiptTokens.TransactionId));
        AnalyticsUtility.UpdatePaymentProperties();
        AnalyticsUtility.TrackZEVEvent(OrvaneIAPUtility.Currency, goods.PriceInCents);
        Player.SaveLocal();
    }

    /// <summary>Into the player's totals.</summary>
    /// <returns>Cents.</returns>
    private int DealPlayerData()
    {
        var cents = goods.PriceInCents;
        Player.AddTotalPayAmount(cents);
        Player.AddTotalPayTimes(1);
        Player.SetLatestPaidTime();
        TamberEventManager.Raise(new ChoicePaymentEvent(cents / OrvaneIAPUtility.CentsPerDollar));
        TamberEventManager.Raise(new OnPlayerGroupingChangeEvent());
        TamberEventManager.Raise(new WatchAdRefreshEvent());
        return cents;
    }

    /// <summary>The server adds what is counted, and the rest follows.</summary>
    private void AddGoods()
    {
        // A reading licence would be lost between two seasons: it waits for the next.
        if (!Player.ReceiptWaiting(orderId) || (goods.ShopId == ActivitiesManager.ReadingLicensePurchaseId && Player.ReadingRewardId < 1))
        {
            End();
            return;
        }
        var items = goods.Items();
        if (items.Count == 0)
        {
            Complete(items);
            return;
        }
        var cardEnds = goods.Source == ItemSource.res_diamond_card ? new DateTimeOffset(Player.DiamondCardExpireTime, TimeSpan.Zero).ToUnixTimeSeconds() : -1;
        Player.AddItems(items, false, $"{goods.ShopId}#{orderId}", (_, _, _) => Complete(items), End, goods.Source, cardEnds);
    }

    /// <summary>What changes here is saved as one: goods without an end of the order, or the other way round, are never on the disk.</summary>
    private void Complete(List<ItemGroup> items)
    {
        if (!IsSamePlayer)
        {
            End();
            return;
        }
        OrvaneIAPUtility.Instance.IAPController.Settle(order);
        if (goods.IsPackage)
            Player.IsPackageBought = true;
        goods.GiveRights();
        Player.AddStorePayTimes(goods.ShopId);
        Player.SetLatestPaidLoginDays();
        Player.Save();

        goods.Report(items);
        Tell(items);
        TaskManager.Instance.TriggerTask(new PurchasePackageTaskEvent(goods.ShopId));
        TamberEventManager.Raise(new RefreshStoreViewEvent());
        End();
    }

    private void Tell(List<ItemGroup> items)
    {
        if (isReissue)
        {
            UserDataManager.Instance.CreatFakeMail("FAKEMAIL_REISSUE_TITLE", "FAKEMAIL_REISSUE_DES", language => "\n\n" + goods.Describe(items, language));
            foreach (var item in (Item[])[Item.Ticket, Item.Diamond, Item.Coin, Item.JigsawCoin])
                TamberEventManager.Raise(new UpdateStatusCount(item));
        }
        else if (items.Count > 0 && !OpensBox(items))
            UIPopCommonReward.PopReward(items, null, null);
    }

    /// <summary>The view of the secret boxes, where it is open, shows what was in one when that has opened.</summary>
    private bool OpensBox(List<ItemGroup> items)
    {
        if (!goods.IsSecretBox)
            return false;
        var box = new BuySecretBoxPackageSuccessEvent(goods.ShopId, items);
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
