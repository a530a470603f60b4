/// <summary>"*If (Courage >= 3)", "*Elseif (...)", "*Else" and "*Endif".</summary>
public sealed class LineIf : TracelessLine, IStartEnd
{
    public override LineType Type => LineType.If;

    public string Command { get; private set; } = "";

    /// <summary>With a blank between its words. Null or empty is always met.</summary>
    public string? Condition { get; private set; }

    public bool IsElse => Command == CommandConstants.ELSE;

    public override void Init(FabletGrammar.LineContext node)
    {
        base.Init(node);
        var statement = (FabletGrammar.Lif_statementContext)node;
        // "ElseIf" and "EndIf" are written as well.
        Command = statement.ifstatement().GetText() switch
        {
            "ElseIf" => CommandConstants.ELSEIF,
            "EndIf" => CommandConstants.ENDIF,
            var command => command,
        };
        if (statement.condition() is { } condition)
            Condition = ANTLRUtility.AddSpacesToPredicate(condition.predicate());
        var decides = Command is CommandConstants.IF or CommandConstants.ELSEIF;
        if (decides && string.IsNullOrEmpty(Condition))
            ScriptFaults.Warn(this, $"[Script] {this} has no condition", $"The condition is missing, as in \"*{Command} (Courage >= 3)\".");
        else if (!decides && !string.IsNullOrEmpty(Condition))
            ScriptFaults.Warn(this, $"[Script] {this} can't have a condition",
                $"\"*{Command}\" asks for nothing. A branch with a condition begins with \"*{CommandConstants.ELSEIF}\".");
    }

    public bool IsStart() => Command == CommandConstants.IF;

    public bool IsEnd() => Command == CommandConstants.ENDIF;

    public LineGroup CreateLineGroup() => new LineGroupIf(this) { LineIfs = { this } };

    public override string ToString() => string.IsNullOrEmpty(Condition) ? "*" + Command : $"*{Command} ({Condition})";
}
