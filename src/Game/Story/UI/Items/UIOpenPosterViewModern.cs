/// <summary>A character's poster. Ends the line when it is closed.</summary>
public abstract class UIOpenPosterViewModern : StoryAnimBase
{
    public LineOpenPoster? _LinePoster { get; set; }
}
