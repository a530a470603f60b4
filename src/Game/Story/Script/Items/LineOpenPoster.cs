/// <summary>"*OpenPoster Anna gala": shows a poster of a character.</summary>
public sealed class LineOpenPoster : TracelessLine
{
    public override LineType Type => LineType.OpenPoster;

    public string CharName { get; private set; } = "";

    /// <summary>Null for the character's only poster.</summary>
    public string? FileName { get; private set; }

    public override void Init(FabletGrammar.LineContext node)
    {
        base.Init(node);
        var statement = (FabletGrammar.Lopen_posterContext)node;
        // The grammar takes both words for a name.
        var words = statement.name().WORD();
        CharName = words[0].GetText();
        FileName = statement.filename()?.GetText() ?? words.ElementAtOrDefault(1)?.GetText();
    }

    /// <summary>The view ends the line, when the reader closes it.</summary>
    public override void Execute() => DisplayManager.UIManager.OpenPosterView(this);

    public override string ToString() => $"*{CommandConstants.OPEN_POSTER} {CharName} {FileName}";
}
