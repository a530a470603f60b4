using Quorvel;
using Quorvel.StoryUI;
using Quorvel.UserData;

/// <summary>A thing in the inventory's grid.</summary>
public sealed class UIInventoryItem : Component
{
    private const string PRESS = "press";

    [Field] private Animator _Anim = null!;
    [Field] private Image _Icon = null!;

    /// <summary>Lies over the picture of a thing that the reader doesn't have yet.</summary>
    [Field] private Color missingColor = Color.White;

    [Field] private SceneObject _New = null!, _Update = null!, _FX_Glow = null!;

    private Action<string> _ClickCall = null!;

    public string ItemId { get; private set; } = "";

    /// <param name="call">Gets the item's id at a tap.</param>
    public void Init(string itemId, StoryConfigItem configItem, StoryItem storyItem, Action<string> call)
    {
        (ItemId, _ClickCall) = (itemId, call);
        var picture = configItem.GetIconString(storyItem.ItemProgress);
        _Icon.Sprite = ResourcesAsset.Load<Sprite>(ResourcesRoute.InventoryItemSprite(StoryDirector.Instance.StoryCode, picture));
        if (storyItem.ItemProgress <= 0)
            _Icon.Color = missingColor;
        Show(storyItem);
    }

    public void Refresh()
    {
        if (PlayerDataManager.Instance.GetStoryItem(StoryDirector.Instance.StoryCode, ItemId) is { } storyItem)
            Show(storyItem);
    }

    // Bound in the template.
    public void OnButtonClick()
    {
        _Anim.SetTrigger(PRESS);
        _ClickCall(ItemId);
        TamberEventManager.Raise(new OnInventoryTutorialOverEnent());
    }

    private void Show(StoryItem storyItem)
    {
        _FX_Glow.SetActive(storyItem.ItemProgress > 0);
        _New.SetActive(storyItem.ItemNew == 1);
        _Update.SetActive(storyItem.ItemNew == 2);
    }
}
