/// <summary>"*AddIdeaBoardItem photo #clue_photo".</summary>
public sealed class LineAddIdeaBoardItem : StoryItemLine
{
    public override LineType Type => LineType.AddIdeaBoardItem;

    public override string TagType => "AddIdeaBoardItem";

    protected override StoryBottomMenuItem MenuItem => StoryBottomMenuItem.IdeaBoard;

    public override void Init(FabletGrammar.LineContext node)
    {
        base.Init(node);
        var item = (FabletGrammar.Ladd_IdeaBoardItemContext)node;
        Read(item.itemname().GetText(), item.progress()?.GetText(), item.tag().GetText(), defaultProgress: 1, "AddIdeaBoard");
    }

    public override string ToString() => Progress == 1 ? $"*{TagType} {ItemName} #{Tag}" : base.ToString();
}
