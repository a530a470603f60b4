using Quorvel;
using Quorvel.UI;

// What a look costs, and how adverts make it cheaper. The steps count for the whole choice, whichever option is on show.
public partial class UILookChoiceModern
{
    private StoryChoiceAdsType adsType;
    private int currentWatchAdStep;
    private bool Discount50AdsTrigger;
    private readonly DiamondOffer offer = new();

    /// <summary>Neither taken before nor owned.</summary>
    private bool ShouldShowDiamonds => Option.CostAmount >= 1 && !Director.SDM.IsOptionsChosenBefore(lgAppearanceChoice.Tag, Option.ChoiceLetter!) && !IsInPlayerCloset;

    private bool IsInPlayerCloset => lgAppearanceChoice.LookPart switch
    {
        CharacterRuntimeConstants.Multi => StoryUtility.IsAllInCloset(Option),
        CharacterRuntimeConstants.Pet => false,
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
        if (WindowManager.Instance?.LoadPanel<UIPopStoryChoiceAds>(nameof(UIPopStoryChoiceAds)) is not { } adverts)
            return;
        adverts.ChangeDescType(adsType, currentWatchAdStep + 1, Steps.Count);
        adverts.Open();
    }

    private void OnSubscription(PurchaseSubscriptionEvent _)
    {
        // Else the price comes with the look, or has been paid.
        if (CouldDrag)
            SetPrice();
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
}
