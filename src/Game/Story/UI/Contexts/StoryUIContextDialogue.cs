/*
 * Runs boxed dialogue and the choices that go with it. DisplayDialogue reuses the open box or
 * schedules OpenDialogBox after a delay, and CheckCloseCurrentDialogue decides beforehand whether
 * the box may stay. DisplayChoice tries the views for things first, then a main choice view that
 * is kept by template name. Where a box or main choice is missing or fails to set up, GoOnAtTap
 * takes over, so that the story can still move.
 */
using Quorvel;

/// <summary>
/// For modes that show dialogue in boxes and choices below them, as plain reading does. A box stays for the next line of the same speaker in
/// the same mode. What can't be shown leaves a tap that takes the story on.
/// </summary>
public abstract partial class StoryUIContextDialogue : StoryUIContextBase
{
    /// <summary>
    /// Keyed by the template name that the theme asked for. A kept view may have been destroyed
    /// since, so lookups check Alive.
    /// </summary>
    private readonly Dictionary<string, UIMainChoiceBase> mainChoices = [];
    /// <summary>
    /// The pending delayed opening. CloseCurDialogue kills it, or a box could come up for a line
    /// that was already put away.
    /// </summary>
    private Tween? opening;

    /// <summary>The box that shows or last showed dialogue.</summary>
    protected UIDialogBox? curDialogBox;

    /// <summary>
    /// Decides whether the box is reused. The reference can't tell, because curDialogBox stays set
    /// after closing; DisplayDialogue relies on a true flag meaning that there is a box.
    /// </summary>
    protected bool curDialogBoxIsOpen;

    protected static ScriptInterpreter Interpreter => StoryDirector.Instance.ScriptInterpreter;

    /// <summary>Names the mode in reports of boxes that failed; null in plain reading, whose reports tell more.</summary>
    protected virtual string? ReportName => null;

    /// <summary>Where the main choices stand.</summary>
    protected virtual SceneObject? ChoiceLayer => UIDialogue;

    public override Tween OnEnter(LineComponent line)
    {
        curDialogBoxIsOpen = false;
        return new Sequence();
    }

    public override Tween OnExit()
    {
        ResetDialogFlow();
        return new Sequence();
    }

    public override void OnInstantEnter(LineComponent line) => curDialogBoxIsOpen = false;

    public override void OnInstantExit() => ResetDialogFlow();

    public override void CheckCloseCurrentDialogue(LineDialogue ld)
    {
        // Compares with lineDialogue, so it must run before DisplayDialogue overwrites that with
        // the new line. Two normal lines of one speaker share a box; if the second is a shout, the
        // box closes although speaker and mode may match.
        if (!IsSameMode(ld) || !IsSamePerson(ld) || IsShout(ld))
            CloseCurDialogue();
    }

    public override void CloseCurDialogue()
    {
        opening?.Kill();
        if (curDialogBox.Alive())
            curDialogBox.Close();
        curDialogBoxIsOpen = false;
    }

    public override void ResetDialogFlow()
    {
        lineDialogue = prevLineDialogue = null;
        CloseCurDialogue();
        // A chapter may begin anew in the middle of a choice.
        foreach (var choice in mainChoices.Values)
            if (choice.Alive() && choice.Object.ActiveSelf)
                choice.PostClose();
    }

    public override UIDialogBox? GetDialogBox(LineDialogue ld) => UIManager.GetDialogBox(ld);

    public override void DisplayDialogue(LineDialogue ld)
    {
        base.DisplayDialogue(ld);
        if (curDialogBoxIsOpen)
        {
            prevLineDialogue = ld;
            // No delay and no new Init here: the open box only adapts to the line.
            curDialogBox!.ChangeVerticalSize(ld);
        }
        else if (UIDialogue is { } layer && layer.Alive())
            opening = Tweens.Call(DelayBefore(ld), () => OpenDialogBox(ld)).For(layer);
        else
            GoOnAtTap(() => Interpreter.EndDialog(ld));
    }

    public override void DisplayChoice(LineGroupChoice lgc)
    {
        base.DisplayChoice(lgc);
        if (!DisplayThings(lgc))
            DisplayMainChoice(lgc);
    }

    protected override void OnDestroy()
    {
        foreach (var choice in mainChoices.Values)
            choice.Object.Destroy();
        DestroyThings();
    }

