using Fablet.Grammar;
using MessagePack;
using Server.Models;

namespace Quorvel.Loading;

/// <summary>
/// Makes ready what the first seconds need and any thread can do, while the window opens: readers of save files and scripts cost a good part
/// of the start when they are used for the first time.
/// </summary>
public static class HeadStart
{
    private const string Script = "*Start\n*Scene (Time 1) quay\nNarrator: Rain.\nAnna(smile): Yes?\n#Tag_a\n*StartChoice\nMC: What?\n#Choice_a\nA. This\nB. That (Cost Diamond 1)\nA\nAnna: Oh.\n*EndChoice\n*Finish";

    public static void Take()
    {
        Task.Run(static () => ScriptChecker.Check(Script));
        Task.Run(static () =>
        {
            MessagePackInitialize.Initialize();
            Practise(new PlayerModel { SimpleStoryModule = new StoryModule { StoryBriefs = { ["S"] = new BriefStoryData() } } });
            Practise(new DetailStoryData { Chapters = { [1] = new ChapterData() } });
        });
    }

    private static void Practise<T>(T document) => MessagePackSerializer.Deserialize<T>(MessagePackSerializer.Serialize(document));
}
