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

/// <summary>Offers an advert that makes the options of a choice cheaper.</summary>
public abstract class UIPopStoryChoiceAds : UIOrvaneAnimView
{
    /// <summary>After the event that lowers the prices. Holds for one advert.</summary>
    public Action? CallbackWatchAdsSuccess { get; set; }

    public abstract void ChangeDescType(StoryChoiceAdsType adsType, int nextStepCount, int maxStepCount);
}
