using Quorvel;
using Quorvel.UI;
using Quorvel.UserData;

/// <summary>
/// Offers diamonds to a reader who can't pay an option. When some have been bought, the same tap counts again; when the offer is closed, it
/// is forgotten.
/// </summary>
public sealed class DiamondOffer
{
    private Action? StoryPaymentSuccessCallBack;
    private int paymentsBefore;

    /// <summary>The windows of gifts tell the same when they close, and what is bought elsewhere wasn't bought for the option.</summary>
    private bool HasBought =>
        PlayerDataManager.Instance.TotalPayTimes > paymentsBefore && OrvaneIAPUtility.Instance.PayOrigin == PayOrigin.Story_Payment;

    /// <param name="price">What the reader really pays.</param>
    /// <param name="onPaid">The price was taken before, but the game ended before it could note that.</param>
    public void Open(int price, string tag, string letter, Action onPaid, Action onBought)
    {
        AurivoxAudioManager.Instance.PlayClick();
        StoryPaymentRegister(onBought);
        var director = StoryDirector.Instance;
        PlayerDataManager.Instance.RecallPaidChoice(price, director.StoryCode, director.ChapterIndex, tag, letter,
            () =>
            {
                StoryPaymentRemove();
                onPaid();
            },
            () =>
            {
                if (StoryPaymentSuccessCallBack is not null)
                    DisplayNotEnoughDiamondsView(price);
            });
    }

    /// <summary>What to do when diamonds have been bought.</summary>
    public void StoryPaymentRegister(Action onBought)
    {
        // Whatever waited before was called off: in a chat each picture has an offer of its own.
        TamberEventManager.Raise(new StoryPaymentCloseEvent());
        (StoryPaymentSuccessCallBack, paymentsBefore) = (onBought, PlayerDataManager.Instance.TotalPayTimes);
        TamberEventManager.AddListener<StoryPaymentSuccessEvent>(OnBought);
        TamberEventManager.AddListener<StoryPaymentCloseEvent>(OnClosed);
    }

    /// <summary>Whoever asked has gone, or needs no diamonds any more.</summary>
    public void StoryPaymentRemove()
    {
        StoryPaymentSuccessCallBack = null;
        TamberEventManager.RemoveListener<StoryPaymentSuccessEvent>(OnBought);
        TamberEventManager.RemoveListener<StoryPaymentCloseEvent>(OnClosed);
    }

    private void DisplayNotEnoughDiamondsView(int needed)
    {
        if (!GameServerAddress.IsShared && WindowManager.Instance?.LoadPanel<UIPopPackage>(nameof(UIPopPackage)) is { } offer)
        {
            offer.SetNeededDiamond(needed);
            offer.Open();
            return;
        }
        var tip = DataEntityManager.Instance.TranslateText("STORY_NEEDS_DIAMONDS").Replace("${COUNT}", CountText.Of(needed));
        UITipCache.Instance.AddTipsDict(tip, asItIs: true);
        StoryPaymentRemove();
    }

    private void OnBought(StoryPaymentSuccessEvent _)
    {
        if (!HasBought)
            return;
        var again = StoryPaymentSuccessCallBack;
        StoryPaymentRemove();
        again?.Invoke();
    }

    private void OnClosed(StoryPaymentCloseEvent _) => StoryPaymentRemove();
}
