using Quorvel;
using Quorvel.UI;
using Quorvel.UserData;

/// <summary>All things of this story in a grid, also those that the reader doesn't have yet. The one that was tapped is told about below.</summary>
public sealed class UIInventoryViewModern : StoryAnimBase
{
    [Field] private Animator _Anim = null!;
    [Field] private UITextLocalization _CollecProgress = null!;
    [Field] private UIInventoryItem _InventoryItemPrefab = null!;
    [Field] private SceneObject _Container = null!;
    [Field] private UIInventoryShowItem _InventoryItemShow = null!;

    /// <summary>Length of the way out, in seconds.</summary>
    [Field] private float _outDelay = 0.16f;

    private readonly List<UIInventoryItem> _InventoryItemList = [];
    private string? _defaultItemId;
    private bool _openFormStory, isClosing;

    /// <summary>Closing it ends the current line.</summary>
    public bool ShouldEndExecute { get; private set; }

    private static PlayerDataManager Player => PlayerDataManager.Instance;

    private static string Code => StoryDirector.Instance.StoryCode;

    private static StoryConfig? Config => StoryDirector.Instance.StoryConfig;

    /// <param name="defaultItem">Told about at once; null: none.</param>
    public void Init(bool shouldEndExecute, string? defaultItem, bool openFormStory) =>
        (ShouldEndExecute, _defaultItemId, _openFormStory) = (shouldEndExecute, defaultItem, openFormStory);

    public override void Open()
    {
        InitView();
        UnreadShield.Raise(Object, Time.Now);
        TamberEventManager.Raise(new PauseHandTapEvent());
        TamberEventManager.Raise(new HideHUDMenuEvent());
        if (_defaultItemId is { Length: > 0 } item && Config?.HasConfigItem(item) == true)
            _InventoryItemShow.ShowItem(item);
        else
            _InventoryItemShow.HideItem();
    }

    public void InitView()
    {
        RefreshDefaultItem();
        foreach (var configItem in Config?.StoryItems ?? [])
        {
            if (Player.GetStoryItem(Code, configItem._id) is not { } storyItem)
                continue;
            var cell = _InventoryItemPrefab.Instantiate(_Container);
            cell.Object.SetActive(true);
            _InventoryItemList.Add(cell);
            cell.Init(configItem._id, configItem, storyItem, OnItemClick);
        }
        Layout.RebuildNow(_Container);
        var (active, all) = Player.GetActiveStoryItemCount(Code);
        _CollecProgress.SetTextDirect($"{active}/{all}");
    }

    /// <summary>The story shows this item by itself: it is new no longer.</summary>
    public void RefreshDefaultItem()
    {
        if (_openFormStory && _defaultItemId is { Length: > 0 } item && Config?.HasConfigItem(item) == true)
            MarkSeen(item);
    }

    public void RefreshView() => _InventoryItemList.ForEach(static cell => cell.Refresh());

    public void OnItemClick(string itemId)
    {
        _InventoryItemShow.ShowItem(itemId);
        if (MarkSeen(itemId))
            RefreshView();
    }

    /// <summary>What a tutorial points at: the first new item, else the first one.</summary>
    public SceneObject? GetTutorialInventoryItem() =>
        (_InventoryItemList.Find(static cell => Player.GetStoryItem(Code, cell.ItemId)?.ItemNew == 1) ?? _InventoryItemList.FirstOrDefault())?.Object;

    public override void Close()
    {
        // Two quick taps are one.
        if (isClosing)
            return;
        isClosing = true;
        _Anim.SetBool("out", true);
        TamberEventManager.Raise(new ResumeHandTapEvent());
        TamberEventManager.Raise(new ShowHUDMenuEvent());
        DODelay(_outDelay, () =>
        {
            base.Close();
            PostClose();
            // Gone before the story goes on: the next line may open it again.
            Object.Destroy();
            if (ShouldEndExecute)
                StoryDirector.Instance.ScriptInterpreter.EndExecute();
        });
    }

    private static bool MarkSeen(string itemId)
    {
        if (Player.GetStoryItem(Code, itemId) is not { ItemNew: not 0 } item)
            return false;
        item.ItemNew = 0;
        Player.UpdateDirtyFlag();
        Player.UpdateDirtyFlag(Code);
        return true;
    }
}
