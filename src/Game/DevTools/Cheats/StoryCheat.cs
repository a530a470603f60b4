/*
 * Gives testers the tools for a story being read: menus for attributes, gender and jumps, the
 * attribute panel, error display and printed replays. OnCreate connects the buttons and copies the
 * present state into the toggles. The state itself lies outside this window, in static members
 * such as CheatBox.IsStoryCheatOpen and UIStoryScene.UIAttributePanel, so the toggles only mirror
 * it and are set again after a change.
 */
using Quorvel;
using Quorvel.UserData;

/// <summary>What testers need while a chapter is read.</summary>
public sealed class StoryCheat : Component
{
    private const string On = "On", Off = "Off";

    /// <summary>Each printed replay is compared with an earlier reading.</summary>
    public static bool NeedScriptRecorderAnalytics = true;

    [Field] private Button cancelBtn = null!;
    [Field] private Button toggleErrorMessageBtn = null!;
    [Field] private Button jumpDisplayBtn = null!;
    [Field] private JumpLineMenu jumpMenu = null!;
    [Field] private Button jumpChapterBtn = null!;
    [Field] private ChapterJumpMenu chapterJumpMenu = null!;
    [Field] private Button atrDisplayBtn = null!;
    [Field] private AttrMenu attrMenu = null!;
    [Field] private Toggle attrToggle = null!;
    [Field] private Label attrPanelOnText = null!;
    [Field] private AttributePanel AttrPanel = null!;
    [Field] private GenderMenu genderMenu = null!;
    [Field] private Toggle StoryCheatToggle = null!;
    [Field] private Toggle ComparesReplays = null!;

    /// <summary>
    /// Registers the reset of the static flag to its starting value; the two must stay equal.
    /// </summary>
    static StoryCheat() => SimpleSingletons.Add(static () => NeedScriptRecorderAnalytics = true);

    public bool IsToggleErrorMessageOn { get; private set; } = true;

    public void OnClickJumpDisplayBtn()
    {
        jumpMenu.Object.SetActive(true);
        jumpMenu.Refresh();
    }

    public void TryOpenChapterJumpMenu() => chapterJumpMenu.Object.SetActive(true);

    public void TryToggleErrorMessage() => CustomDebugControl.IsDisplayModeOn = IsToggleErrorMessageOn = Switch(toggleErrorMessageBtn, IsToggleErrorMessageOn);

    public void OnClickSpeedBtn(int speed) => Time.Scale = speed;

    public void OnAttributePanelValueChange()
    {
        UIStoryScene.ToggleAttributePanel(attrToggle.IsOn, AttrPanel.Object);
        // The toggle is set again from the panel that is really there, so it goes back to off if
        // none was shown.
        ShowWhetherLive();
    }

    public void SyncStoryAttributeOnce() => PlayerDataManager.Instance.SyncAllStoryAttribute();

    public void PrintScriptExecuteText() => StoryScriptRecorder.Instance.PrintBuilder(fast: false);

    public void PrintScriptFastCompleteText() => StoryScriptRecorder.Instance.PrintBuilder(fast: true);

    public void ToggleNeedScriptRecorderAnalytics() => NeedScriptRecorderAnalytics = !NeedScriptRecorderAnalytics;

    public void OnGenderBtn()
    {
        genderMenu.Object.SetActive(true);
        genderMenu.Refresh();
    }

    public void OnStoryCheatToggle()
    {
        // The new state is the opposite of what the toggle shows on entry, and the toggle then
        // follows it. Shown as on, the flag becomes false and the toggle goes off. The event comes
        // last, so that listeners read the new flag.
        CheatBox.IsStoryCheatOpen = !StoryCheatToggle.IsOn;
        StoryCheatToggle.SetQuietly(CheatBox.IsStoryCheatOpen);
        TamberEventManager.Raise(new ChangeStoryCheatStateEvent());
    }

    /// <summary>The other of the two, written on the button.</summary>
    internal static bool Switch(Button button, bool wasOn)
    {
        // Takes the state before the click: true writes "Off" and returns false. The caller has to
        // store the result, and the button needs a Label beneath it, or this throws.
        button.Object.GetInChildren<Label>()!.Text = wasOn ? Off : On;
        return !wasOn;
    }

    protected override void OnCreate()
    {
        cancelBtn.Clicked.AddListener(() => Object.SetActive(false));
        atrDisplayBtn.Clicked.AddListener(() =>
        {
            attrMenu.Object.SetActive(true);
            attrMenu.Refresh();
        });
        jumpDisplayBtn.Clicked.AddListener(OnClickJumpDisplayBtn);
        toggleErrorMessageBtn.Clicked.AddListener(TryToggleErrorMessage);
        jumpChapterBtn.Clicked.AddListener(TryOpenChapterJumpMenu);
        StoryCheatToggle.SetQuietly(CheatBox.IsStoryCheatOpen);
        ComparesReplays.SetQuietly(NeedScriptRecorderAnalytics);
        ShowWhetherLive();
        // Jumps and attributes need a running story. This is decided once, when the window is
        // created.
        atrDisplayBtn.Interactable = jumpDisplayBtn.Interactable = jumpChapterBtn.Interactable = CheatBox.IsInStory;
    }

    /// <summary>The values stay on the screen when this window closes. In the lobby there is no place for them.</summary>
    private void ShowWhetherLive()
    {
        // On only if the panel exists, has not been destroyed and is active. Any other case shows
        // Off, and the quiet setter keeps this from counting as a tester's change.
        attrToggle.SetQuietly(UIStoryScene.UIAttributePanel is { } panel && panel.Alive() && panel.ActiveSelf);
        attrPanelOnText.Text = attrToggle.IsOn ? On : Off;
    }
}
