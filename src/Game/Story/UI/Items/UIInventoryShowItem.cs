using Quorvel.UI;
using Quorvel.UserData;

/// <summary>Tells about one thing of the inventory, as far as the reader knows it.</summary>
public sealed class UIInventoryShowItem : Component
{
    private const string OUT = "out";

    /// <summary>Covers the screen behind the panel, in templates whose panel lies over the grid.</summary>
    [Field] private Button? _Mask;

    [Field] private Animator _Anim = null!;
    [Field] private SceneObject _Content = null!;
    [Field] private Image _ItemIcon = null!;
    [Field] private UITextLocalization _ItemName = null!, _ItemDes = null!;
    [Field] private UIRect _DesRect = null!;

    /// <summary>Length of the way out, in seconds.</summary>
    [Field] private float _outDelay = 0.16f;

    private Tween? _tween;

    public void ShowItem(string itemId)
    {
        var code = StoryDirector.Instance.StoryCode;
        if (StoryDirector.Instance.StoryConfig?.GetConfigItem(itemId) is not { } item)
            return;
        // A panel that is just leaving stays.
        _tween?.Kill();
        _tween = null;
        _Anim.SetBool(OUT, false);
        var progress = PlayerDataManager.Instance.GetStoryItem(code, itemId)?.ItemProgress ?? 0;
        _ItemIcon.Sprite = ResourcesAsset.Load<Sprite>(ResourcesRoute.InventoryItemSprite(code, item.GetIconString(progress)));
        _ItemName.text = item.GetName(progress);
        _ItemDes.text = item.GetDescription(progress);
        _Content.SetActive(true);
        if (_Mask is not null)
            _Mask.Enabled = false;
        Layout.RebuildNow(_DesRect);
    }

    public void HideItem()
    {
        _Anim.SetBool(OUT, true);
        _tween?.Kill();
        _tween = Tweens.Call(_outDelay, () =>
        {
            _Anim.SetBool(OUT, false);
            _Content.SetActive(false);
            _tween = null;
        }).OwnedBy(Object);
    }
}
