namespace Quorvel.Tutorial;

/// <summary>A tutorial as it runs: its steps, one after the other.</summary>
internal sealed class TutorialItem
{
    private readonly TutorialData data;
    private readonly List<IAction> actions = [];

    public TutorialItem(TutorialData data)
    {
        this.data = data;
        foreach (var setting in data._TutorialActionSettings)
        {
            var action = TutorialActions.Create(setting._tutorialAction);
            action.Init(actions.Count, setting);
            actions.Add(action);
        }
    }

    public TutorialID Id => data._tutorialID;

    public bool NeedEndExecute => data._needEndExecute;

    public bool HasFinishCondition => data._hasFinishCondition;

    public bool IsFinishConditionMet => data._TutorialFinishConditionSettings.TrueForAll(static condition => TutorialManager.IsTutorialFinished(Named(condition._params)));

    /// <summary>The step on show.</summary>
    public int Step { get; private set; }

    public bool IsOver => Step >= actions.Count;

    public bool CanStart(TutorialID asked) => data._TutorialConditionSettings.TrueForAll(condition =>
        !TutorialManager.IsTutorialFinished(condition._tutorialCondition == TutorialConditionEnum.NeverExecute ? asked : Named(condition._params)));

    public void Begin()
    {
        Step = 0;
        actions.FirstOrDefault()?.ExecuteAction();
    }

    /// <returns>False: the step on show waits for something else.</returns>
    public bool ExecuteTutorial(GameTutorialEvent e)
    {
        if (e is not ActionFinishGameTutorialEvent { _actionID: var id } || id != Step)
            if (!actions[Step].OnTutorialEvent(e))
                return false;
        Step++;
        if (!IsOver)
            actions[Step].ExecuteAction();
        return true;
    }

    private static TutorialID Named(List<string> parameters)
    {
        if (parameters is not [var name, ..])
            return TutorialID.Test;
        if (Enum.TryParse(name, out TutorialID id))
            return id;
        LogUtil.Error("[Tutorial] {0} not a correct ID!", name);
        return TutorialID.Inventory1;
    }
}
