/// <summary>"*AddComment Anna (Like 12): How lovely!"</summary>
public sealed class LineAddComment : FeedLine
{
    public const string COMMENT_MESSAGE_KEY_PREFIX = "COMMENT_MESSAGE";
    public const string COMMENT_DISPLAY_NAME_KEY_PREFIX = "COMMENT_DISPLAYNAME";

    public override LineType Type => LineType.AddComment;

    protected override string MessagePrefix => COMMENT_MESSAGE_KEY_PREFIX;

    protected override string DisplayNamePrefix => COMMENT_DISPLAY_NAME_KEY_PREFIX;

    public override void Init(FabletGrammar.LineContext node)
    {
        base.Init(node);
        var comment = (FabletGrammar.Ladd_commentContext)node;
        Read(comment.add_comment().GetText(), comment.name().GetText(), comment.add_comment_params(), comment.dialogue().GetText());
    }

    public override void Execute() => DisplayManager.DisplayComment(this);

    public override void PrepareResource() => DisplayManager.InstantDisplayComment(this);

    protected override void ReadParams()
    {
        base.ReadParams();
        ReadCounts();
    }
}
