using System.Globalization;

namespace Quorvel.Tutorial;

/// <summary>One step of a tutorial.</summary>
public interface IAction
{
    void Init(int actionId, TutorialActionSetting setting);

    void ExecuteAction();

    /// <summary>True when the step is done.</summary>
    bool OnTutorialEvent(GameTutorialEvent e);
}

/// <summary>A step at its place. It can also be told that it is done.</summary>
internal sealed class TutorialAction
{
    private readonly IAction action;
    private readonly int id;

    public TutorialAction(int id, TutorialActionSetting setting)
    {
        this.id = id;
        action = TutorialActions.Create(setting._tutorialAction);
        action.Init(id, setting);
    }

    public void ExecuteAction() => action.ExecuteAction();

    public bool OnTutorialEvent(GameTutorialEvent e) => e is ActionFinishGameTutorialEvent done && done._actionID == id || action.OnTutorialEvent(e);
}

/// <summary>Done as soon as it has run.</summary>
internal sealed class DirectAction(Action<TutorialActionSetting> execute) : IAction
{
    private TutorialActionSetting setting = null!;

    public void Init(int actionId, TutorialActionSetting setting) => this.setting = setting;

    public void ExecuteAction() => execute(setting);

    public bool OnTutorialEvent(GameTutorialEvent e) => true;
}

/// <summary>Done when something has happened, or, without an event to wait for, when it is told so.</summary>
internal sealed class WaitAction(TutorialEvent? awaited, Action<int, TutorialActionSetting>? execute = null) : IAction
{
    private TutorialActionSetting setting = null!;
    private int actionId;

    public void Init(int actionId, TutorialActionSetting setting) => (this.actionId, this.setting) = (actionId, setting);

    public void ExecuteAction() => execute?.Invoke(actionId, setting);

    public bool OnTutorialEvent(GameTutorialEvent e)
    {
        if (e._tutorialEvent != awaited)
            return false;
        e._tutorialEvent = TutorialEvent.None;
        return true;
    }
}

/// <summary>What the steps do.</summary>
internal static class TutorialActions
{
    private static StoryUIManager? Display => StoryDisplayManager.Instance.UIManager;

    public static IAction Create(TutorialActionEnum kind) => kind switch
    {
        TutorialActionEnum.HighInventoryStep => new DirectAction(static _ => Display?.OpenInventoryTutorial(TutorialParam._Param1, TutorialParam._Param2)),
        TutorialActionEnum.OpenTutorialView => new DirectAction(static _ => Open()),
        TutorialActionEnum.HighLightObj => new DirectAction(HighLight),
        TutorialActionEnum.CloseTutorialView => new DirectAction(static _ => TutorialParam._UITutorial?.EndTutorial()),
        TutorialActionEnum.ShowTutorialDialog => new DirectAction(static setting =>
            TutorialParam._UITutorial?.StartDialog(setting._params is [{ Length: > 0 } text, ..] ? text : TutorialParam._Param1)),
        TutorialActionEnum.WaitForClick => new WaitAction(TutorialEvent.ClickAction),
        TutorialActionEnum.WaitForDialogOver => new WaitAction(TutorialEvent.DialogOver),
        TutorialActionEnum.WaitForSeconds => new WaitAction(null, static (id, setting) =>
            TutorialUtility.ForceActionDone(id, float.TryParse(setting._params.FirstOrDefault(), CultureInfo.InvariantCulture, out var seconds) ? seconds : 0)),
        TutorialActionEnum.CheckIdeaBoard => new DirectAction(static _ =>
        {
            if (Display?.IsIdeaBoardShow() != true)
                TutorialManager.Instance.EndLine();
        }),
        TutorialActionEnum.OpenInvisibleMask => new DirectAction(static _ => TutorialParam._UITutorialInvisibleMask = Display?.OpenTutorialInvisibleMask()),
        TutorialActionEnum.CloseInvisibleMask => new DirectAction(static _ => TutorialParam._UITutorialInvisibleMask?.Close()),
        _ => Unknown(kind),
    };

    /// <summary>Without its view nobody could end the tutorial.</summary>
    private static void Open()
    {
        TutorialParam._UITutorial = Display?.OpenTutorialView();
        if (TutorialParam._UITutorial is null)
            TutorialManager.Instance.ForceFinishTutorial();
    }

    private static void HighLight(TutorialActionSetting setting)
    {
        if (!Enum.TryParse(setting._params.FirstOrDefault(), out HighLightType type) || type == HighLightType.None)
            LogUtil.Error("[TutorialAction] ActionHighLightObj Param format erroe");
        if (TutorialUtility.GetHighLightObj(type) is { } target && TutorialParam._UITutorial is { } view)
            view.StartTutorial(target);
        else
            TutorialManager.Instance.ForceFinishTutorial();
    }

    private static DirectAction Unknown(TutorialActionEnum kind)
    {
        LogUtil.Error("TutorialActionEnum Error : " + kind);
        return new DirectAction(static _ => { });
    }
}
