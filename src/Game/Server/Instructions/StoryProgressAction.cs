using Quorvel.Config.Remote;
using Quorvel.UserData;

namespace Quorvel.Instruction;

public abstract class InstructionActionBase
{
    public virtual void Action(InstructionModel instruction) { }
}

/// <summary>Puts a reader to another place of a story.</summary>
public sealed class StoryProgressAction : InstructionActionBase
{
    private const string LogTag = nameof(StoryProgressAction);

    public override void Action(InstructionModel instruction)
    {
        if (instruction.Data is not MoveStoryProgressInstruction { StoryCode: { } code, ChapterIndex: var chapter, ChapterLine: var line })
            return;
        if (chapter < 1)
        {
            LogUtil.Error("{0} Chapter Error {1}", LogTag, chapter);
            return;
        }
        if (GameConfigManager.Instance.GetTotalUpdatedChapterCount(code) is var last && chapter > last)
        {
            LogUtil.Error("{0} Chapter Error {1}/Max:{2}", LogTag, chapter, last);
            return;
        }
        var player = PlayerDataManager.Instance;
        var isNew = player.GetStoryBrief(code) is null;
        if (isNew)
            player.InitStory(code);
        var brief = player.GetStoryBrief(code)!;
        var lines = brief.ChapterLineCounts;
        var (oldChapter, oldLine) = (brief.CurChapterIndex, lines.GetValueOrDefault(chapter));
        if (!isNew && lines.ContainsKey(chapter) && (oldChapter, oldLine) == (chapter, line))
        {
            LogUtil.Information("{0} No Change CurChapterIndex {1}Chapter Line {2}", LogTag, oldChapter, oldLine);
            return;
        }
        player.Move(brief, chapter, line);
        LogUtil.Information($"{LogTag} Change CurChapterIndex {oldChapter} To {chapter}Chapter Line {oldLine} To {line}");
    }
}
