using Quorvel.UserData;

/// <summary>A button that takes what is on show: free, for its price, or for a price that adverts lower.</summary>
public sealed class UIConfirmBtn : Component
{
    [Field] private Button normalBtn = null!;
    [Field] private Button costBtn = null!;
    [Field] private Label costValueText = null!;
    [Field] private SceneObject costGroup = null!;

    /// <summary>The price is a subscriber's.</summary>
    [Field] private SceneObject discountTag = null!;

    [Field] private Button watchAdBtn = null!;
    [Field] private SceneObject WatchAdGroup = null!;

    /// <summary>Before the adverts.</summary>
    [Field] private Label originalAdText = null!;

    [Field] private Label discountAdText = null!;

    private Action? _callback;

    /// <summary>Before a subscriber's discount; 0 = free.</summary>
    public int _cost { get; private set; }

    /// <param name="callback">What a tap on any face does.</param>
    public void SetButtonListener(Action callback) => _callback = callback;

    public void Init() => Show(normalBtn);

    public void SetAsNormal()
    {
        discountTag.SetActive(false);
        Show(normalBtn);
        _cost = 0;
    }

    public void SetAsCost(int cost)
    {
        Show(costBtn);
        costGroup.SetActive(cost != 0);
        costValueText.Text = StoryUtility.PriceOf(cost);
        discountTag.SetActive(cost != 0 && PlayerDataManager.Instance.HasSubscriptionRights);
        _cost = cost;
    }

    /// <param name="originalCost">Shown beside the price once an advert has lowered it.</param>
    /// <param name="callbackNoCost">When it has become free.</param>
    public void SetAsWatchAd(int cost, bool hasWatchAd, int originalCost, Action? callbackNoCost)
    {
        discountTag.SetActive(false);
        Show(watchAdBtn);
        _cost = cost;
        WatchAdGroup.SetActive(cost != 0);
        originalAdText.Object.SetActive(hasWatchAd);
        (discountAdText.Text, originalAdText.Text) = (StoryUtility.PriceOf(cost), StoryUtility.PriceOf(originalCost));
        if (cost != 0)
            return;
        // Nothing is left to pay: the plain button says so.
        Show(normalBtn);
        callbackNoCost?.Invoke();
    }

    public void SetNormalBtn(bool value) => normalBtn.Object.SetActive(value);

    public void SetCostBtn(bool value) => costBtn.Object.SetActive(value);

    public void SetWatchAdBtn(bool value) => watchAdBtn.Object.SetActive(value);

    public void Enable() => SetInteractable(true);

    public void Disable() => SetInteractable(false);

    protected override void OnCreate()
    {
        foreach (var button in (Button[])[normalBtn, costBtn, watchAdBtn])
            button.Clicked.AddListener(() => _callback?.Invoke());
        SetAsNormal();
    }

    private void Show(Button face)
    {
        SetNormalBtn(face == normalBtn);
        SetCostBtn(face == costBtn);
        SetWatchAdBtn(face == watchAdBtn);
    }

    private void SetInteractable(bool value) => normalBtn.Interactable = costBtn.Interactable = watchAdBtn.Interactable = value;
}
