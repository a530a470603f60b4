using Quorvel;
using Quorvel.UserData;

/// <summary>Brings a writer to a chapter as a reader would come there, who took the first option of every choice before.</summary>
internal static class EarlierChapters
{
    /// <summary>Forgets all that was read of the story, and reads it up to the chapter without a screen, in no time. It must be loaded.</summary>
    /// <param name="scriptVersion">The one that the reader began with; null: the newest.</param>
    public static void Read(string storyCode, int chapterIndex, int? scriptVersion)
    {
        var director = StoryDirector.Instance;
        PlayerDataManager.Instance.CreateNewStory(storyCode);
        if (scriptVersion is { } version)
            PlayerDataManager.Instance.GetStoryBrief(storyCode)!.CurScriptVersion = version;
        var display = new SceneObject(nameof(EarlierChapters)).Add<TextStoryDisplay>();
        for (var index = 1; ; index++)
        {
            director.SDM.InitCurStoryChapter(storyCode, index);
            director.SDM.SetCurChapterIndex(index);
            director.SwitchChapter(storyCode);
            DataEntityManager.Instance.SwitchChapter(storyCode, index, director.ScriptVersion);
            if (index >= chapterIndex)
                break;
            if (ResourcesAsset.Load<TextAsset>(ResourcesRoute.StoryMinScript(storyCode, index, director.ScriptVersion)) is not { } script)
                continue;
            director.RunChapter(script.Text);
            if (!director.IsEnding())
                LogUtil.Error($"[EarlierChapters] {storyCode}.{index} stops before its end: what it gives later is missing.");
        }
        display.Object.DestroyNow();
    }
}
