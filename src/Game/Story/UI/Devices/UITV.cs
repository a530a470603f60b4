using Quorvel;

/// <summary>A television set. It lies under all else of the story screen and leaves its own screen open: there the scene shows.</summary>
public class UITV : UIDeviceView
{
    [Field] private UITVItems Items = null!;
    [Field] private Animator? Anim;
    [Field] private float IN_TIME = 0.66f, OUT_TIME = 0.17f;

    public Tween Init(LineGroupTV tv, bool isInstant)
    {
        Object.SetActive(true);
        ShowItem(tv.Item);
        return DODelay(isInstant ? 0 : IN_TIME, static () => { });
    }

    /// <summary>The way out; ends when the set is gone.</summary>
    public Tween Close(bool isInstant)
    {
        if (isInstant)
        {
            PostClose();
            return new Sequence();
        }
        Anim?.Play("out");
        return Tweens.Call(OUT_TIME, PostClose).OwnedBy(Object);
    }

    public override void PostClose()
    {
        base.PostClose();
        Object.Destroy();
    }

    /// <param name="itemName">Empty: only the picture.</param>
    public void ShowItem(string itemName)
    {
        Items.ClearItem();
        if (itemName == "")
            return;
        if (Items.ItemDic.TryGetValue(itemName, out var item))
            item.SetActive(true);
        else
            LogUtil.Error($"[UITV] Item {itemName} not exist!");
    }
}

public sealed class UIOldTV : UITV;

public sealed class UINewTV : UITV;

/// <summary>What a broadcast can have over its picture. Scripts name it.</summary>
public sealed class UITVItems : Component
{
    [Field] private List<SceneObject> Items = [];

    public Dictionary<string, SceneObject> ItemDic { get; } = [];

    public void ClearItem()
    {
        foreach (var item in Items)
            item.SetActive(false);
    }

    protected override void OnCreate()
    {
        foreach (var item in Items)
            ItemDic[item.Name] = item;
        ClearItem();
    }
}