    protected virtual void DisplayMainChoice(LineGroupChoice lgc)
    {
        if (GetMainChoice(lgc) is { } view)
            try
            {
                // Only a successful Init returns. After a fault the view is closed and control
                // falls through to the tap, as it does when no view was found.
                view.Init(lgc);
                return;
            }
            catch (Exception fault)
            {
                CrashlyticsUtility.LogHandledException($"[ChoiceInit] line={lgc.TextLineCount} tag={lgc.Tag}", fault);
                view.PostClose();
            }
        GoOnAtTap(lgc.PickUnseen);
    }

    protected void SetPrevCurDialogItems(LineDialogue ld) => (prevLineDialogue, lineDialogue) = (lineDialogue, ld);

    protected bool IsSameMode(LineDialogue ld) => lineDialogue?.TalkingMode == ld.TalkingMode;

    protected bool IsSamePerson(LineDialogue ld) => lineDialogue?.IDName == ld.IDName;

    protected static bool IsShout(LineDialogue ld) => ld.TalkingMode == CommandConstants.SHOUT;

    protected virtual float DelayBefore(LineDialogue ld)
    {
        var settings = DialogBoxSettings.Current;
        // The first match wins: a centred line takes the narrator delay even if a post action is
        // pending.
        return ld.IsCenterDialogue ? settings.NarratorDelayUIDuration
            : Interpreter.CacheLineManager.HasPostAction ? settings.AfterZoomDelayUIDuration
            : settings.NonNarratorDelayUIDuration;
    }

    private void OpenDialogBox(LineDialogue ld)
    {
        SetPrevCurDialogItems(ld);
        // stage names the step in progress for the report. If box.Init throws, it reads "Init",
        // the box is closed and the open flag isn't set, so the next line opens a box afresh
        // instead of resizing this one.
        var (stage, box) = ("GetDialogBox", (UIDialogBox?)null);
        try
        {
            box = GetDialogBox(ld) ?? throw new InvalidOperationException("There is no box for this line.");
            curDialogBox = box;
            stage = "Init";
            box.Init(ld, isRefresh: true);
            stage = "Open";
            box.Open();
            curDialogBoxIsOpen = true;
        }
        catch (Exception fault)
        {
            ReportDialogueInitException(ld, box, stage, fault);
            box?.Close();
            GoOnAtTap(() => Interpreter.EndDialog(ld));
        }
    }

    private void ReportDialogueInitException(LineDialogue ld, UIDialogBox? box, string stage, Exception fault) => CrashlyticsUtility.LogHandledException(
        ReportName is { } mode ? $"[DlgInit] ctx={mode} stage={stage} line={ld.TextLineCount} speaker={ld.IDName}"
        : $"[DlgInit] stage={stage} line={ld.TextLineCount} speaker={ld.IDName} emotion={ld.Emotion} mode={ld.TalkingMode} pos={ld.EnterPosition} "
        + $"display={ld.DisplayName} | box={box?.Name ?? "null"} pages={box?.DialogStringCount ?? -1} "
        + $"maxLine={box?.MAX_LINE_COUNT ?? -1} boxOpen={curDialogBoxIsOpen} | screen={Screen.Width}x{Screen.Height} dpi={Screen.Dpi:F0}", fault);

    /// <summary>Made at the first use of its side, then kept.</summary>
    protected virtual UIMainChoiceBase? GetMainChoice(LineGroupChoice lgc)
    {
        // Null sends DisplayMainChoice to its tap fallback: without a prompt line, a living layer
        // or a name from the theme, nothing can be placed.
        if (lgc.PromptLine is not { } prompt || ChoiceLayer is not { } layer || !layer.Alive() || Theme.GetMainChoiceName(prompt) is not { } name)
            return null;
        if (mainChoices.TryGetValue(name, out var known) && known.Alive())
            return known;
        // On the wrong side is better than nowhere.
        var made = Make(name) ?? Make(name[..^1] + (name[^1] == 'L' ? 'R' : 'L'));
        // Stored under the requested name even if the other side's template was loaded. If a name
        // ending in L fails and its R twin loads, the next request for the L name finds that view
        // without loading again.
        if (made is not null)
            mainChoices[name] = made;
        return made;

        UIMainChoiceBase? Make(string template) => UIManager.LoadThemed<UIMainChoiceBase>(template, layer);
    }

    /// <summary>Without a screen there is nobody to tap.</summary>
    protected static void GoOnAtTap(Action goOn)
    {
        // goOn then runs at once, inside the caller's own call, so callers do this as their last
        // step.
        if (!UIManager.ScreenBtn.Alive())
        {
            goOn();
            return;
        }
        UIManager.ScreenBtn.Register(goOn);
        UIManager.ScreenBtn.ToggleActive(true);
    }
}
