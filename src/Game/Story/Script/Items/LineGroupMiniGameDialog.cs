using System.Globalization;

/// <summary>The lines that a mini-game has spoken one by one, from where the reader left off.</summary>
public sealed class LineGroupMiniGameDialog() : TracelessGroup(null)
{
    private int executeLine;
    private string dialogTag = "";
    private Action? onEndExecute;

    public override LineType Type => LineType.GroupPlayMiniGameDialog;

    /// <summary>The line stays a child of the mini-game's block.</summary>
    public void Add(LineComponent line) => LineChildren.Add(line);

    /// <summary>The game begins a dialog itself.</summary>
    public override void Execute() { }

    /// <param name="line">The first to speak, counted from 0.</param>
    /// <param name="dialogTag">The progress is saved under it.</param>
    /// <param name="endExecute">Called after the last line.</param>
    public void Execute(int line, string dialogTag, Action? endExecute)
    {
        (executeLine, this.dialogTag, onEndExecute) = (line, dialogTag, endExecute);
        ExecuteCurrentLine();
    }

    public override void PreExitGroup()
    {
        executeLine++;
        Director.SDM.SetOption(dialogTag, executeLine.ToString(CultureInfo.InvariantCulture));
        ExecuteCurrentLine();
    }

    private void ExecuteCurrentLine()
    {
        if (executeLine < LineChildren.Count)
            Interpreter.FeedLinesAndExecute([LineChildren[executeLine]]);
        else
            onEndExecute?.Invoke();
    }
}
