using System.Globalization;
using System.Numerics;
using Quorvel.Scene;
using Quorvel.UserData;

namespace Quorvel.MiniGame;

public enum SearchState { Search, Dialog, Analytics }

/// <summary>
/// The reader finds things in a room. Then, back in the story, people talk about them, and some can be looked at closely until all that
/// matter have been. Each step is saved under the tag of the game, so that a reader who left comes back to it.
/// </summary>
public sealed class SearchGame(int uniqueID, int gameSheet, string tag) : MiniGameNormal(uniqueID, gameSheet, GAEM_TYPE, tag)
{
    public const string GAEM_TYPE = "SearchGame";
    private const string SearchUI_Path = "UI/SearchGameUI";
    private const string IsDone = "1";

    private EntitySearchGame.Data data = new();
    private LineGroupPlayMiniGame? group;
    private LineGroupLoopDialog analysis = new();
    private LineGroupMiniGameDialog dialog = new();
    private SearchGameTrigger? trigger;
    private UISearchGame? view;
    private UISearchGameAnalytics? analysisView;
    private SearchGameData? found;

    public SearchState State { get; private set; }

    private static PlayerStoryDataManager Progress => StoryDirector.Instance.SDM;

    private string DialogTag => Tag + "_Dialog";

    public override void Init(LineGroupPlayMiniGame group)
    {
        this.group = group;
        if (DataEntityManager.Instance.GetSearchGameInfo(GameSheet) is { } row)
            data = row;
        else
            LogUtil.Error($"[SearchGame] There is no search game {GameSheet}");
        (analysis, dialog, State) = (group._LoopDialog, group._MiniDialog, SearchState.Search);
        group.AddPreExitGroup(OnPreExitGroup);
        analysis.AddCallBack(ExecuteAnalytics, EndGroupAnalytics, IsFinishAnalysisMajor);
    }

    public override bool CheckOver()
    {
        if (Progress.GetOption(Tag) == IsDone)
        {
            GoOn();
            return true;
        }
        // The record of a game begins with all its steps.
        IsFinishDialog();
        return false;
    }

    public override void OnEnter()
    {
        TamberEventManager.AddListener<OnSearchGameTutorialOver>(OnSearchGameTutorialOverEvent);
        var room = StoryDisplayManager.Instance.BGManager.GetSceneBack() ?? StoryScene.SceneParent;
        trigger = MiniGameLoader.LoadStory<SearchGameTrigger>(data.PrefabName, room);
        view = MiniGameLoader.LoadCommon<UISearchGame>(GameType, SearchUI_Path, MiniGameMain.RootUI);
        if (trigger is null || view is null || trigger.GetActiveCount() == 0)
        {
            // Nothing can be found here. What is said about the things is still worth reading.
            TamberEventManager.Raise(new MiniGameOverEvent(GameType));
            return;
        }
        // However close the story looked, the reader sees the whole room.
        var cameras = StoryDisplayManager.Instance.CamManager;
        cameras.Init();
        cameras.ResetCameraPos();
        if (trigger.CameraOffsetX != 0)
            cameras.MoveCameraPosition(trigger.CameraOffsetX / 100);
        trigger.Init(this);
        found = new SearchGameData(trigger.GetActiveCount());
        view.Init(CheckFull, trigger.GetItemBlackSprites());
        if (!PlayerDataManager.Instance.IsSearchGameTutorialOver())
            trigger.SetInTutorial(view.AddTutorial(trigger.GetFirstItemPos()));
        base.OnEnter();
    }

    /// <summary>A tap on a thing in the room.</summary>
    /// <param name="position">In the world.</param>
    /// <returns>False for one that isn't looked for yet, or was found before.</returns>
    public bool TryFindItem(int itemPoint, Vector3 position, Sprite? sprite)
    {
        if (view is null || found is null || !view.CanFind(itemPoint) || !found.FindItem(itemPoint))
            return false;
        // Before the way back begins: who leaves on it has still found everything.
        if (found.IsFull())
            Progress.SetOption(Tag, IsDone);
        view.OnFindItem(itemPoint, position, sprite);
        return true;
    }

    public bool CanFind(int itemPoint) => view?.CanFind(itemPoint) == true;

