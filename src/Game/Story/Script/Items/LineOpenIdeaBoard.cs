/// <summary>"*OpenIdeaBoard (UnlockWhen photo_PlayEnd)": the reader looks at the idea board.</summary>
public sealed class LineOpenIdeaBoard : TracelessLine
{
    /// <summary>
    /// Stays at its default when the statement has no condition or its moment can't be read, and
    /// the board opens with that value.
    /// </summary>
    private UnlockWhenType unlockWhen;
    private string conditionParam = "";
    /// <summary>
    /// Tells a missing condition from one that was written, so that ToString leaves out the
    /// parentheses.
    /// </summary>
    private bool hasCondition;

    public override LineType Type => LineType.OpenIdeaBoard;

    public override void Init(FabletGrammar.LineContext node)
    {
        base.Init(node);
        var parameters = ANTLRUtility.ReadParams(((FabletGrammar.Lopen_IdeaBoardContext)node).open_IdeaBoard_params());
        hasCondition = parameters.TryGetValue(CommandConstants.UNLOCKWHEN, out var value);
        if (!hasCondition)
            return;
        // Ids of items may hold a "_" themselves.
        var end = value!.LastIndexOf('_');
        // "old_photo_PlayEnd" has its last "_" at 9, which gives "old_photo" here and "PlayEnd"
        // below. Without a "_" the index is -1: Math.Max makes this an empty string instead of a
        // failing range, and the whole value is read as the moment.
        conditionParam = value[..Math.Max(end, 0)];
        if (ANTLRUtility.ReadName<UnlockWhenType>(value[(end + 1)..]) is { } type)
            unlockWhen = type;
        else
            ScriptFaults.Report(this, $"[LineOpenIdeaBoard] {value} is illegal",
                $"\"{value}\" tells no moment. Write the item and when, as in \"UnlockWhen photo_PlayEnd\".");
    }

    /// <summary>The board ends the line, when the reader closes it.</summary>
    public override void Execute() =>
        DisplayManager.UIManager.DisplayIdeaBoard(shouldEndExecute: true, unlockWhen, conditionParam, openFormStory: true);

    public override string ToString() =>
        "*" + CommandConstants.OPEN_IDEABOARD
        + (hasCondition ? $" ({CommandConstants.UNLOCKWHEN} {conditionParam}_{unlockWhen})" : "");
}
