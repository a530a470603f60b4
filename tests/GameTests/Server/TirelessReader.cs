using Fablet.Engine;
using Quorvel.UserData;

namespace Fablet.GameTests;

/// <summary>Reads on and on in a process of its own, and picks an option at every line.</summary>
internal static class TirelessReader
{
    /// <summary>Writes the number of lines that must never be lost again. Does not return.</summary>
    public static void Read(string folder)
    {
        Storage.PersistentFolder = folder;
        var host = new HeadlessHost();
        GameWorld.KnowStories();
        GameWorld.LogIn();
        var story = StoryDirector.Instance.SDM;
        story.InitCurStoryChapter("D001", 1);
        while (true)
        {
            story.IncrExecuteLineCount();
            story.SetOption($"line {story.CurChapterLine}", "A");
            PlayerDataManager.Instance.SaveLocal();
            host.Step();
            if (story.CurChapterLine % 3 != 0)
                continue;
            LocalStorage.Flush();
            Console.WriteLine(story.CurChapterLine);
        }
    }
}
