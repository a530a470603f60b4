namespace Quorvel.UI;

/// <summary>The offers with a view of their own, one at a time. The template has a page for each.</summary>
public sealed class UIStorePackageGroup : Component
{
    private const string PACKAGE_ANIM_NAME = "pressed";

    [Field] private UIPackagePageView scrollView = null!;
    [Field] private UICarouselIndicatorGroup carouselIndicatorGroup = null!;
    [Field] private List<UIStorePackagePackage> Packages = [];
    [Field] private ScrollView? parentScroll;

    private int shownDot;

    public int Count { get; private set; }

    public void SetPackage(EntityStoreInfo.Data row)
    {
        if (Packages.Find(each => each.ProductId == row.ProductId) is not { } offer)
            return;
        offer.Object.SetActive(true);
        offer.Tag.SetActive(row.Tag.Length > 0);
        offer.TagText.text = row.Tag;
        foreach (var button in (Button[])[offer.PackageButton1, offer.PackageButton2])
        {
            button.Clicked.RemoveAllListeners();
            button.Clicked.AddListener(() => OnSpecialPackage(offer.ProductId));
        }
        scrollView.SetItem(offer.Object);
        Count++;
    }

    public void SetCount()
    {
        carouselIndicatorGroup.InitDots(Count, 0);
        Object.SetActive(Count > 0);
        if (Count > 0)
            InitScrollView();
    }

    public void InitScrollView() => scrollView.InitPages();

    public Tween ShowGroupIn(float delay) => Tweens.Call(delay, () =>
    {
        scrollView.StartAutoPlay();
        foreach (var offer in Packages)
            offer.Anim.Object.SetActive(true);
    });

    public void ShowGroupOut()
    {
        foreach (var offer in Packages)
            offer.Anim.Object.SetActive(false);
    }

    public void ShowCarouselIndicatorGroup() => carouselIndicatorGroup.Object.SetActive(true);

    public void HideCarouselIndicatorGroup() => carouselIndicatorGroup.Object.SetActive(false);

    public void Clear()
    {
        scrollView.Clear();
        foreach (var offer in Packages)
            offer.Object.SetActive(false);
        Count = 0;
    }

    public static void OnSpecialPackage(string productId)
    {
        switch (productId)
        {
            case "VIPCard":
                UISubviewVIPIntroduction.OpenAsPopup(isOverPage: true);
                break;
            case "DiamondCard":
                WindowManager.Instance?.LoadPanel<UIPopDiamondCard>(nameof(UIPopDiamondCard))?.Open();
                break;
            default:
                Log.Error("[store] wrong productId " + productId);
                break;
        }
    }

    protected override void OnCreate() => scrollView.SetParentScroll(parentScroll);

    protected override void OnEnable() => this.Listen<ShowPackageAnimEvent>(OnTurned);

    protected override void OnUpdate()
    {
        if (shownDot == scrollView.PagePointer)
            return;
        shownDot = scrollView.PagePointer;
        carouselIndicatorGroup.SetDotsIndex(shownDot);
    }

    private void OnTurned(ShowPackageAnimEvent _)
    {
        foreach (var offer in Packages)
            if (offer.PackageAnim.Alive() && offer.Object.ActiveInHierarchy)
                offer.PackageAnim.Play(PACKAGE_ANIM_NAME);
    }
}

/// <summary>One of these offers.</summary>
public sealed class UIStorePackagePackage : Component
{
    /// <summary>The game's own name of it.</summary>
    [Field] public string ProductId = "";

    /// <summary>Comes in when its object is switched on.</summary>
    [Field] public Animator Anim = null!;

    /// <summary>Shines when the page has come to rest.</summary>
    [Field] public Animator? PackageAnim;

    [Field] public SceneObject Tag = null!;
    [Field] public UITextLocalization TagText = null!;

    /// <summary>The button that says so, and the rest of the card.</summary>
    [Field] public Button PackageButton1 = null!, PackageButton2 = null!;
}
