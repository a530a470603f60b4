using Quorvel.CoreUtil;

namespace Quorvel.Assets;

/// <summary>
/// Which pictures stories and categories have in the lobby. Some exist in several variants, numbered from 0: each device draws once which
/// it shows. A number of -1 says that there is no picture.
/// </summary>
public sealed class CardsConfig : EngineObject
{
    private static readonly CardsConfig None = new();
    private static CardsConfig? instance;

    private readonly Dictionary<string, CategoryStatus> categoriesById = [];
    private readonly Dictionary<string, CardStatus> cardsByCode = [];

    /// <summary>Below 0: not drawn yet.</summary>
    private float randomFloat = -1;

    /// <summary>With a new number every device draws again.</summary>
    [Field] public int ABTestVersion;

    /// <summary>Ascending, up to 1: the first that is above a device's draw is its variant.</summary>
    [Field] public List<float> ABTestLines = [1];

    [Field] public List<CategoryStatus> Categories = [];
    [Field] public List<CardStatus> Cards = [];

    // Whether a general picture may stand in for a missing one.
    [Field] public EStatus CategoryDefault, CarouselDefault, CarouselPadDefault, ChartDefault, NormalDefault, NormalBlurDefault, PosterDefault, RecommendDefault;

    public enum EStatus { NotFilled, Available }

    /// <summary>Without any picture while the record is missing.</summary>
    public static CardsConfig Instance
    {
        get
        {
            if (instance.Alive())
                return instance;
            if (ResourcesAsset.Load<CardsConfig>(ResourcesRoute.CardsConfig) is not { } loaded)
                return None;
            SimpleSingletons.Add(Clear);
            loaded.Init();
            return instance = loaded;
        }
    }

    /// <summary>A newer record may have come.</summary>
    internal static void Clear() => instance = null;

    /// <summary>This device's draw, 0 to 1.</summary>
    public float RandomFloat
    {
        get
        {
            if (randomFloat >= 0)
                return randomFloat;
            randomFloat = Preferences.GetFloat(RandomKey, -1);
            if (randomFloat < 0)
            {
                randomFloat = Random.Shared.NextSingle();
                LogUtil.Information("CardsConfig RandomFloat Generate: {0}", randomFloat);
                Preferences.SetFloat(RandomKey, randomFloat);
                Preferences.Save();
            }
            return randomFloat;
        }
    }

    /// <summary>This device's variant.</summary>
    public int CaseId => Math.Max(0, ABTestLines.FindIndex(line => line > RandomFloat));

    private string RandomKey => $"CardABTestRandom_{ABTestVersion}";

    public void Init()
    {
        foreach (var category in Categories)
            categoriesById[category.CateId] = category;
        foreach (var card in Cards)
            cardsByCode[card.Code] = card;
    }

    /// <summary>The device draws anew.</summary>
    public void ResetRandomFloat()
    {
        randomFloat = -1;
        Preferences.Delete(RandomKey);
        Preferences.Save();
    }

    public bool IsCategoryAvailable(string category) => categoriesById.GetValueOrDefault(category)?.Status == EStatus.Available;

    /// <summary>In exactly this language; wide screens have pictures of their own.</summary>
    public bool IsCarouselAvailable(string code, ELanguageCode langId, out int caseId) => ScreenUtil.isPad()
        ? IsCarouselPadAvailable(code, langId, out caseId)
        : IsAvailable(code, card => langId == ELanguageCode.En ? card.CarouselStatus.AvailableCaseId : card.GetLocalizedCarouselAvailableCaseId(langId), out caseId);

    public bool IsCarouselPadAvailable(string code, ELanguageCode langId, out int caseId) =>
        IsAvailable(code, card => langId == ELanguageCode.En ? card.CarouselPadStatus.AvailableCaseId : card.GetLocalizedCarouselPadAvailableCaseId(langId), out caseId);

    public bool IsNormalAvailable(string code, ELanguageCode langId, out int caseId) =>
        IsAvailable(code, card => langId == ELanguageCode.En ? card.NormalStatus.AvailableCaseId : card.GetLocalizedNormalAvailableCaseId(langId), out caseId);

    public bool IsChartAvailable(string code, out int caseId) => IsAvailable(code, static card => card.ChartStatus.AvailableCaseId, out caseId);

    public bool IsNormalBlurAvailable(string code, out int caseId) => IsAvailable(code, static card => card.NormalBlurStatus.AvailableCaseId, out caseId);

    public bool IsPosterAvailable(string code, out int caseId) => IsAvailable(code, static card => card.PosterStatus.AvailableCaseId, out caseId);

    public bool IsRecommendAvailable(string code, out int caseId) => IsAvailable(code, static card => card.RecommendStatus.AvailableCaseId, out caseId);

    private bool IsAvailable(string code, Func<CardStatus, int> findCase, out int caseId)
    {
        caseId = cardsByCode.GetValueOrDefault(code) is { } card ? findCase(card) : CommonTypeStatus.NoCase;
        return caseId >= 0;
    }
}
