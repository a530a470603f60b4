using System.Collections;
using System.Diagnostics.CodeAnalysis;
using Quorvel;
using Quorvel.Config.Remote;
using Quorvel.History;
using Quorvel.MiniGame;
using Quorvel.Record;
using Quorvel.Scene;
using Quorvel.UserData;

/// <summary>Knows which story and chapter is being read, and owns what runs it. Lives as long as the program.</summary>
public sealed partial class StoryDirector : Singleton<StoryDirector>
{
    private readonly MiniGameMain miniGames = new();
    private StoryRunState runState;
    private LineGroupInsert? insertGroup;

    static StoryDirector() => SimpleSingletons.Add(static () =>
    {
        if (IsInstanceExist)
            Instance.SDM.Close();
    }, isOfPlayer: true);

    public EnterStorySource EnterStorySource { get; set; }

    public StoryEnterAnalyticsContext EnterStoryAnalyticsContext { get; set; } = StoryEnterAnalyticsContext.Empty;

    public ScriptInterpreter ScriptInterpreter { get; set; } = new();

    public OptionIndexRecorder OptionIndexRecorder { get; private set; } = new();

    /// <summary>Decides the conditions of the line that runs.</summary>
    public AttributeRecorder AttrRecorder { get; } = new();

    public string StoryCode { get; set; } = "";

    /// <summary>Counted from 1.</summary>
    public int ChapterIndex { get; set; } = 1;

    /// <summary>0 = the script without a version.</summary>
    public int ScriptVersion { get; set; }

    /// <summary>Null for a story without one.</summary>
    public StoryConfig? StoryConfig { get; set; }

    public ChapterConfig? ChapterConfig { get; set; }

    /// <summary>The tag of the choice on offer, else empty.</summary>
    public string CurChoiceID { get; set; } = "";

    /// <summary>The chapter was never begun.</summary>
    public bool CurChapterIsNew { get; set; }

    public bool IsAutoPlay { get; private set; }

    /// <summary>For developers: a script that is read in place of a chapter's own, as its writer keeps it.</summary>
    public (string Text, string StoryCode, int ChapterIndex)? CheatTestScript { get; private set; }

    public bool CheatScriptTest => CheatTestScript is not null;

    public string CheatStoryCode => CheatTestScript?.StoryCode ?? "";

    public int CheatChapterIndex => CheatTestScript?.ChapterIndex ?? 0;

    /// <summary>The chapter that has just ended was never read to its end before.</summary>
    public bool HasFinishedNewChapter { get; private set; }

    /// <summary>What the reader has reached in this story.</summary>
    public PlayerStoryDataManager SDM { get; } = new();

    public bool IsCheatFastCompleting => ScriptInterpreter.IsCheatFastCompleting;

    /// <summary>Selects a story, at the chapter where its reader stands.</summary>
    public void SwitchChapter(string storyCode)
    {
        StoryCode = storyCode;
        EnterStoryAnalyticsContext = StoryEnterAnalyticsContext.Empty;
        var (player, catalogue) = (PlayerDataManager.Instance, GameConfigManager.Instance);
        var brief = player.GetStoryBrief(storyCode);
        ChapterIndex = brief?.CurChapterIndex ?? 1;
        ScriptVersion = catalogue.GetChapterScriptVersion(storyCode, ChapterIndex,
            brief?.CurScriptVersion ?? catalogue.GetStoryData(storyCode)?.LatestScriptVersion ?? 0);
        CurChapterIsNew = player.IsNewChapter(storyCode, ChapterIndex);
        LoadStoryConfig();
        CrashlyticsUtility.SetGameChapter(ChapterIndex);
    }

    /// <summary>Starts the selected chapter in the story scene. The reader's progress must be selected, too.</summary>
    public void InitStory()
    {
        _ = HistoryManager.Instance;
        StoryRecordManager.Instance.Clear();
        LoadStoryConfig();
        var tried = CheatTestScript is { } test && (test.StoryCode, test.ChapterIndex) == (StoryCode, ChapterIndex) ? test.Text : null;
        // A script as its writer keeps it has its texts in itself.
        DataEntityManager.Instance.EnableDebugStory(tried is not null);
        if (ResourcesAsset.Load<TextAsset>(ResourcesRoute.StoryMinScript(StoryCode, ChapterIndex, ScriptVersion)) is not { Bytes.Length: > 0 } script)
        {
            LeaveUnreadable();
            return;
        }
        var audio = AurivoxAudioManager.Instance;
        audio.LoadStoryBanks(StoryCode, ChapterIndex);
        audio.PostStoryBGMPlay(StoryCode, ChapterIndex);
        audio.ChangeStoryBGMState(StoryCode, ChapterIndex, "None");
        CustomDebugControl.SetLogPre(script.Name);
        RunChapter(tried ?? script.Text);
        StoryUtility.TrackEventStoryChapterProgress();
        StoryScene.SceneCamera?.Object.SetActive(true);
    }

