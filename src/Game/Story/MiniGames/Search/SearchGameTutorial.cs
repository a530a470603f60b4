using System.Collections;
using System.Numerics;
using Quorvel;
using Quorvel.UI;
using Quorvel.UserData;

/// <summary>The reader has been shown how to search.</summary>
public sealed class OnSearchGameTutorialOver : TamberGameEvent;

/// <summary>Shows a new reader the first thing, and then where it has gone.</summary>
public sealed class SearchGameTutorial : UITutorialMask
{
    /// <summary>Keeps the reader from the room while something is explained.</summary>
    [Field] private SceneObject _StageMask = null!;

    /// <summary>Seconds before the first text.</summary>
    [Field] private float _fistDialogStayTime = 0.5f;

    private string dialogID = "";
    private int stage;
    private bool firstDialogOver, secondDialogOver;

    /// <param name="offsetPos">Of the first thing, in the content's own space.</param>
    public void Init(string dialogID, Vector2 offsetPos)
    {
        _StageMask.SetActive(true);
        this.dialogID = dialogID;
        stage = 1;
        _Arrow.SetActive(false);
        Init();
        PointAt(offsetPos);
    }

    public override void Open()
    {
        _DialogText.Init(dialogID);
        CallLater(_fistDialogStayTime, () => _DialogText.StartEffects(() => firstDialogOver = true));
    }

    // Bound in the template.
    public void OnNextStageClick()
    {
        if (stage == 1 && firstDialogOver && _DialogObj.ActiveSelf)
        {
            _DialogObj.SetActive(false);
            StartRoutine(PointOut());
            TamberEventManager.Raise(new SearchGameTutorialLightingEvent());
        }
        else if (stage == 2 && secondDialogOver)
        {
            PlayerDataManager.Instance.SetSearchGameTutorial(1);
            TamberEventManager.Raise(new OnSearchGameTutorialOver());
        }
    }

    /// <summary>The first thing is found.</summary>
    public void PreNextStage()
    {
        _Mask.Object.SetActive(false);
        _Arrow.SetActive(false);
        _DialogObj.SetActive(false);
    }

    public void NextStage(string dialogID)
    {
        _StageMask.SetActive(true);
        _DialogObj.SetActive(true);
        _DialogText.Init(dialogID);
        _DialogText.StartEffects(() => secondDialogOver = true);
    }

    private IEnumerator PointOut()
    {
        ShowHole();
        yield return Wait.While(() => _startLoading);
        _StageMask.SetActive(false);
        stage = 2;
    }
}
