/// <summary>Puts the two modules of a block together: the story's own picture, and the theme's way to operate it.</summary>
public sealed class UIComponentDisplayRootModern : UIComponentDisplayRootBase
{
    /// <summary>Seconds until the modules show.</summary>
    [Field] private float Delay = 0.2f;

    private LineGroupComponentDisplay shown = null!;
    private UIDisplayModuleBase? display;
    private UIOperationModuleBase? operation;

    public override void Init(LineGroupComponentDisplay group)
    {
        shown = group;
        ClearDisplay();
        ShowDisplay();
        Open();
        if (operation is null)
            // Nothing would ever lead on.
            throw new InvalidOperationException($"The panel in line {group.TextLineCount} has nothing to operate.");
    }

    public void ClearDisplay()
    {
        foreach (var old in DisplayModule.Children.Concat(OperationModule.Children).ToArray())
            old.Destroy();
    }

    /// <summary>Makes the modules of the block.</summary>
    public void ShowDisplay()
    {
        display = shown.DisplaySetting is { } picture ? MakeDisplay(picture) : null;
        operation = shown.OperationSetting is { } controls ? MakeOperation(controls) : null;
    }

    public override void Open()
    {
        base.Open();
        DisplayModule.SetActive(false);
        OperationModule.SetActive(false);
        DODelay(Delay, () =>
        {
            DisplayModule.SetActive(true);
            OperationModule.SetActive(true);
            display?.Open();
            operation?.Open();
        });
    }

    public override void Close() => PostClose();

    public override bool ShowChoice(LineGroupComponentChoice group) => operation.Alive() && operation.ShowChoice(group);

    private UIDisplayModuleBase? MakeDisplay(LineComponentDisplaySetting setting)
    {
        var director = StoryDirector.Instance;
        var name = director.SexChooseAnim(setting.File ?? "", ANTLRUtility.ReadCrossType(setting.Params), setting.Name, setting.SecondName);
        var made = ResourcesAsset.Load<UIDisplayModuleBase>(ResourcesRoute.ComponentDisplayDisplayModule(director.StoryCode, name))?.Instantiate(DisplayModule);
        made?.Init(setting);
        return made;
    }

    private UIOperationModuleBase? MakeOperation(LineComponentDisplaySetting setting)
    {
        var theme = StoryDisplayManager.Instance.UIManager.Theme.ToString()!;
        var made = ResourcesAsset.Load<UIOperationModuleBase>(ResourcesRoute.ComponentDisplayOperationModule(theme, setting.ModuleType ?? ""))?.Instantiate(OperationModule);
        made?.Init(setting);
        return made;
    }
}
