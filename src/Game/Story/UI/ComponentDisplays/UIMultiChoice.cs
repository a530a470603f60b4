/*
 * Asks a question within a panel. UIMultiChoice keeps the title from Init until ShowChoice, which
 * writes it and hands the group to the bound choice view. That view raises the show event once its
 * base is set up and the hide event when the story continues, and the panel's root switches its
 * parts on and off in answer.
 */
using Quorvel;
using Quorvel.UI;

/// <summary>Asks about the picture of a panel.</summary>
public sealed class UIMultiChoice : UIOperationModuleBase
{
    [Field] private UITextLocalization TitleText = null!;
    [Field] private UIOperationModuleChoice defaultMainChoice = null!;

    private string title = "";

    public override void Init(LineComponentDisplaySetting setting)
    {
        title = setting.TitleText;
        base.Init(setting);
    }

    public override bool ShowChoice(LineGroupComponentChoice group)
    {
        Object.SetActive(true);
        TitleText.ShowWords(StoryUtility.TextOf(title));
        defaultMainChoice.Init(group);
        return true;
    }
}

/// <summary>The answers. While the chosen one's route is read, the panel is away.</summary>
public sealed class UIOperationModuleChoice : UIDefaultMainChoice
{
    public override void Init(LineGroupChoice lgc)
    {
        base.Init(lgc);
        TamberEventManager.Raise(new ShowComponentDisplayEvent());
        FitButtons(Object);
        PlayButtonShowAnimation();
        TamberEventManager.Raise(new OpenItemDisplayViewEvent());
    }

    public override void PostClose()
    {
        base.PostClose();
        TamberEventManager.Raise(new ItemDisplayEvent());
    }

    protected override void OnContinueStoryComplete()
    {
        // Comes before the base call, so that the hide event is out before the base carries the
        // story on.
        TamberEventManager.Raise(new HideComponentDisplayEvent());
        base.OnContinueStoryComplete();
    }
}
