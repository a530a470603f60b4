/// <summary>"#Choice_D001_door": a place in the chapter. A reader returns to the last one when the script has changed.</summary>
public sealed class LineTag : Line, ILineTagged
{
    public override LineType Type => LineType.Tag;

    public string? Tag { get; set; }

    public string TagType => "Choice";
}
