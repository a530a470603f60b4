using Quorvel;

/// <summary>
/// Keeps the reading bar up to date. Dialogue, games and blocks that stand directly in the story count one each, however long a block is.
/// </summary>
public sealed class StoryProgress
{
    /// <summary>For each node of the story: how many count, up to and with it.</summary>
    private readonly int[] counts = [];

    private int curProgressCount;

    public StoryProgress(LineGroup root)
    {
        if (root.LineChildren.FirstOrDefault() is not LineGroupStory story)
        {
            LogUtil.Error("[Script] 可能有没有关闭的 *Start - *End, 也可能是*RemoveLetter拼写");
            return;
        }
        counts = new int[story.LineChildren.Count];
        var count = 0;
        for (var i = 0; i < counts.Length; i++)
            counts[i] = count += ShouldCountTowardsStoryProgress(story.LineChildren[i]) ? 1 : 0;
        HUD?.SetProgressBarMaxValue(count);
    }

    private static StoryHUDManager? HUD => StoryDisplayManager.Instance.UIManager is { } ui && ui.Alive() ? ui.HUDManager : null;

    /// <param name="position">Among the nodes that stand directly in the story.</param>
    public void CheckProgress(int position)
    {
        if (position >= counts.Length || counts[position] == curProgressCount)
            return;
        curProgressCount = counts[position];
        HUD?.SetProgress(curProgressCount);
    }

    /// <summary>The lowest first.</summary>
    public static List<int> GetListOfPointers(Stack<int> stack) => [.. stack.Reverse()];

    /// <summary>The lowest first.</summary>
    public static List<List<LineComponent>> GetListOfLineLists(Stack<List<LineComponent>> stack) => [.. stack.Reverse()];

    public static bool ShouldCountTowardsStoryProgress(LineComponent? line) => line is LineGroup or LineDialogue or LinePlayMiniGame;
}
