using Quorvel;

public static class StoryThemeFactory
{
    /// <summary>There is one theme; another name is reported.</summary>
    public static StoryTheme MakeStoryTheme(string theme)
    {
        var made = new ThemeModern();
        if (theme != made.ToString())
            LogUtil.Error("[Excels Config] Theme not found");
        return made;
    }
}
