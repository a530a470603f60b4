using Quorvel;
using Quorvel.UI;
using Quorvel.UserData;

/// <summary>How far the reader is with a clue: its progress.</summary>
public enum IdeaBoardItemState
{
    Lock,

    /// <summary>Found, but not looked at on the board.</summary>
    Active,

    Show,
}

/// <summary>The place of one clue on the board.</summary>
public sealed class UIIdeaBoardItemCell : Component
{
    /// <summary>The item's.</summary>
    [Field] public string Id = "";

    [Field] private string TipKey = "{0}_Tip";

    /// <summary>Invites to look at the clue.</summary>
    [Field] private SceneObject Fx = null!;

    [Field] private Button Btn = null!;

    /// <summary>The empty place.</summary>
    [Field] private Image Bg = null!;

    [Field] private Animator Anim = null!;
    [Field] private UITextLocalization Tip = null!;
    [Field] private Image Icon = null!;

    /// <summary>Say what has become of the clue. Boards without them keep it as it was found.</summary>
    [Field] private UITextLocalization? Title;

    [Field] private Image? Picture;

    public StoryConfigItem? ConfigItem { get; private set; }

    public StoryItem? item { get; private set; }

    public bool IsWaiting => Find() is { ItemProgress: (int)IdeaBoardItemState.Active };

    private static string Code => StoryDirector.Instance.StoryCode;

    public void InitCell()
    {
        ConfigItem = StoryDirector.Instance.StoryConfig?.GetConfigItem(Id);
        item = Find();
        Btn.Clicked.AddListener(OnItemBtn);
        Tip.text = string.Format(TipKey, Id);
        RefreshCell();
    }

    public void RefreshCell()
    {
        var progress = item?.ItemProgress ?? 0;
        SetState((IdeaBoardItemState)progress);
        if (ConfigItem is null || progress <= (int)IdeaBoardItemState.Show)
            return;
        if (Title is not null)
            Title.text = ConfigItem.GetName(progress);
        if (Picture is not null)
            Picture.Sprite = ResourcesAsset.Load<Sprite>(ResourcesRoute.InventoryItemSprite(Code, ConfigItem.GetIconString(progress)));
    }

    public void SetState(IdeaBoardItemState state)
    {
        // Items of the inventory know more steps; on the board they have all been seen.
        if (state > IdeaBoardItemState.Show)
            state = IdeaBoardItemState.Show;
        Btn.Interactable = state == IdeaBoardItemState.Active;
        Bg.Object.SetActive(state == IdeaBoardItemState.Lock);
        Tip.Object.SetActive(state == IdeaBoardItemState.Lock);
        Icon.Object.SetActive(state != IdeaBoardItemState.Lock);
        Fx.SetActive(state == IdeaBoardItemState.Active);
    }

    public void OnItemBtn()
    {
        if (ConfigItem is null || item?.ItemProgress != (int)IdeaBoardItemState.Active)
            return;
        Anim.SetTrigger("Click");
        StoryDirector.Instance.SDM.AddOrSetStoryItem(ConfigItem, (int)IdeaBoardItemState.Show);
        TamberEventManager.Raise(new ChangeIdeaBoardStatusEvent(Id));
        RefreshCell();
    }

    private StoryItem? Find() => PlayerDataManager.Instance.GetStoryItem(Code, Id);
}
