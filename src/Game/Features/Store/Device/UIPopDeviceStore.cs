using Quorvel.UI;

namespace Quorvel.Purchasing;

public enum StoreAnswer
{
    Cancel,
    Pay,
    Decline,
    AskLater,
}

/// <summary>Stands where a phone's store would ask for money. Says that nothing is paid, and lets the player choose how the purchase ends.</summary>
public sealed class UIPopDeviceStore : UIOrvaneAnimView
{
    [Field] private UITextLocalization Product = null!;
    [Field] private UITextLocalization Price = null!;

    private Action<StoreAnswer>? answered;

    /// <param name="answer">Comes once, also when the scene ends.</param>
    internal static void Ask(StoreProduct product, Action<StoreAnswer> answer)
    {
        if (WindowManager.Instance?.LoadPanel<UIPopDeviceStore>(nameof(UIPopDeviceStore)) is not { } view)
        {
            answer(StoreAnswer.Cancel);
            return;
        }
        view.answered = answer;
        view.Product.text = StoreGoods.NameOf(product.Id);
        view.Price.text = product.LocalizedPriceString;
        // The store of a phone lies over the whole game, its lock as well.
        TamberEventManager.Raise(FullScreenLock.UnlockEvent);
        view.Open();
    }

    public override void Open() => OpenWith(Manager, overlap: true, pauses: false);

    public void OnPay() => Answer(StoreAnswer.Pay);

    public void OnDecline() => Answer(StoreAnswer.Decline);

    public void OnAskLater() => Answer(StoreAnswer.AskLater);

    public override void Close()
    {
        Tell(StoreAnswer.Cancel);
        base.Close();
    }

    protected override void OnDestroy()
    {
        Tell(StoreAnswer.Cancel);
        base.OnDestroy();
    }

    private void Answer(StoreAnswer answer)
    {
        Tell(answer);
        Close();
    }

    private void Tell(StoreAnswer answer)
    {
        if (answered is not { } tell)
            return;
        answered = null;
        TamberEventManager.Raise(FullScreenLock.LockEvent);
        tell(answer);
    }
}
