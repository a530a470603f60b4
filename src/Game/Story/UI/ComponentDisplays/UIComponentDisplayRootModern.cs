/*
 * Builds the picture and the controls of one block and reveals them together. Init keeps the block
 * in shown, empties both module parents, fills them from the block's two settings and calls Open.
 * Open brings the modules in after Delay, unless the block is marked as away. Later questions
 * arrive through ShowChoice, which passes them to the operation module that Init made.
 */
using Quorvel;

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
        // Must come first: ShowDisplay and Open both read this field.
        shown = group;
        ClearDisplay();
        ShowDisplay();
        Open();
        if (operation is null || group.LacksAnswers)
            // Nothing would ever lead on.
            throw new InvalidOperationException($"The panel in line {group.TextLineCount} has nothing to operate.");
    }

    public void ClearDisplay()
    {
        ClearDisplayModule();
        ClearOperationModule();
    }

    /// <summary>Makes the modules of the block.</summary>
    public void ShowDisplay()
    {
        ShowDisplayModule();
        ShowOperationModule();
    }

    public override void Open()
    {
        base.Open();
        // Has to follow base.Open, whose show event makes OnShow turn both modules on.
        DisplayModule.SetActive(false);
        OperationModule.SetActive(false);
        // The picture is opened under a hidden parent, and the early return skips the delayed
        // reveal. The operation module isn't opened here; UIMultiChoice activates itself in
        // ShowChoice.
        if (shown.IsAway)
        {
            display?.Open();
            TamberEventManager.Raise(new HideComponentDisplayEvent());
            return;
        }
        DODelay(Delay, () =>
        {
            DisplayModule.SetActive(true);
            OperationModule.SetActive(true);
            display?.Open();
            operation?.Open();
        });
    }

    public override void Close() => PostClose();

    public override bool ShowChoice(LineGroupComponentChoice group)
    {
        // The route of an answer may have closed all widgets, as every new picture does.
        Object.SetActive(true);
        // Also false for modules that keep the base ShowChoice, such as UIMiddleTap.
        return operation.Alive() && operation.ShowChoice(group);
    }

    private void ClearDisplayModule() => Clear(DisplayModule);

    private void ClearOperationModule() => Clear(OperationModule);

    private static void Clear(SceneObject parent)
    {
        foreach (var old in parent.Children.ToArray())
            old.Destroy();
    }

    private void ShowDisplayModule()
    {
        // Without this reset, a block with no setting would keep a reference to the module that
        // ClearDisplay destroyed.
        display = null;
        if (shown._displaySetting is not { } setting)
            return;
        var director = StoryDirector.Instance;
        var name = director.SexChooseAnim(setting.File ?? "", ANTLRUtility.ReadCrossType(setting.Params), setting.Name, setting.SecondName);
        display = ResourcesAsset.Load<UIDisplayModuleBase>(ResourcesRoute.ComponentDisplayDisplayModule(director.StoryCode, name))?.Instantiate(DisplayModule);
        display?.Init(setting);
    }

    private void ShowOperationModule()
    {
        operation = null;
        if (shown._operationSetting is not { } setting)
            return;
        var theme = StoryDisplayManager.Instance.UIManager.Theme.ToString()!;
        var template = ResourcesAsset.Load<UIOperationModuleBase>(ResourcesRoute.ComponentDisplayOperationModule(theme, setting.ModuleType ?? ""));
        operation = template?.Instantiate(OperationModule);
        operation?.Init(setting);
    }
}
