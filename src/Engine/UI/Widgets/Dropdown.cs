namespace Fablet.Engine;

/// <summary>One entry of a list that opens on a tap, above everything else of its view.</summary>
public sealed class Dropdown : Selectable, IPointerClick
{
    private const int ListOrder = 30000;
    private List<string> entries = [];
    private int selected;
    private Label? caption;
    private SceneObject? blocker;
    private readonly List<SceneObject> cells = [];

    [Field("entries")]
    public List<string> Entries
    {
        get => entries;
        set
        {
            entries = value;
            SetQuietly(selected);
        }
    }

    [Field("caption")]
    public Label? Caption
    {
        get => caption;
        set
        {
            caption = value;
            SetQuietly(selected);
        }
    }

    /// <summary>Active only while it is open.</summary>
    [Field("list")]
    public SceneObject? List { get; set; }

    /// <summary>An inactive cell in the list, copied for each entry: a button with a label in it.</summary>
    [Field("cell")]
    public Button? Cell { get; set; }

    [Field("selected")]
    public int Selected
    {
        get => selected;
        set
        {
            var old = selected;
            SetQuietly(value);
            if (selected != old && Object is not null)
                Changed.Invoke(selected);
        }
    }

    [Field("change")]
    public UIEvent<int> Changed { get; private set; } = new();

    public bool IsOpen => blocker.Alive();

    /// <summary>Without telling the listeners.</summary>
    public void SetQuietly(int index)
    {
        selected = Math.Clamp(index, 0, Math.Max(0, entries.Count - 1));
        if (caption.Alive())
            caption.Text = selected < entries.Count ? entries[selected] : "";
    }

    public void OnPointerClick(PointerEvent pointer) => Submit();

    public void Open()
    {
        if (IsOpen || !List.Alive() || !Cell.Alive() || Canvas?.Outermost is not { } page)
            return;
        for (var i = 0; i < entries.Count; i++)
        {
            var index = i;
            var cell = Cell.Instantiate(Cell.Object.Parent);
            cell.Clicked.AddListener(() =>
            {
                Close();
                Selected = index;
            });
            if (cell.GetInChildren<Label>(includeInactive: true) is { } text)
                text.Text = entries[i];
            cell.Object.SetActive(true);
            cells.Add(cell.Object);
        }

        blocker = new SceneObject("Blocker", page.Object);
        blocker.Box.Stretch();
        blocker.Add<TapArea>().Clicked.AddListener(Close);
        Lift(blocker, ListOrder);
        Lift(List, ListOrder + 1);
        List.SetActive(true);
    }

    public void Close()
    {
        if (!IsOpen)
            return;
        blocker.Destroy();
        foreach (var cell in cells)
            cell.Destroy();
        cells.Clear();
        if (!List.Alive())
            return;
        List.Get<Canvas>().Destroy();
        List.SetActive(false);
    }

    protected internal override void OnCreate() => List?.SetActive(false);

    protected internal override void OnDisable()
    {
        base.OnDisable();
        Close();
    }

    internal override void Submit()
    {
        if (CanInteract)
            Open();
    }

    private void Lift(SceneObject part, int order)
    {
        var canvas = part.GetOrAdd<Canvas>();
        canvas.SortingLayer = SortingOwner.SortingLayer;
        canvas.Order = order;
        canvas.OverrideSorting = true;
    }

    private Canvas SortingOwner
    {
        get
        {
            var at = Canvas!;
            while (!at.IsSortedAlone)
                at = at.Object.Parent!.GetInParents<Canvas>()!;
            return at;
        }
    }
}
