using System.Text;
using Antlr4.Runtime;
using Antlr4.Runtime.Tree;

/// <summary>What all nodes of a parsed script share. The compiler asks each of them for its text, most of them for a single word.</summary>
public class ScriptNode : ParserRuleContext
{
    [ThreadStatic]
    private static StringBuilder? shared;

    public ScriptNode()
    {
    }

    public ScriptNode(ParserRuleContext parent, int invokingStateNumber) : base(parent, invokingStateNumber)
    {
    }

    /// <summary>The text without the blanks between its words.</summary>
    public override string GetText()
    {
        if (ChildCount == 0)
            return "";
        if (ChildCount == 1)
            return GetChild(0).GetText();
        var text = shared ??= new StringBuilder();
        text.Clear();
        Append(this, text);
        return text.ToString();
    }

    private static void Append(IParseTree node, StringBuilder text)
    {
        if (node is not ScriptNode)
        {
            text.Append(node.GetText());
            return;
        }
        for (var i = 0; i < node.ChildCount; i++)
            Append(node.GetChild(i), text);
    }
}
