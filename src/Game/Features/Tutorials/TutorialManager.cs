using Quorvel.Scene;
using Quorvel.StoryUI;
using Quorvel.UserData;

namespace Quorvel.Tutorial;

/// <summary>
/// Runs the tutorials that stories ask for, one at a time. The line that asked ends exactly once: with the tutorial, by one of its steps, or at
/// once when nothing starts.
/// </summary>
public sealed class TutorialManager : SimpleSingleton<TutorialManager>
{
    private readonly Dictionary<TutorialID, TutorialItem> _AllTutorialDic = new(8);
    private readonly List<TutorialItem> _PendingTutorialList = new(8);

    private TutorialItem? _runningTutorial;

    /// <summary>The line that waits for the running tutorial.</summary>
    private LineComponent? waiting;

    private static ScriptInterpreter Interpreter => StoryDirector.Instance.ScriptInterpreter;

    public static bool IsTutorialFinished(TutorialID id) => PlayerDataManager.Instance.IsTutorialContains(id);

    public static void RaiseTutorialEvent(TutorialEvent tutorialEvent) => TamberEventManager.Raise(new GameTutorialEvent(tutorialEvent));

    /// <summary>Forgets the running tutorial without finishing it.</summary>
    public void ClearCurTutorial() => _runningTutorial = null;

    /// <summary>What the tutorial wanted to show isn't there: the story goes on.</summary>
    public void ForceFinishTutorial()
    {
        if (_runningTutorial is not { } running)
            return;
        End(running);
        EndLine();
    }

    public override void Destroy()
    {
        TamberEventManager.RemoveListener<StartGameTutorialEvent>(StartGameTutorial);
        TamberEventManager.RemoveListener<GameTutorialEvent>(GoOn);
        TamberEventManager.RemoveListener<OnSwitchSceneEvent>(OnSwitchScene);
        TamberEventManager.RemoveListener<IdeaBoardTutorialOverEvent>(OnBoardOpened);
        TutorialParam.Reset();
        base.Destroy();
    }

    /// <summary>Nothing happens when the story has gone on already.</summary>
    internal void EndLine()
    {
        var line = waiting;
        waiting = null;
        if (line is not null && StoryDisplayManager.Instance.UIManager.Alive() && Interpreter.CurLineComp == line)
            Interpreter.EndExecute();
    }

    protected override bool IsOfPlayer => true;

    protected override void Init()
    {
        TamberEventManager.AddListener<StartGameTutorialEvent>(StartGameTutorial);
        TamberEventManager.AddListener<GameTutorialEvent>(GoOn);
        TamberEventManager.AddListener<OnSwitchSceneEvent>(OnSwitchScene);
        TamberEventManager.AddListener<IdeaBoardTutorialOverEvent>(OnBoardOpened);
        if (ResourcesAsset.Load<TutorialSettings>("Tutorial/TutorialSettings") is not { _enable: true } settings)
            return;
        foreach (var data in settings._TutorialSettingData)
        {
            var item = _AllTutorialDic[data._tutorialID] = new TutorialItem(data);
            if (data._enable && !IsTutorialFinished(item.Id))
                _PendingTutorialList.Add(item);
        }
    }

    /// <summary>Its story is left, and the next one may have a tutorial, too.</summary>
    private void OnSwitchScene(OnSwitchSceneEvent _) => ClearCurTutorial();

    /// <summary>Its button lies bare while the words about it stand. Below the board nobody could follow them any more.</summary>
    private void OnBoardOpened(IdeaBoardTutorialOverEvent _)
    {
        if (_runningTutorial is { Id: TutorialID.IdeaBoard1 })
            ForceFinishTutorial();
    }

    private void StartGameTutorial(StartGameTutorialEvent e)
    {
        // Without a screen there is nothing to explain.
        if (_runningTutorial is null && StoryDisplayManager.Instance.UIManager.Alive())
            foreach (var item in _PendingTutorialList.Where(item => item.Id == e._startTutorial))
            {
                if (item.CanStart(e))
                {
                    waiting = Interpreter.CurLineComp;
                    OnTutorialStart(item);
                    return;
                }
                if (item is { HasFinishCondition: true, IsFinishConditionMet: true })
                {
                    PlayerDataManager.Instance.SetTutorial(item.Id);
                    TutorialParam.Reset();
                }
            }
        Interpreter.EndExecute();
    }

    private void OnTutorialStart(TutorialItem item)
    {
        _runningTutorial = item;
        item.Begin();
        RaiseTutorialEvent(TutorialEvent.None);
    }

    private void GoOn(GameTutorialEvent e)
    {
        // A step can end or forget the tutorial, or lead on by itself.
        while (_runningTutorial is { IsOver: false } running && running.ExecuteTutorial(e) && running == _runningTutorial)
            if (running.IsOver)
                OnTutorialFinish(running);
    }

    private void OnTutorialFinish(TutorialItem item)
    {
        End(item);
        if (item.NeedEndExecute)
            EndLine();
        if (item is { HasFinishCondition: true, IsFinishConditionMet: false })
            PlayerDataManager.Instance.DelTutorial(item.Id);
    }

    private void End(TutorialItem item)
    {
        _runningTutorial = null;
        PlayerDataManager.Instance.SetTutorial(item.Id);
        PlayerDataManager.Instance.UpdateDirtyFlag();
        TamberEventManager.Raise(new EndGameTutorialEvent());
        TutorialParam.Reset();
    }
}