    /// <summary>There is nothing to read: the reader must not sit before an empty screen.</summary>
    public void LeaveUnreadable()
    {
        LogUtil.Error($"[StoryDirector] Chapter {ChapterIndex} of {StoryCode} has no lines: back to the lobby");
        StartRoutine(Leave());

        IEnumerator Leave()
        {
            // The way into the story may not have ended yet.
            yield return Wait.While(static () => OrvaneSceneDirector.Instance.SceneIsLoading);
            SwitchSceneFromStory(ESceneType.Lobby, withLoadingView: false);
        }
    }

    /// <summary>Leaves the story. Whatever still plays there goes on to nothing.</summary>
    public void SwitchSceneFromStory(ESceneType type, bool withLoadingView)
    {
        StopReading();
        PlayerDataManager.Instance.Save();
        OrvaneSceneDirector.Instance.SwitchTo(type, withLoadingView);
    }

    /// <summary>Starts a chapter with this script, where its reader left it. The reader's progress must be selected.</summary>
    /// <param name="onLineStarted">Hears of every node that runs in front of the reader.</param>
    public void RunChapter(string script, Action<LineComponent>? onLineStarted = null)
    {
        BeginReading();
        StoryDisplayManager.Instance.Init();
        OptionIndexRecorder = new OptionIndexRecorder();
        ScriptInterpreter = new ScriptInterpreter();
        ScriptInterpreter.LineStarted += onLineStarted;
        // Before the first line, whose conditions may ask for them.
        SDM.InitCurrentChapterAttributes(StoryCode, ChapterIndex);
        ScriptInterpreter.RunStory(script);
    }

    /// <summary>From the first line, with the progress of this reading forgotten.</summary>
    public void RestartChapter()
    {
        SDM.RestartChapter(StoryCode, ChapterIndex, isSave: true);
        SDM.InitCurrentChapterAttributes(StoryCode, ChapterIndex);
        ClearReading();
        ScriptInterpreter.JumpToLine(0);
    }

    /// <summary>Forgets this reading for a developer's jump. The reader's choices are kept to be taken again.</summary>
    public void ResetChapter()
    {
        SDM.ResetChapter(StoryCode, ChapterIndex, isSave: true);
        // From the view at the chapter's end, too, when the reader stands before the next one.
        SDM.SetCurChapterIndex(ChapterIndex);
        ClearReading();
        SDM.InitCurrentChapterAttributes(StoryCode, ChapterIndex);
    }

    public void SetCheatTestScript(string text, string storyCode, int chapterIndex) => CheatTestScript = (text, storyCode, chapterIndex);

    /// <param name="index">Among the nodes that stand directly in the story, counted from 0.</param>
    public void JumpToLine(int index)
    {
        miniGames.Clear();
        StoryDisplayManager.Instance.ResetAll();
        ScriptInterpreter.StopExecute();
        ScriptInterpreter.JumpToLine(index);
    }

    /// <summary>For developers: as if the reader had come there.</summary>
    /// <param name="index">Among the nodes that stand directly in the story, counted from 0.</param>
    public void FastJumpToLine(int index) => ScriptInterpreter.FastJumpToLine(index);

    /// <summary>For developers: to any node, as if the reader had come there.</summary>
    /// <param name="path">The blocks around the node, from the outermost on, with the routes to take in them; then the node itself.</param>
    public void FastCompleteByMD5(IReadOnlyList<LineComponent> path) => ScriptInterpreter.FastCompleteByMD5(path);

    /// <summary>Records the finished chapter and shows what follows it. Once a chapter.</summary>
    public void EndChapter()
    {
        if (runState == StoryRunState.End)
            return;
        runState = StoryRunState.End;
        var ended = ChapterIndex;
        // In one frame, so that they are saved together: the reader stands before the next chapter because this one is finished.
        SDM.IncrCurChapterIndex();
        HasFinishedNewChapter = PlayerDataManager.Instance.FinishChapter(StoryCode, ended);
        SDM.AddReadTimes();
        StoryDisplayManager.Instance.DisplayEndChapter(ended);
    }

    public bool IsEnding() => runState == StoryRunState.End;

    public void SetAutoPlaySwitch(bool isAutoPlay)
    {
        IsAutoPlay = isAutoPlay;
        TamberEventManager.Raise(new AutoPlaySwitchEvent(isAutoPlay));
    }

    public void SetRunStoryType(ScriptInterpreter.RunStoryType runType) => ScriptInterpreter.SetRunStoryType(runType);

    /// <summary>In a silent replay: the letter picked at this visit of the tag. When none is saved, the replay takes one.</summary>
    /// <param name="decide">Which letter; unless given, "A".</param>
    public string GetSavedChoice(string? choiceTag, Func<string>? decide = null) => OptionIndexRecorder.GetOptionAndAutoIncrease(choiceTag, decide);

