/// <summary>Presents a character's new look. Ends the line when the reader has seen it.</summary>
public abstract class UIShowAppearance : StoryAnimBase
{
    public abstract void Init(LineShowAppearance line);
}
