using Quorvel;
using Quorvel.UI;

/// <summary>A thing to choose, with its price.</summary>
public sealed class UIItemChoiceImage : StoryAnimBase
{
    /// <summary>Dims the others while this one is selected.</summary>
    [Field] private SceneObject mask = null!;

    [Field] private Image itemImage = null!;
    [Field] private SceneObject costObj = null!;
    [Field] private UITextLocalization costText = null!;

    /// <summary>The scale of a picture that stands alone.</summary>
    [Field] private float EnlargeFactor = 1.77f;

    private Animator anim = null!;
    private Button button = null!;
    private Action? _onClickButton;

    /// <summary>In diamonds, before a subscriber's discount.</summary>
    private int cost;

    public void Init(LineOption option, Action onClickButton, string tag)
    {
        _onClickButton = onClickButton;
        Object.SetActive(false);
        SetInteractable(false);
        mask.SetActive(false);
        var director = StoryDirector.Instance;
        var name = director.SexChooseItem(option.ItemFile ?? "", option.OptionType, option.CharName ?? "");
        // Without a picture the button below still tells what it is.
        itemImage.Sprite = ResourcesAsset.Load<Sprite>(ResourcesRoute.StoryItems(director.StoryCode, name));
        itemImage.Enabled = itemImage.Sprite is not null;
        cost = option.CostAmount;
        costObj.SetActive(StoryUtility.MustPay(option, tag));
        ShowPrice();
    }

    /// <summary>By its place: the picture's own scale belongs to the animation.</summary>
    public void Enlarge() => Object.Parent!.LocalScale = new System.Numerics.Vector2(EnlargeFactor);

    public override void Open() => Object.SetActive(true);

    public void ChangeToUnchosen()
    {
        anim.SetBool("Select", false);
        mask.SetActive(false);
    }

    public void SetInteractable(bool value) => button.Interactable = value;

    protected override void OnCreate()
    {
        (anim, button) = (Get<Animator>()!, Get<Button>()!);
        button.Clicked.AddListener(OnClickButton);
    }

    protected override void OnEnable() => this.Listen<PurchaseSubscriptionEvent>(OnSubscription);

    private void ShowPrice() => costText.ShowWords(StoryUtility.PriceOf(cost));

    private void OnSubscription(PurchaseSubscriptionEvent _) => ShowPrice();

    private void OnClickButton()
    {
        if (anim.GetInt("Select") != 0)
            return;
        _onClickButton?.Invoke();
        mask.SetActive(true);
        anim.SetBool("Select", true);
    }
}
