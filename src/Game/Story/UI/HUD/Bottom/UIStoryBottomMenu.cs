using System.Numerics;
using Quorvel;
using Quorvel.StoryUI;
using Quorvel.UI;
using Quorvel.UserData;

/// <summary>The story's own buttons at the bottom. Each comes with the first item of its kind, and never goes again.</summary>
public sealed class UIStoryBottomMenu : Component
{
    private const string _PrefabPrefix = "{0}_{1}";
    private const float StandardShape = 1920f / 1080, LargestScale = 1.3f;

    [Field] private SceneObject _Container = null!;
    [Field] private UIRect _Root = null!;
    [Field] private GridLayout _LayoutGroup = null!;

    private readonly List<UIBottomMenuBase> _MenuButtons = [];
    private float usualTop;

    private static string Code => StoryDirector.Instance.StoryCode;

    /// <summary>The reader has something that this menu would show.</summary>
    public static bool CanOpenMenu(StoryBottomMenuItem item) =>
        item is StoryBottomMenuItem.Inventory or StoryBottomMenuItem.IdeaBoard && !PlayerDataManager.Instance.IsStoryItemEmpty(Code, item);

    public void InitView()
    {
        var items = StoryDirector.Instance.StoryConfig?.BottomMenuItems ?? [];
        foreach (var item in items)
            if (CanOpenMenu(item))
                AddMenu(Code, item);
        _LayoutGroup.Columns = items.Count;
        Layout.RebuildNow(_Container);
    }

    public void TryAddStoryBottomMenu(TryAddStoryBottomMenuEvent e)
    {
        if (!IsMenuOpened(e._MenuItem) && CanOpenMenu(e._MenuItem))
            AddMenu(Code, e._MenuItem);
    }

    public bool IsMenuOpened(StoryBottomMenuItem item) => _MenuButtons.Exists(button => button.MenuType == item);

    /// <summary>A story without a template for this button does without it.</summary>
    public void AddMenu(string code, StoryBottomMenuItem item)
    {
        if (GetMenuItem(code, item) is not { } button)
            return;
        button.Show();
        button.Init();
        _MenuButtons.Add(button);
    }

    /// <summary>Makes a new one.</summary>
    public UIBottomMenuBase? GetMenuItem(string code, StoryBottomMenuItem item) =>
        ResourcesAsset.Load<UIBottomMenuBase>($"UI/Widgets/BottomMenu/{code}/{string.Format(_PrefabPrefix, item, code)}")?.Instantiate(_Container);

    public void HideMenu(string code, StoryBottomMenuItem item) => GetMenuItem(code, item)?.Hide();

    // For tutorials: the button stays in view until they let it go.

    public SceneObject? GetInventoryButton() => Pinned(StoryBottomMenuItem.Inventory, new LockShowInventoryMenuEvent());

    public SceneObject? GetIdeaBoardButton() => Pinned(StoryBottomMenuItem.IdeaBoard, new LockShowIdeaBoardMenuEvent());

    public void AdaptView() { }

    protected override void OnCreate()
    {
        usualTop = _Root.OffsetMax.Y;
        FitShape();
    }

    protected override void OnDisable() => Screen.Resized -= FitShape;

    protected override void OnEnable()
    {
        Screen.Resized += FitShape;
        this.Listen<HideBottomMenuEvent>(OnHide);
        this.Listen<ShowBottomMenuEvent>(OnShow);
        this.Listen<TryAddStoryBottomMenuEvent>(TryAddStoryBottomMenu);
    }

    /// <summary>Larger on tall screens, as far as the dialogue leaves room.</summary>
    private void FitShape()
    {
        if (UIChiefDirector.Instance?.overlay.SafeRoot.Box.Size is not { X: > 0 } safe)
            return;
        var scale = Math.Clamp(safe.Y / safe.X / StandardShape, 1, LargestScale);
        _Root.OffsetMax = _Root.OffsetMax with { Y = usualTop * scale };
        _Container.LocalScale = new Vector2(scale);
    }

    private SceneObject? Pinned<T>(StoryBottomMenuItem item, T pin) where T : TamberGameEvent
    {
        if (_MenuButtons.Find(button => button.MenuType == item) is not { } found)
            return null;
        TamberEventManager.Raise(pin);
        return found.Object;
    }

    private void OnHide(HideBottomMenuEvent _) => _MenuButtons.ForEach(static button => button.Hide());

    private void OnShow(ShowBottomMenuEvent _)
    {
        if (!StoryDisplayManager.Instance.UIManager.ExistInventoryView())
            _MenuButtons.ForEach(static button => button.Show());
    }
}