    /// <summary>The same, but null when none is saved.</summary>
    public string? GetSavedChoiceDefaultNull(string? choiceTag) => OptionIndexRecorder.GetOptionDefaultNull(choiceTag);

    /// <summary>The letter that the reader picks, or that a condition decides, at this visit of the tag.</summary>
    public void SaveChoice(string? choiceTag, string letter) => OptionIndexRecorder.SetOption(choiceTag, letter);

    public void ClearOptionRecorder() => OptionIndexRecorder.Clear();

    /// <summary>Called for each game while the chapter is compiled.</summary>
    /// <returns>The id under which the game is played.</returns>
    public int AddMiniGame(string parseString, string? tag) => miniGames.AddMiniGame(parseString, tag);

    /// <summary>The game ends the run of the block.</summary>
    public void PlayMiniGame(LineGroupPlayMiniGame group)
    {
        miniGames.SetGroupMiniGame(group);
        miniGames.OnEnter(group.UniqueID);
    }

    /// <summary>A chapter has one; the first holds.</summary>
    /// <returns>False for a later one.</returns>
    public bool RegisterInsertGroup(LineGroupInsert group) => (insertGroup ??= group) == group;

    /// <summary>Called for each compiled chapter: the pieces of the one before are no longer its.</summary>
    public void ClearInsertGroup() => insertGroup = null;

    /// <summary>Runs a piece that the script holds ready; then the current line ends, as it does without such a piece.</summary>
    public void OpenInsertOption(string choiceName)
    {
        if (HasInsertGroup(choiceName))
            insertGroup.OpenInsertOption(choiceName);
        else
            ScriptInterpreter.EndExecute();
    }

    /// <summary>The same in a silent replay.</summary>
    public void InstantOpenInsertOption(string choiceName)
    {
        if (HasInsertGroup(choiceName))
            insertGroup.InstantOpenInsertOption(choiceName);
    }

    protected override void OnEnable() => this.Listen<OnSwitchSceneEvent>(OnSwitchGameScene);

    private void OnSwitchGameScene(OnSwitchSceneEvent change)
    {
        if (change._fromType != ESceneType.Story)
            return;
        // Not every way out leads through here: another language starts the game anew.
        StopReading();
        if (miniGames.IndexMiniGame is { } playing)
            miniGames.OnFastExit(playing.GameType);
        // The lobby may have news that waited for the end of the reading.
        if (change._toType == ESceneType.Lobby)
            Quorvel.Instruction.InstructionController.Instance.RequestServerInstruction();
    }

    /// <summary>Without its screen the story would read itself to the end.</summary>
    private void StopReading()
    {
        if (StoryDisplayManager.IsInstanceExist)
            StoryDisplayManager.Instance.KillAllTweens();
        ScriptInterpreter.StopExecute();
        ScriptInterpreter.Close();
    }

    /// <summary>Nothing of the reading before goes on: no conversation, and no lines that play by themselves.</summary>
    private void BeginReading()
    {
        runState = StoryRunState.Running;
        miniGames.Clear();
        IsAutoPlay = false;
        CurChoiceID = "";
        var conversations = WriteLetterManager.Instance;
        conversations.ClearCacheLetter();
        conversations.ClearCacheChat();
        conversations.ClearCacheSocialPlatform();
    }

    /// <summary>Nothing that was shown or remembered in this reading is left.</summary>
    private void ClearReading()
    {
        BeginReading();
        ScriptInterpreter.StopExecute();
        SetRunStoryType(ScriptInterpreter.RunStoryType.Normal);
        ClearOptionRecorder();
        StoryRecordManager.Instance.Clear();
        // Where the reading goes on it may not rain.
        AurivoxAudioManager.Instance.StopSounds();
        var display = StoryDisplayManager.Instance;
        display.MakeInstantContextTransitionToDefault();
        display.KillAllTweens();
        display.HideAllAnim();
        display.HideAllCG();
        display.HideAllEffect();
        display.HideVideoCall();
        display.DestoryWriteLetter();
        display.ResetAll();
        // The line that waited for a tap is gone.
        TamberEventManager.Raise(new PauseHandTapEvent());
        display.ClearCharacterStorage();
    }

    private void LoadStoryConfig()
    {
        // Null for a story that has not been downloaded yet.
        StoryConfig = ResourcesAsset.Find<StoryConfig>(ResourcesRoute.StoryConfig(StoryCode));
        ChapterConfig = StoryConfig?.GetChapterConfig(ChapterIndex);
    }

    [MemberNotNullWhen(true, nameof(insertGroup))]
    private bool HasInsertGroup(string choiceName)
    {
        if (insertGroup is not null)
            return true;
        ScriptFaults.ReportHere("Chapter has No InsertGroup, but you are calling", $"This chapter has no insert group to find \"{choiceName}\" in.");
        return false;
    }
}
