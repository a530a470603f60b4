using Quorvel.Tutorial;

namespace Quorvel.UI;

/// <summary>Explains something with words, then lets only that be tapped.</summary>
public sealed class UITutorialView : UITutorialMask
{
    /// <summary>Dims everything, and takes the taps that lead on.</summary>
    [Field] private Button _StageMask = null!;

    /// <summary>Seconds before the text begins.</summary>
    [Field] private float _dialogStayTime = 0.3f;

    private Action? _tutorialOverCall;

    public override void Open()
    {
        _Arrow.SetActive(false);
        _DialogObj.SetActive(false);
        _StageMask.Object.SetActive(true);
        _StageMask.Clicked.AddListener(OnNextStepClick);
    }

    /// <summary>Nobody passes by before the words stand.</summary>
    public void StartDialog(string text)
    {
        _DialogObj.SetActive(true);
        _StageMask.Clicked.RemoveListener(OnNextStepClick);
        CallLater(_dialogStayTime, () =>
        {
            _DialogText.Init(StoryUtility.TextOf(ANTLRUtility.InsertCustomAttributes(text) ?? ""));
            _DialogText.StartEffects(() =>
            {
                _StageMask.Clicked.AddListener(OnNextStepClick);
                TutorialManager.RaiseTutorialEvent(TutorialEvent.DialogOver);
            });
        });
    }

    public void StartTutorial(SceneObject target)
    {
        Init();
        AddTargetCanvas(target);
        _tutorialOverCall += () => ResetTargetCanvas(target);
        _DialogObj.SetActive(false);
        _StageMask.Clicked.RemoveListener(OnNextStepClick);
        // The mask with the hole takes its place.
        _StageMask.Object.SetActive(false);
        ShowHole();
    }

    public void EndTutorial()
    {
        if (!this.Alive())
            return;
        _tutorialOverCall?.Invoke();
        Object.Destroy();
    }

    protected override void OnTargetGone() => TutorialManager.Instance.ForceFinishTutorial();

    public void OnNextStepClick() => TutorialManager.RaiseTutorialEvent(TutorialEvent.ClickAction);
}

/// <summary>Keeps the reader from tapping anything for a while.</summary>
public sealed class UITutorialInvisibleMask : Component
{
    public void Open() { }

    public void Close()
    {
        if (this.Alive())
            Object.Destroy();
    }
}
