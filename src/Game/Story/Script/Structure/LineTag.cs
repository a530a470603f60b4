/// <summary>"#Choice_D001_door": a place in the chapter. A reader returns to the last one when the script has changed.</summary>
public sealed class LineTag : TracelessLine, ILineTagged
{
    public override LineType Type => LineType.Tag;

    public string? Tag { get; set; }

    public string TagType => "Choice";

    public override void Init(FabletGrammar.LineContext node)
    {
        base.Init(node);
        Tag = ((FabletGrammar.LtagContext)node).tag().GetText();
    }

    public override void Execute()
    {
        Director.SDM.SaveLastPositionTag(Tag);
        StoryUtility.TrackTagEvent(Tag);
        if (Tag!.StartsWith("Tag_", StringComparison.OrdinalIgnoreCase))
            StoryUtility.TrackEventStoryScriptTag(this);
        EndExecute();
    }

    public override string ToString() => "#" + Tag;
}
