namespace Quorvel.Tutorial;

public enum TutorialID { Inventory1, Inventory2, IdeaBoard1, IdeaBoard2, IdeaBoard3, IdeaBoard4, Test = 20 }

public enum TutorialConditionEnum
{
    /// <summary>The tutorial that is asked for isn't finished.</summary>
    NeverExecute,

    /// <summary>The tutorial that is named isn't finished.</summary>
    TutorialNotFinish,
}

public enum TutorialFinishConditionEnum { TutorialFinish }

public enum TutorialActionEnum
{
    HighInventoryStep,
    OpenTutorialView,
    HighLightObj,
    CloseTutorialView,
    ShowTutorialDialog,
    WaitForClick = 20,
    WaitForDialogOver,
    WaitForSeconds,
    CheckIdeaBoard,
    OpenInvisibleMask,
    CloseInvisibleMask,
}

public enum HighLightType { None, Inventory, InventoryItem, IdeaBoard, IdeaBoardItem }

/// <summary>What the tutorials are made of.</summary>
public sealed class TutorialSettings : EngineObject
{
    /// <summary>False: there are no tutorials.</summary>
    [Field] public bool _enable;

    [Field] public List<TutorialData> _TutorialSettingData = [];
}

public sealed class TutorialData
{
    [Field] public TutorialID _tutorialID;
    [Field] public bool _enable;

    /// <summary>The story's line ends with the tutorial. If not, one of the steps ends the line.</summary>
    [Field] public bool _needEndExecute;

    /// <summary>The tutorial comes again until all of these conditions hold.</summary>
    [Field] public bool _hasFinishCondition;

    [Field] public List<TutorialFinishConditionSetting> _TutorialFinishConditionSettings = [];
    [Field] public List<TutorialConditionSetting> _TutorialConditionSettings = [];
    [Field] public List<TutorialActionSetting> _TutorialActionSettings = [];
}

public sealed class TutorialConditionSetting
{
    [Field] public TutorialConditionEnum _tutorialCondition;
    [Field] public List<string> _params = [];
}

public sealed class TutorialFinishConditionSetting
{
    [Field] public TutorialFinishConditionEnum _tutorialCondition;
    [Field] public List<string> _params = [];
}

public sealed class TutorialActionSetting
{
    [Field] public TutorialActionEnum _tutorialAction;
    [Field] public List<string> _params = [];
}
