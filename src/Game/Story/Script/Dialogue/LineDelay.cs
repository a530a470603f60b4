/// <summary>"*Delay 1.5".</summary>
public sealed class LineDelay : TracelessLine
{
    public override LineType Type => LineType.Delay;

    /// <summary>Seconds.</summary>
    public float Duration { get; set; }

    public override void Init(FabletGrammar.LineContext node)
    {
        base.Init(node);
        var seconds = ((FabletGrammar.LdelayContext)node).duration().GetText();
        if (ANTLRUtility.TryParseNumber(seconds, out var duration))
        {
            Duration = duration;
            return;
        }
        var fault = $"LineDelay.Init parse fail, s: {seconds}, textLineCount: {TextLineCount}, text: {Text}";
        ScriptFaults.Report(this, fault, $"\"{seconds}\" is no number of seconds.");
        CrashlyticsHelper.LogException(fault, "no stacktrace");
    }

    public override void Execute() => DisplayManager.Delay(this, EndExecute);

    public override string ToString() => $"*{CommandConstants.DELAY} {Duration}";
}
