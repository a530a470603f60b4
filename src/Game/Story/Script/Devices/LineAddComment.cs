/// <summary>"*AddComment Anna (Like 12): How lovely!"</summary>
public sealed class LineAddComment : FeedLine
{
    public override LineType Type => LineType.AddComment;

    protected override string MessagePrefix => "COMMENT_MESSAGE";

    protected override string DisplayNamePrefix => "COMMENT_DISPLAYNAME";

    public override void Init(FabletGrammar.LineContext node)
    {
        base.Init(node);
        var comment = (FabletGrammar.Ladd_commentContext)node;
        Read(comment.add_comment().GetText(), comment.name().GetText(), comment.add_comment_params()?.GetText(), comment.dialogue().GetText());
    }

    public override void Execute() => DisplayManager.DisplayComment(this);

    public override void PrepareResource() => DisplayManager.InstantDisplayComment(this);

    protected override void ReadParams()
    {
        base.ReadParams();
        ReadCounts();
    }
}
