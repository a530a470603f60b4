using Quorvel;

/// <summary>A telephone, a page or a screen that the story is read on. While it shows, the menus of the story are away.</summary>
public abstract class UIDeviceView : UITappedView
{
    /// <summary>Covers the screen to its lower edge, so the story's own shade must not lie on it.</summary>
    [Field] private bool coversScreen = true;

    protected Animator? anim;

    protected static ScriptInterpreter Interpreter => StoryDirector.Instance.ScriptInterpreter;

    protected static UIScreenBtn? ScreenCatcher => StoryDisplayManager.Instance.UIManager.ScreenBtn is { } button && button.Alive() ? button : null;

    /// <summary>For looks that have something to do before the menus of the story make room.</summary>
    public virtual void PreShow() { }

    /// <summary>The menus of the story have made room.</summary>
    public virtual void PostShow() { }

    protected override void OnCreate() => anim = Get<Animator>();

    protected override void OnEnable()
    {
        PreShow();
        base.OnEnable();
        TamberEventManager.Raise(new HideHUDMenuEvent());
        if (coversScreen)
            UIStoryScene.ToggleShade(this, false);
        PostShow();
    }

    protected override void OnDisable()
    {
        base.OnDisable();
        UIStoryScene.ToggleShade(this, true);
        // At the chapter's end the menus stay away.
        if (!StoryDirector.Instance.IsEnding())
            TamberEventManager.Raise(new ShowHUDMenuEvent());
    }
}
