using System.Collections;
using Quorvel.CoreUtil;
using Quorvel.UserData;

namespace Quorvel.UI;

/// <summary>Leads to the lobby's questions while they are asked, and counts down to their end.</summary>
public sealed class UIQuestionnaireBtnLobby : LobbyRightBarBtn
{
    private const string Setting = "LobbyPrizeQuestionnaire";

    [Field] private Button Button = null!;
    [Field] private UITextLocalization TimeText = null!;

    /// <summary>Holds the time, which has no days: only the last one is counted down in sight.</summary>
    [Field] private SceneObject Clock = null!;

    private bool HasCountDown;

    /// <summary>Unix seconds.</summary>
    private int StartTime, EndTime;

    public override bool RefreshBtn()
    {
        var id = DataEntityManager.Instance.GetKVInt(Setting);
        if (id == 0 || DataEntityManager.Instance.GetKVIntArray(Setting) is not { } window)
            return false;
        if (window is not [var start, var end])
        {
            LogUtil.Error("[UIQuestionnaireBtnLobby] data LobbyPrizeQuestionnaire error!");
            return false;
        }
        (StartTime, EndTime) = (start, end);
        HasCountDown = PlayerDataManager.Instance.GetQuestionnaireBonuses($"{Setting}_{id}") != QuestionnaireBonusesState.Awarded;
        Object.SetActive(HasCountDown);
        RefreshCountDown();
        return Object.ActiveSelf;
    }

    public void OnQuestionnaireBtn()
    {
        if (WindowManager.Instance?.LoadPanel<UIPopCommonQuestionnaire>(nameof(UIPopCommonQuestionnaire)) is not { } view)
            return;
        view.Page = QuestionnairePage.LobbyPrize;
        view.Open();
    }

    public void RefreshCountDown()
    {
        if (!HasCountDown)
            return;
        StopAllRoutines();
        CheckState();
        if (Object.ActiveInHierarchy)
            StartRoutine(CountOneSecond());
    }

    public void CheckState()
    {
        var now = TimeUtil.Timestamp;
        if (StartTime <= now && now <= EndTime)
        {
            TimeText.text = ActivitiesManager.Clock(EndTime - now);
            Clock.SetActive(EndTime - now < TimeUtil.SecondsPerDay);
            return;
        }
        HasCountDown = false;
        Object.SetActive(false);
    }

    protected override void OnStart() => Button.Clicked.AddListener(OnQuestionnaireBtn);

    protected override void OnEnable() => this.Listen<QuestionnaireStateChangeEvent>(OnStateChange);

    private IEnumerator CountOneSecond()
    {
        yield return Wait.Seconds(1);
        RefreshCountDown();
    }

    private void OnStateChange(QuestionnaireStateChangeEvent _) => RefreshBtn();
}
