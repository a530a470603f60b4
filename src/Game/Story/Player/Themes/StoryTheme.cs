/*
 * Builds the name of a box from a base, chosen by the kind of scene and the way of talking, and a
 * letter for the speaker's side. The public methods choose the base and pass it to GetBoxName or
 * GetChoiceName, which both ask GetSide for the letter. A position without a side is logged and
 * gives null, so callers must be ready for that. The methods are virtual so that a theme can
 * replace one without the others.
 */
using Quorvel;

/// <summary>Names the widgets that a dialogue line appears in. The theme's own name is the folder of its templates.</summary>
public class StoryTheme
{
    /// <summary>
    /// This name and the tutorial one are used whole; the other widget names here are bases that
    /// need L, R or M behind them.
    /// </summary>
    public const string UINARRATOR = "UINarrator";
    public const string UITUTORIALDIALOG = "UITutorialDialog";
    public const string UIDIALOG = "UIDialog";
    public const string UIMAINCHOICE = "UIMainChoice";
    public const string UITIMINGCHOICE = "UITimingChoice";
    public const string LEFT = "L";
    public const string RIGHT = "R";
    public const string MIDDLE = "M";
    public const string SHOUT = "UIShout";
    public const string PHONECALLDIALOG = "UIPhoneCallDialog";
    public const string PHONECALLSHOUT = "UIPhoneCallShout";
    public const string TVDIALOG = "UITVDialog";
    public const string TVSHOUT = "UITVShout";

    /// <summary>Null for a speaker who stands nowhere, as in the others.</summary>
    public virtual string? GetDialogueBoxName(LineDialogue line) =>
        GetBoxName(line, line.TalkingMode == CommandConstants.SHOUT ? SHOUT : UIDIALOG, LEFT);

    /// <summary>Thoughts are not heard on the telephone: they have the usual box.</summary>
    public virtual string? GetPhoneCallDialogueBoxName(LineDialogue line) => GetBoxName(line, line.TalkingMode switch
    {
        CommandConstants.SHOUT => PHONECALLSHOUT,
        CommandConstants.THINK => UIDIALOG,
        _ => PHONECALLDIALOG,
    }, LEFT);

    /// <summary>
    /// The only kind of box where a speaker in the centre gets M: "UITVDialogM". The others put
    /// that speaker on the left.
    /// </summary>
    public virtual string? GetTVDialogueBoxName(LineDialogue line) =>
        GetBoxName(line, line.TalkingMode == CommandConstants.SHOUT ? TVSHOUT : TVDIALOG, MIDDLE);

    public virtual string? GetMainChoiceName(LineDialogue line) => GetChoiceName(line, UIMAINCHOICE);

    /// <summary>
    /// Without a prompt there is no speaker to take a side from, so the result is
    /// "UITimingChoiceM". With one, the centre counts as left and M does not occur.
    /// </summary>
    public virtual string? GetTimingChoiceName(LineDialogue? line) => line is null ? UITIMINGCHOICE + MIDDLE : GetChoiceName(line, UITIMINGCHOICE);

    /// <summary>
    /// Narrator and tutorial are tested first, so for them the position does not matter and no
    /// error is logged.
    /// </summary>
    private static string? GetBoxName(LineDialogue line, string name, string center)
    {
        if (line.IsNarrator)
            return UINARRATOR;
        if (line.IsTutorial)
            return UITUTORIALDIALOG;
        if (GetSide(line.EnterPosition, center) is { } side)
            return name + side;
        LogUtil.Error("Incorrect Enter Position. Must be Left or Right");
        return null;
    }

    /// <summary>
    /// Has no case for narrator or tutorial: even their lines need a valid position here.
    /// </summary>
    private static string? GetChoiceName(LineDialogue line, string name)
    {
        if (GetSide(line.EnterPosition, LEFT) is { } side)
            return name + side;
        LogUtil.Error($"Invalid EnterPosition : {line.EnterPosition}");
        return null;
    }

    /// <summary>
    /// The caller decides what the centre means: with LEFT passed in, Center and Left give the same
    /// letter.
    /// </summary>
    private static string? GetSide(DialoguePosition position, string center) => position switch
    {
        DialoguePosition.Left => LEFT,
        DialoguePosition.Center => center,
        DialoguePosition.Right => RIGHT,
        _ => null,
    };
}
