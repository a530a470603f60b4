namespace Quorvel.Tutorial;

/// <summary>A tutorial as it runs: its steps, one after the other.</summary>
internal sealed class TutorialItem
{
    private readonly TutorialData data;
    private readonly List<TutorialCondition> conditions;
    private readonly List<TutorialFinishCondition> finishConditions;
    private readonly List<TutorialAction> actions;

    public TutorialItem(TutorialData data)
    {
        this.data = data;
        conditions = [.. data._TutorialConditionSettings.Select(static setting => new TutorialCondition(setting))];
        finishConditions = [.. data._TutorialFinishConditionSettings.Select(static setting => new TutorialFinishCondition(setting))];
        actions = [.. data._TutorialActionSettings.Select(static (setting, id) => new TutorialAction(id, setting))];
    }

    public TutorialID Id => data._tutorialID;

    public bool NeedEndExecute => data._needEndExecute;

    public bool HasFinishCondition => data._hasFinishCondition;

    public bool IsFinishConditionMet => finishConditions.TrueForAll(static condition => condition.CheckCondition());

    /// <summary>The step on show.</summary>
    public int Step { get; private set; }

    public bool IsOver => Step >= actions.Count;

    public bool CanStart(StartGameTutorialEvent e) => conditions.TrueForAll(condition => condition.CheckCondition(e));

    public void Begin()
    {
        Step = 0;
        actions.FirstOrDefault()?.ExecuteAction();
    }

    /// <returns>False: the step on show waits for something else.</returns>
    public bool ExecuteTutorial(GameTutorialEvent e)
    {
        if (!actions[Step].OnTutorialEvent(e))
            return false;
        Step++;
        if (!IsOver)
            actions[Step].ExecuteAction();
        return true;
    }
}
