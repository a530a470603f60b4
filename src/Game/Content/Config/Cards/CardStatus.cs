namespace Quorvel.Assets;

/// <summary>Which pictures a story has. Those without a language are in English, or have no words in them.</summary>
public sealed class CardStatus
{
    [Field] public string Code = "";
    [Field] public CommonTypeStatus CarouselStatus = new(), CarouselPadStatus = new(), ChartStatus = new();
    [Field] public CommonTypeStatus NormalStatus = new(), NormalBlurStatus = new(), PosterStatus = new(), RecommendStatus = new();
    [Field] public List<LocalizedStatus> LocalizedCarouselStatuses = [], LocalizedCarouselPadStatuses = [], LocalizedNormalStatuses = [];
}

public class CommonTypeStatus
{
    [Field] public CardsConfig.EStatus Status;

    /// <summary>The picture's last variant.</summary>
    [Field] public int ABTestMaxCaseId;
}

public sealed class CategoryStatus : CommonTypeStatus
{
    /// <summary>The tag.</summary>
    [Field] public string CateId = "";
}

public sealed class LocalizedStatus : CommonTypeStatus
{
    [Field] public ELanguageCode LangId;
}
