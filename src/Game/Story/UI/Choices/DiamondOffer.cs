using Quorvel;
using Quorvel.UI;

/// <summary>
/// Offers diamonds to a reader who lacks some. When some have been bought, the same tap counts again; when the offer is closed, it is
/// forgotten.
/// </summary>
public sealed class DiamondOffer
{
    private Action? retry, giveUp;

    /// <param name="needed">What the reader wanted to pay.</param>
    /// <param name="onClosed">The reader buys nothing.</param>
    public void Open(int needed, Action onBought, Action? onClosed = null)
    {
        if (WindowManager.Instance?.LoadPanel<UIPopPackage>(nameof(UIPopPackage)) is not { } offer)
        {
            var tip = DataEntityManager.Instance.TranslateText("STORY_NEEDS_DIAMONDS").Replace("${COUNT}", needed.ToString());
            UITipCache.Instance.AddTipsDict(tip, asItIs: true);
            onClosed?.Invoke();
            return;
        }
        Forget();
        (retry, giveUp) = (onBought, onClosed);
        TamberEventManager.AddListener<StoryPaymentSuccessEvent>(OnBought);
        TamberEventManager.AddListener<StoryPaymentCloseEvent>(OnClosed);
        offer.SetNeededDiamond(needed);
        offer.Open();
    }

    /// <summary>Whoever asked has gone.</summary>
    public void Forget()
    {
        retry = giveUp = null;
        TamberEventManager.RemoveListener<StoryPaymentSuccessEvent>(OnBought);
        TamberEventManager.RemoveListener<StoryPaymentCloseEvent>(OnClosed);
    }

    private void OnBought(StoryPaymentSuccessEvent _)
    {
        var again = retry;
        Forget();
        again?.Invoke();
    }

    private void OnClosed(StoryPaymentCloseEvent _)
    {
        var goOn = giveUp;
        Forget();
        goOn?.Invoke();
    }
}
