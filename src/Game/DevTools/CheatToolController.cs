/*
 * Runs a panel over the story screen that a trigger button opens and a return button closes.
 * OnCreate connects the buttons to game speed, the attribute and jump menus, the error display and
 * the deletion of saves. The speed steps, the On/Off label and the deletion itself come from
 * GameCheat and StoryCheat, so a change there shows here too.
 */
using Quorvel;

/// <summary>The story screen's own panel for testers.</summary>
public sealed class CheatToolController : Component
{
    public const string Template = "UI/Widgets/Stories/Cheat/CheatToolController";

    [Field] private List<Button> SpeedBtns = [];

    [Field] private Button triggerBtn = null!;
    [Field] private Button returnBtn = null!;
    [Field] private SceneObject cheatToolPanel = null!;
    [Field] private Button atrDisplayBtn = null!;
    [Field] private SceneObject attrMenu = null!;
    [Field] private Button toggleErrorMessageBtn = null!;
    [Field] private Button jumpDisplayBtn = null!;
    [Field] private JumpLineMenu jumpMenu = null!;
    [Field] private Button jumpChapterBtn = null!;
    [Field] private ChapterJumpMenu chapterJumpMenu = null!;
    [Field] private Button btnClearSaves = null!;

    public bool IsToggleErrorMessageOn { get; private set; } = true;

    public void OnClickSpeedBtn(int speed) => Time.Scale = speed;

    public void OnClickJumpDisplayBtn()
    {
        jumpMenu.Object.SetActive(true);
        jumpMenu.Refresh();
    }

    public void TryOpenChapterJumpMenu() => chapterJumpMenu.Object.SetActive(true);

    /// <summary>
    /// Switch gets the state before the click, so the first click turns true into false and writes
    /// "Off". The result goes to the property and the global flag together.
    /// </summary>
    public void TryToggleErrorMessage() =>
        CustomDebugControl.IsDisplayModeOn = IsToggleErrorMessageOn = StoryCheat.Switch(toggleErrorMessageBtn, IsToggleErrorMessageOn);

    public void TryResetSaves() => GameCheat.DeletePlayer();

    protected override void OnCreate()
    {
        triggerBtn.Clicked.AddListener(() => ShowPanel(true));
        returnBtn.Clicked.AddListener(() => ShowPanel(false));
        GameCheat.SetUpSpeeds(SpeedBtns, OnClickSpeedBtn);
        atrDisplayBtn.Clicked.AddListener(() =>
        {
            attrMenu.SetActive(true);
            // The component is looked up at each click; an object without an AttrMenu would make
            // the next call throw.
            var menu = attrMenu.Get<AttrMenu>()!;
            menu.ResetContent();
            menu.ClearSubFlag();
        });
        jumpDisplayBtn.Clicked.AddListener(OnClickJumpDisplayBtn);
        toggleErrorMessageBtn.Clicked.AddListener(TryToggleErrorMessage);
        btnClearSaves.Clicked.AddListener(TryResetSaves);
        jumpChapterBtn.Clicked.AddListener(TryOpenChapterJumpMenu);
    }

    private void ShowPanel(bool shows)
    {
        cheatToolPanel.SetActive(shows);
        // Trigger and panel are always set to opposite states.
        triggerBtn.Object.SetActive(!shows);
    }
}
