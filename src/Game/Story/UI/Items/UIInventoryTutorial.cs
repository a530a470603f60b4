using Quorvel;
using Quorvel.StoryUI;
using Quorvel.Tutorial;
using Quorvel.UI;

/// <summary>
/// Shows the reader the inventory: first its button, then what is new in it. The first step ends its line, the line of the second ends with the
/// inventory.
/// </summary>
public sealed class UIInventoryTutorial : UITutorialMask
{
    /// <summary>Dims everything until the reader has read.</summary>
    [Field] private SceneObject _StageMask = null!;

    /// <summary>Seconds before the text begins.</summary>
    [Field] private float _dialogStayTime = 0.3f;

    private string _des = "", _command = "";
    private bool _dialogOver, _startTutorial;
    private Action? _tutorialOverCall;

    public void Init(string text, string command, UIInventoryViewModern? InventoryView, UIStoryBottomMenu? StoryBottomMenu)
    {
        (_des, _command) = (text, command);
        if (command == CommandConstants.OPEN_INVENTORY_TUTORIALSTEP1 && StoryBottomMenu?.GetInventoryButton() is { } button)
        {
            StoryBottomMenu.Object.SetActive(true);
            StartTutorial(button);
        }
        else if (command == CommandConstants.OPEN_INVENTORY_TUTORIALSTEP2 && InventoryView?.GetTutorialInventoryItem() is { } item)
        {
            InventoryView.Init(shouldEndExecute: true, null, openFormStory: false);
            StartTutorial(item);
        }
        else
            EndTutorial();
    }

    public void StartTutorial(SceneObject target)
    {
        Init();
        _startTutorial = true;
        AddTargetCanvas(target);
        _tutorialOverCall += () => ResetTargetCanvas(target);
        _Arrow.SetActive(false);
        _StageMask.SetActive(true);
    }

    public override void Open()
    {
        if (!this.Alive())
            return;
        _DialogText.Init(StoryUtility.TextOf(ANTLRUtility.InsertCustomAttributes(_des) ?? ""));
        CallLater(_dialogStayTime, () => _DialogText.StartEffects(() => _dialogOver = true));
    }

    // Bound in the template.
    public void OnNextStepClick()
    {
        if (!_dialogOver || !_DialogObj.ActiveSelf)
            return;
        _DialogObj.SetActive(false);
        _StageMask.SetActive(false);
        ShowHole();
    }

    public void EndTutorial()
    {
        // Two taps are one.
        if (!this.Alive())
            return;
        _tutorialOverCall?.Invoke();
        Object.Destroy();
        // Who leaves the story in the middle of the tutorial gets it again.
        if (StoryDirector.Instance.ScriptInterpreter.CurLineComp is LineOpenInventoryTutorial)
            TutorialManager.RaiseTutorialEvent(TutorialEvent.ClickAction);
        if (!_startTutorial || _command != CommandConstants.OPEN_INVENTORY_TUTORIALSTEP2)
            StoryDirector.Instance.ScriptInterpreter.EndExecute();
    }

    protected override void OnTargetGone() => EndTutorial();

    protected override void OnEnable()
    {
        this.Listen<OnInventoryTutorialOverEnent>(OnTutorialOver);
        TamberEventManager.Raise(new PauseHandTapEvent());
    }

    protected override void OnDisable() => TamberEventManager.Raise(new ResumeHandTapEvent());

    private void OnTutorialOver(OnInventoryTutorialOverEnent _) => EndTutorial();
}
