using Antlr4.Runtime;
using Antlr4.Runtime.Misc;

/// <summary>
/// One statement of a script. Passes at once unless its class does more. A class reads its parts in <see cref="Init"/> from its own form
/// of the grammar and writes them back in the two <c>ToString</c> forms; <see cref="ANTLRVisitor"/> knows which form makes which class.
/// Statements that open or close a block are <see cref="IStartEnd"/>.
/// </summary>
public abstract class Line : LineComponent
{
    public LineLocalization Localization { get; } = new();

    private ICharStream? script;
    private Interval place;
    private string? translatedText;

    /// <summary>What the reader sees, fixed at the first read.</summary>
    public override string Text
    {
        get => translatedText ??= GetTranslateContent();
        set => base.Text = value;
    }

    public override void FastComplete() { }

    public override void Execute() => Interpreter.EndExecute();

    /// <summary>Reads the statement. Classes call this first, then read their own parts.</summary>
    public virtual void Init(FabletGrammar.LineContext node)
    {
        (TextLineCount, TextColumn) = (node.Start.Line, node.Start.Column + 1);
        (script, place) = (node.Start.InputStream, new Interval(node.Start.StartIndex, node.Stop.StopIndex));
    }

    /// <summary>The whole statement as it stands in the script.</summary>
    protected string Written => script?.GetText(place) ?? "";

    /// <summary>The statement without blanks, unless its class has texts to translate.</summary>
    protected virtual string GetTranslateContent() => Written.Replace(" ", "").Replace("\t", "");

    /// <summary>A text in the reader's language.</summary>
    protected static string Translate(string text) => text == "" ? "" : StoryUtility.GetStoryDialog(text);

    /// <summary>The short form, with key ids in place of texts. Statements without texts answer the argument.</summary>
    public virtual string ToString(string keyID) => keyID;
}

/// <summary>A statement after which the screen looks as before: nothing comes to stay, nothing and nobody goes.</summary>
public abstract class TracelessLine : Line
{
    public override void LeaveOnScreen(FastCompleteResourceCache screen) { }
}

/// <summary>A statement that opens or closes a block.</summary>
public interface IStartEnd
{
    bool IsStart();

    /// <summary>Closes the innermost open block, of whatever kind.</summary>
    bool IsEnd();

    LineGroup CreateLineGroup();
}

/// <summary>A statement that opens or closes a block, told by its word.</summary>
/// <param name="start">Opens the block.</param>
/// <param name="end">Closes it.</param>
public abstract class LineStartEnd(string start, string end) : TracelessLine, IStartEnd
{
    /// <summary>The word of this statement, read by its class.</summary>
    protected string command = "";

    public bool IsStart() => command == start;

    public bool IsEnd() => command == end;

    public abstract LineGroup CreateLineGroup();

    public override string ToString() => "*" + command;
}

/// <summary>A statement that carries a tag.</summary>
public interface ILineTagged
{
    string? Tag { get; set; }

    string TagType { get; }
}
