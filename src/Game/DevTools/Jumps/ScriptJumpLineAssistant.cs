/// <summary>Where an interpreter stands, as a pile of blocks with the position in each.</summary>
public sealed class ScriptJumpLineAssistant
{
    /// <summary>As if the story had run up to one of the nodes that stand directly in it.</summary>
    /// <param name="lineNum">Among these nodes, counted from 0.</param>
    public void RefreshScriptStacks(Stack<List<LineComponent>> stackLineList, Stack<int> stackPointer, int lineNum)
    {
        stackLineList.Clear();
        stackPointer.Clear();
        if (ANTLRManager.GetRootLineGroupStory() is not { } story)
            return;
        stackLineList.Push([story]);
        stackPointer.Push(0);
        stackLineList.Push([.. story.LineChildren]);
        stackPointer.Push(lineNum);
    }

    /// <summary>From the outermost block inwards.</summary>
    public List<int> GetListOfPointers(Stack<int> stack) => StoryProgress.GetListOfPointers(stack);

    /// <summary>Which of the nodes that stand directly in the story is running.</summary>
    public int GetCurrentIndexInJumpLineMenu(IEnumerable<int> enumerator) => enumerator.Reverse().Skip(1).FirstOrDefault();
}