    public void CheckFull()
    {
        if (found?.IsFull() == true)
            TamberEventManager.Raise(new MiniGameOverEvent(GameType));
    }

    public override void OnExit()
    {
        Progress.SetOption(Tag, IsDone);
        ClearScene();
        GoOn();
    }

    public override void OnFastExit() => ClearScene();

    /// <summary>What follows the search is read in the story, but doesn't count as its lines: who returns comes back to the game.</summary>
    public void SwitchState(SearchState state)
    {
        State = state;
        if (state != SearchState.Search)
            StoryDirector.Instance.SetRunStoryType(ScriptInterpreter.RunStoryType.NoRecord);
    }

    public void StartDialog()
    {
        _ = int.TryParse(Progress.GetOption(DialogTag), CultureInfo.InvariantCulture, out var line);
        dialog.Execute(line, DialogTag, GoOn);
    }

    public void StartAnalytics()
    {
        StoryDisplayManager.Instance.MoveOutCurChar();
        if (!analysisView.Alive())
            analysisView = StoryDisplayManager.Instance.UIManager.LoadThemed<UISearchGameAnalytics>("UISearchGameAnalytics", UIStoryScene.UIInteractable);
        if (analysisView is null)
        {
            End();
            return;
        }
        analysisView.Init(analysis, data);
        analysis.SetRunType();
    }

    /// <summary>The reader comes back from one thing to choose the next.</summary>
    public void ExecuteAnalytics()
    {
        analysisView?.SetActive();
        analysisView?.RefreshView();
    }

    public void EndGroupAnalytics()
    {
        analysisView?.Close();
        End();
    }

    public bool IsFinishDialog()
    {
        if (dialog.LineChildren.Count == 0)
            return true;
        var line = Progress.GetOption(DialogTag);
        if (line.Length > 0)
            return !int.TryParse(line, CultureInfo.InvariantCulture, out var next) || next >= dialog.LineChildren.Count;
        Progress.SetOption(DialogTag, "0");
        return false;
    }

    public bool IsFinishAnalysisMajor() => IsFinishAnalysisMajor(data, analysis);

    /// <summary>All that matter have been looked at; those that the script doesn't have can't be.</summary>
    internal static bool IsFinishAnalysisMajor(EntitySearchGame.Data data, LineGroupLoopDialog analysis)
    {
        var finished = analysis.GetFinishOptions();
        return data.AnalysisMajor.TrueForAll(major => major > analysis.Options.Count || finished.Contains(major - 1));
    }

    /// <summary>Lines that the game had read are over.</summary>
    public void OnPreExitGroup()
    {
        if (State == SearchState.Dialog)
            dialog.PreExitGroup();
        else if (State == SearchState.Analytics)
            analysis.PreExitGroup();
    }

    /// <summary>To the first step after the search that is still open.</summary>
    private void GoOn()
    {
        var (isTalkOver, isAnalysisOver) = (IsFinishDialog(), IsFinishAnalysisMajor());
        // A script without things to look at may still have people talk.
        if (State == SearchState.Search && !isTalkOver && (!isAnalysisOver || data.AnalysisMajor.Count > 0))
        {
            SwitchState(SearchState.Dialog);
            StartDialog();
        }
        else if (isAnalysisOver)
            End();
        else
        {
            SwitchState(SearchState.Analytics);
            StartAnalytics();
        }
    }

    private void End()
    {
        State = SearchState.Search;
        StoryDirector.Instance.SetRunStoryType(ScriptInterpreter.RunStoryType.Normal);
        group?.EndExecute();
    }

    private void ClearScene()
    {
        TamberEventManager.RemoveListener<OnSearchGameTutorialOver>(OnSearchGameTutorialOverEvent);
        found?.Clear();
        trigger?.Object.Destroy();
        view?.Object.Destroy();
        (trigger, view, found) = (null, null, null);
        StoryDisplayManager.Instance.CamManager.ResetCameraPos();
    }

    private void OnSearchGameTutorialOverEvent(OnSearchGameTutorialOver _)
    {
        TamberEventManager.RemoveListener<OnSearchGameTutorialOver>(OnSearchGameTutorialOverEvent);
        if (!PlayerDataManager.Instance.IsSearchGameTutorialOver())
            return;
        trigger?.SetInTutorial(false);
        view?.RemoveTutorial();
    }
}
