using Quorvel;
using Quorvel.UI;
using Quorvel.UserData;

// What a look costs, and how adverts make it cheaper. The steps count for the whole choice, whichever option is on show.
public partial class UILookChoiceModern
{
    private StoryChoiceAdsType adsType;
    private int currentWatchAdStep;
    private bool Discount50AdsTrigger;
    private Action? StoryPaymentSuccessCallBack;

    /// <summary>Neither taken before nor owned.</summary>
    private bool ShouldShowDiamonds => Option.CostAmount >= 1 && !Director.SDM.IsOptionsChosenBefore(lgAppearanceChoice.Tag, Option.ChoiceLetter!) && !IsInPlayerCloset;

    private bool IsInPlayerCloset => lgAppearanceChoice.LookPart switch
    {
        "multi" => StoryUtility.IsAllInCloset(Option),
        "pet" => false,
        var part => StoryUtility.IsInCloset(part, Option.FileName ?? ""),
    };

    private List<int> Steps => DataEntityManager.Instance.GetChoiceAdsArray(Option.CostAmount) ?? [];

    private void SetPrice()
    {
        WatchAdsButton.Object.SetActive(false);
        if (!ShouldShowDiamonds)
        {
            if (Option.CostAmount < 1)
                TamberEventManager.Raise(new HideDiamondStatusEvent());
            confirmBtn.SetAsNormal();
            return;
        }
        TamberEventManager.Raise(new ShowDiamondStatusEvent());
        if (MonetizationUtility.CheckAdsLevelAvaliable(EPlacement.PaidToFreeChoice) && Steps.Count > 0)
        {
            adsType = StoryChoiceAdsType.DiscountStepByStep;
            WatchAdsButton.Object.SetActive(true);
            if (currentWatchAdStep < 1)
                confirmBtn.SetAsWatchAd(Option.CostAmount, false, 0, null);
            else
                confirmBtn.SetAsWatchAd(Steps[Math.Min(currentWatchAdStep, Steps.Count) - 1], true, Option.CostAmount, HideOffer);
        }
        else if (MonetizationUtility.CheckAdsLevelAvaliable(EPlacement.Discount50Choice))
        {
            adsType = StoryChoiceAdsType.Discount50;
            WatchAdsButton.Object.SetActive(!Discount50AdsTrigger);
            confirmBtn.SetAsWatchAd(Discount50AdsTrigger ? Option.CostAmount / 2 : Option.CostAmount, Discount50AdsTrigger, Option.CostAmount, null);
        }
        else
            confirmBtn.SetAsCost(Option.CostAmount);
    }

    private void HideOffer() => WatchAdsButton.Object.SetActive(false);

    private void OnClickWatchAdsBtn()
    {
        if (WindowManager.Instance?.LoadPanel<UIPopStoryChoiceAds>(nameof(UIPopStoryChoiceAds)) is not { } offer)
            return;
        offer.ChangeDescType(adsType, currentWatchAdStep + 1, Steps.Count);
        offer.Open();
    }

    private void OnDiscount50(Discount50SuccessEvent _)
    {
        if (!ShouldShowDiamonds || !MonetizationUtility.CheckAdsLevelAvaliable(EPlacement.Discount50Choice))
            return;
        Discount50AdsTrigger = true;
        SetPrice();
    }

    private void OnDiscountStep(DiscountStepByStepEvent _)
    {
        if (!ShouldShowDiamonds || !MonetizationUtility.CheckAdsLevelAvaliable(EPlacement.PaidToFreeChoice) || currentWatchAdStep >= Steps.Count)
            return;
        currentWatchAdStep++;
        SetPrice();
    }

    /// <summary>When the reader has bought some diamonds, the same tap counts again.</summary>
    private void OfferDiamonds()
    {
        if (WindowManager.Instance?.LoadPanel<UIPopPackage>(nameof(UIPopPackage)) is not { } offer)
        {
            var tip = DataEntityManager.Instance.TranslateText("STORY_NEEDS_DIAMONDS").Replace("${COUNT}", confirmBtn._cost.ToString());
            UITipCache.Instance.AddTipsDict(tip, asItIs: true);
            return;
        }
        StoryPaymentRemove();
        StoryPaymentSuccessCallBack = TryConfirm;
        TamberEventManager.AddListener<StoryPaymentSuccessEvent>(OnPaymentSuccess);
        TamberEventManager.AddListener<StoryPaymentCloseEvent>(OnPaymentClose);
        offer.SetNeededDiamond(confirmBtn._cost);
        offer.Open();
    }

    private void OnPaymentSuccess(StoryPaymentSuccessEvent _)
    {
        var retry = StoryPaymentSuccessCallBack;
        StoryPaymentRemove();
        retry?.Invoke();
    }

    private void OnPaymentClose(StoryPaymentCloseEvent _) => StoryPaymentRemove();

    private void StoryPaymentRemove()
    {
        StoryPaymentSuccessCallBack = null;
        TamberEventManager.RemoveListener<StoryPaymentSuccessEvent>(OnPaymentSuccess);
        TamberEventManager.RemoveListener<StoryPaymentCloseEvent>(OnPaymentClose);
    }
}
