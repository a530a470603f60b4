using Quorvel;

/// <summary>The root of the story screen. Its layers are there for everybody as long as it lives.</summary>
public sealed class UIStoryScene : Component
{
    [Field] private SceneObject? uiBottom, uiDialogue, uiScreenBtnParent, uiInteractable, uiOverlay, uiTopMenu, uiSideMenu, shade;

    private static readonly HashSet<Component> coverers = [];
    private static SceneObject? shadeOnShow;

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

    /// <summary>A telephone or a page reaches from edge to edge, and down to the lower one.</summary>
    public static bool IsCovered => coverers.Count > 0;

    /// <summary>The values of the reader's attributes, for developers. Made with its first use.</summary>
    public static SceneObject? UIAttributePanel { get; private set; }

    public static void ToggleAttributePanel(bool active, SceneObject panel)
    {
        if (!UIOverlay.Alive())
            return;
        if (!UIAttributePanel.Alive())
            UIAttributePanel = panel.Instantiate(UIOverlay);
        UIAttributePanel.SetActive(active);
    }

    /// <summary>What covers the lower edge itself wants no night in front of it.</summary>
    /// <param name="cover">Whoever asks; the shade is back when nobody covers it any more.</param>
    public static void ToggleShade(Component cover, bool shows)
    {
        if (shows)
            coverers.Remove(cover);
        else
            coverers.Add(cover);
        if (shadeOnShow.Alive())
            shadeOnShow.SetActive(coverers.Count == 0);
    }

    protected override void OnCreate()
    {
        shadeOnShow = shade;
        coverers.Clear();
        (UIBottom, UIDialogue, UIScreenBtnParent, UIInteractable, UIOverlay, UITopMenu, UISideMenu) =
            (uiBottom, uiDialogue, uiScreenBtnParent, uiInteractable, uiOverlay, uiTopMenu, uiSideMenu);
        TamberEventManager.AddListener<ShowHandTapEvent>(OnShowHandTap);
        TamberEventManager.AddListener<HideHandTapEvent>(OnHideHandTap);
    }

    protected override void OnDestroy()
    {
        TamberEventManager.RemoveListener<ShowHandTapEvent>(OnShowHandTap);
        TamberEventManager.RemoveListener<HideHandTapEvent>(OnHideHandTap);
        SystemUtility.Set60FPS();
        // The next story's screen may be there already.
        if (UIDialogue == uiDialogue)
            UIBottom = UIDialogue = UIScreenBtnParent = UIInteractable = UIOverlay = UITopMenu = UISideMenu = UIAttributePanel = null;
    }

    // The reader is idle, and only the hint moves.
    private static void OnShowHandTap(ShowHandTapEvent _) => SystemUtility.Set30FPS();

    private static void OnHideHandTap(HideHandTapEvent _) => SystemUtility.Set60FPS();
}
