/// <summary>
/// Inherits all box names; StoryThemeFactory compares the requested theme with "Modern".
/// </summary>
public sealed class ThemeModern : StoryTheme
{
    public override string ToString() => "Modern";
}
