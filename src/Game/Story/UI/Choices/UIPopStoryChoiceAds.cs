namespace Quorvel.UI;

public enum StoryChoiceAdsType
{
    None,

    /// <summary>One advert halves the prices.</summary>
    Discount50,

    /// <summary>Each advert lowers the prices a little more.</summary>
    DiscountStepByStep,
}

/// <summary>Raised when an advert for cheaper options has been watched.</summary>
public sealed class Discount50SuccessEvent : TamberGameEvent;

public sealed class DiscountStepByStepEvent : TamberGameEvent;

/// <summary>Offers an advert that makes the options of a choice cheaper. It stays open until one was watched or the reader closes it.</summary>
public sealed class UIPopStoryChoiceAds : UIOrvaneAnimView
{
    [Field] private SceneObject Discount50TextObj = null!, DiscountDecrease5TextObj = null!, CompletelyFreeTextObj = null!;
    [Field] private Button WatchAdsBtn = null!;

    private StoryChoiceAdsType CurrentAdsType;

    /// <summary>After the event that lowers the prices. Holds for one advert.</summary>
    public Action? CallbackWatchAdsSuccess { get; set; }

    /// <param name="nextStepCount">The last of the steps makes the options free.</param>
    public void ChangeDescType(StoryChoiceAdsType adsType, int nextStepCount, int maxStepCount)
    {
        CurrentAdsType = adsType;
        if (adsType == StoryChoiceAdsType.None)
            return;
        var isByStep = adsType == StoryChoiceAdsType.DiscountStepByStep;
        Discount50TextObj.SetActive(!isByStep);
        CompletelyFreeTextObj.SetActive(isByStep && nextStepCount == maxStepCount);
        DiscountDecrease5TextObj.SetActive(isByStep && nextStepCount != maxStepCount);
    }

    public void OnWatchAdsBtnClick()
    {
        switch (CurrentAdsType)
        {
            case StoryChoiceAdsType.Discount50:
                Watch(EPlacement.Discount50Choice, new Discount50SuccessEvent());
                break;
            case StoryChoiceAdsType.DiscountStepByStep:
                Watch(EPlacement.PaidToFreeChoice, new DiscountStepByStepEvent());
                break;
        }
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        WatchAdsBtn.Clicked.AddListener(OnWatchAdsBtnClick);
    }

    private void Watch<T>(EPlacement placement, T success) where T : TamberGameEvent
    {
        var video = placement == EPlacement.Discount50Choice ? "Discount50Video" : "PaidToFreeVideo";
        var advert = MonetizationRewarded.Create(placement);
        advert.OnVideoSuccessEvent += (revenue, precision) =>
        {
            TamberEventManager.Raise(success);
            CallbackWatchAdsSuccess?.Invoke();
            CallbackWatchAdsSuccess = null;
            AnalyticsUtility.AdRevenue(placement.ToString(), revenue, precision);
            Close();
        };
        advert.OnVideoClosedEvent += () => LogUtil.Warning("User Close " + video);
        advert.OnVideoFailedEvent += () => LogUtil.Warning("User Fail to Watch " + video);
        advert.ClickAd();
    }
}
