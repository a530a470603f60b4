namespace Fablet.Engine;

/// <summary>A switch or one of several choices.</summary>
public sealed class Toggle : Selectable, IPointerClick
{
    private bool isOn;
    private SceneObject? on, off;
    private ToggleGroup? group;

    [Field("isOn")]
    public bool IsOn
    {
        get => isOn;
        set => Set(value, tellsListeners: true);
    }

    /// <summary>Active while the toggle is on.</summary>
    [Field("on")]
    public SceneObject? OnPart
    {
        get => on;
        set
        {
            on = value;
            ShowValue();
        }
    }

    /// <summary>Active while it is off.</summary>
    [Field("off")]
    public SceneObject? OffPart
    {
        get => off;
        set
        {
            off = value;
            ShowValue();
        }
    }

    [Field("group")]
    public ToggleGroup? Group
    {
        get => group;
        set
        {
            if (group == value)
                return;
            group?.Members.Remove(this);
            group = value;
            if (Object is { ActiveInHierarchy: true })
                Join();
        }
    }

    [Field("change")]
    public UIEvent<bool> Changed { get; private set; } = new();

    /// <summary>Without telling its own listeners; others of the group that go off by it do tell theirs.</summary>
    public void SetQuietly(bool value) => Set(value, tellsListeners: false);

    public void OnPointerClick(PointerEvent pointer) => Submit();

    internal override void Submit()
    {
        if (!CanInteract || IsSecondHalf())
            return;
        IsOn = !isOn;
        Button.Sound?.Invoke();
    }

    protected internal override void OnCreate() => ShowValue();

    protected internal override void OnEnable() => Join();

    protected internal override void OnDisable()
    {
        base.OnDisable();
        group?.Members.Remove(this);
    }

    internal void Set(bool value, bool tellsListeners)
    {
        if (isOn == value || (!value && group.Alive() && group.Keeps(this)))
            return;
        isOn = value;
        ShowValue();
        if (value && group.Alive())
            group.SwitchOffOthers(this);
        if (tellsListeners && Object is not null)
            Changed.Invoke(value);
    }

    private void Join()
    {
        if (!group.Alive() || group.Members.Contains(this))
            return;
        group.Members.Add(this);
        if (isOn)
            group.SwitchOffOthers(this);
    }

    private void ShowValue()
    {
        on?.SetActive(isOn);
        off?.SetActive(!isOn);
    }
}
