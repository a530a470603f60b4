using Quorvel;

/// <summary>The panel whose parts the reader operates.</summary>
public abstract class UIComponentDisplayRootBase : StoryAnimBase
{
    /// <summary>Behind both modules.</summary>
    [Field] private SceneObject MaskImage = null!;

    /// <summary>Parents of what is shown, and of what the reader can do with it.</summary>
    [Field] protected SceneObject DisplayModule = null!, OperationModule = null!;

    public abstract void Init(LineGroupComponentDisplay group);

    /// <returns>False when no part can show the choice: the story goes on.</returns>
    public abstract bool ShowChoice(LineGroupComponentChoice group);

    public override void Open()
    {
        Object.SetActive(true);
        TamberEventManager.Raise(new ShowComponentDisplayEvent());
    }

    protected override void OnEnable()
    {
        TamberEventManager.Raise(new HideHUDMenuEvent());
        this.Listen<ShowComponentDisplayEvent>(OnShow);
        this.Listen<HideComponentDisplayEvent>(OnHide);
    }

    protected override void OnDisable() => TamberEventManager.Raise(new ShowHUDMenuEvent());

    private void OnShow(ShowComponentDisplayEvent _) => ToggleParts(true);

    private void OnHide(HideComponentDisplayEvent _) => ToggleParts(false);

    private void ToggleParts(bool shows)
    {
        foreach (var part in (SceneObject[])[MaskImage, DisplayModule, OperationModule])
            part.SetActive(shows);
    }
}
