namespace Quorvel.Assets;

/// <summary>Which pictures a story has. Those without a language are in English, or have no words in them.</summary>
public sealed class CardStatus
{
    [Field] public string Code = "";
    [Field] public CommonTypeStatus CarouselStatus = new(), CarouselPadStatus = new(), ChartStatus = new();
    [Field] public CommonTypeStatus NormalStatus = new(), NormalBlurStatus = new(), PosterStatus = new(), RecommendStatus = new();
    [Field] public List<LocalizedStatus> LocalizedCarouselStatuses = [], LocalizedCarouselPadStatuses = [], LocalizedNormalStatuses = [];

    // Of the pictures in one language; -1 for none

    public int GetLocalizedCarouselAvailableCaseId(ELanguageCode langId) => Find(LocalizedCarouselStatuses, langId);

    public int GetLocalizedCarouselPadAvailableCaseId(ELanguageCode langId) => Find(LocalizedCarouselPadStatuses, langId);

    public int GetLocalizedNormalAvailableCaseId(ELanguageCode langId) => Find(LocalizedNormalStatuses, langId);

    private static int Find(List<LocalizedStatus> statuses, ELanguageCode langId) =>
        statuses.FindLast(status => status.LangId == langId)?.AvailableCaseId ?? CommonTypeStatus.NoCase;
}

public class CommonTypeStatus
{
    internal const int NoCase = -1;

    [Field] public CardsConfig.EStatus Status;

    /// <summary>The picture's last variant.</summary>
    [Field] public int ABTestMaxCaseId;

    /// <summary>The variant that this device shows; -1 without a picture.</summary>
    public int AvailableCaseId =>
        Status != CardsConfig.EStatus.Available ? NoCase : CardsConfig.Instance.CaseId is var own && own <= ABTestMaxCaseId ? own : 0;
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
