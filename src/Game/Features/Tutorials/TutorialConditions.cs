namespace Quorvel.Tutorial;

/// <summary>Has to hold before a tutorial starts.</summary>
internal sealed class TutorialCondition(TutorialConditionSetting setting)
{
    public bool CheckCondition(StartGameTutorialEvent e) => !TutorialManager.IsTutorialFinished(
        setting._tutorialCondition == TutorialConditionEnum.NeverExecute ? e._startTutorial : TutorialUtility.GetTutorialID(setting._params));
}

/// <summary>Has to hold when a tutorial has ended: else it comes again.</summary>
internal sealed class TutorialFinishCondition(TutorialFinishConditionSetting setting)
{
    public bool CheckCondition() => TutorialManager.IsTutorialFinished(TutorialUtility.GetTutorialID(setting._params));
}
