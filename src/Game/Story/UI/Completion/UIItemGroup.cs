/// <summary>What the reader has found in the chapter.</summary>
public sealed class UIItemGroup : Component
{
    /// <summary>The model of the cells.</summary>
    [Field] private UICompletionItem completionItem = null!;

    private readonly List<UICompletionItem> cells = [];

    public void Init(DetailStoryData? story, StoryConfig? config, ChapterData? chapter, float inDelay)
    {
        ClearView();
        foreach (var id in chapter?.AcquiredItems ?? [])
        {
            if (config?.GetConfigItem(id) is not { } item || story?.StoryItems.GetValueOrDefault(id) is not { } found)
                continue;
            AddItem(ResourcesAsset.Load<Sprite>(ResourcesRoute.InventoryItemSprite(StoryDirector.Instance.StoryCode, item.GetIconString(found.ItemProgress))));
        }
        Object.SetActive(cells.Count > 0);
        Tweens.Call(inDelay, PlayAllItemIn).For(Object);
    }

    public void ClearView()
    {
        completionItem.Object.SetActive(false);
        cells.ForEach(static cell => cell.Object.Destroy());
        cells.Clear();
    }

    public void AddItem(Sprite? icon)
    {
        var cell = completionItem.Instantiate(completionItem.Object.Parent);
        cell.Init(icon);
        cells.Add(cell);
    }

    public void PlayAllItemIn() => cells.ForEach(static cell => cell.PlayInAnim());
}

public sealed class UICompletionItem : Component
{
    /// <summary>Hidden until the thing comes in.</summary>
    [Field] private SceneObject Anim = null!;

    [Field] private Image Icon = null!;

    public void Init(Sprite? icon)
    {
        Object.SetActive(true);
        Anim.SetActive(false);
        Icon.Sprite = icon;
    }

    public void PlayInAnim() => Anim.SetActive(true);
}
