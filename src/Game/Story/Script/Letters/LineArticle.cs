/// <summary>"*AddArticle" to "*RemoveArticle": an article that the reader reads.</summary>
public sealed class LineArticle() : LineStartEnd(CommandConstants.ADD_ARTICLE, CommandConstants.REMOVE_ARTICLE)
{
    public override LineType Type => LineType.Article;

    public override void Init(FabletGrammar.LineContext node)
    {
        base.Init(node);
        // The end is one word with its "*".
        command = node is FabletGrammar.Ladd_articleContext start
            ? start.add_article().GetText().TrimEnd()
            : ((FabletGrammar.Lremove_articleContext)node).remove_article().GetText()[1..];
    }

    public override LineGroup CreateLineGroup() => new LineGroupArticle(this);
}
