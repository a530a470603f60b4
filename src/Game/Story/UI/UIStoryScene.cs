/// <summary>The root of the story screen. Its layers are there for everybody as long as it lives.</summary>
public sealed class UIStoryScene : Component
{
    [Field] private SceneObject? uiBottom, uiDialogue, uiScreenBtnParent, uiInteractable, uiOverlay, uiTopMenu, uiSideMenu;

    /// <summary>Under everything: the frame of a broadcast.</summary>
    public static SceneObject? UIBottom { get; private set; }

    /// <summary>Dialogue boxes and main choices.</summary>
    public static SceneObject? UIDialogue { get; private set; }

    /// <summary>The catcher of taps.</summary>
    public static SceneObject? UIScreenBtnParent { get; private set; }

    /// <summary>Widgets that the reader works with.</summary>
    public static SceneObject? UIInteractable { get; private set; }

    public static SceneObject? UIOverlay { get; private set; }

    public static SceneObject? UITopMenu { get; private set; }

    public static SceneObject? UISideMenu { get; private set; }

    protected override void OnCreate() =>
        (UIBottom, UIDialogue, UIScreenBtnParent, UIInteractable, UIOverlay, UITopMenu, UISideMenu) =
        (uiBottom, uiDialogue, uiScreenBtnParent, uiInteractable, uiOverlay, uiTopMenu, uiSideMenu);

    protected override void OnDestroy()
    {
        // The next story's screen may be there already.
        if (UIDialogue == uiDialogue)
            UIBottom = UIDialogue = UIScreenBtnParent = UIInteractable = UIOverlay = UITopMenu = UISideMenu = null;
    }
}
