/// <summary>
/// Ways to a place of a chapter, for <see cref="StoryDirector.FastCompleteByMD5"/>: the blocks that must be entered, each choice with the
/// option to take, and last the node to stop at.
/// </summary>
internal static class ChapterRoutes
{
    /// <summary>To a line of the script, or to the node before it when nothing begins there. Empty when the line lies behind the block.</summary>
    public static List<LineComponent> To(int line, LineGroup? group)
    {
        var route = new List<LineComponent>();
        if (line <= 0 || group is null || group.LineChildrenLogic is not { Count: > 0 } children
            || (children[^1].TextLineCount < line && !Spans(children[^1], line)))
            return route;
        var next = children[0];
        foreach (var child in children)
        {
            if (child.TextLineCount == line)
            {
                route.Add(child);
                return route;
            }
            if (child.TextLineCount < line)
                next = child;
        }
        route.Add(next);
        if (next is LineGroupChoice or LineGroupAppearanceChoice or LineGroupCondition)
        {
            if (((LineGroup)next).LineChildrenLogic.OfType<LineGroup>().FirstOrDefault(option => Spans(option, line)) is not { } option)
                return route;
            route.Add(option);
            next = option;
        }
        if (next is LineGroup inner)
            route.AddRange(To(line, inner));
        return route;
    }

    /// <summary>A piece of an insert group is read where the chapter first opens it, not where it stands.</summary>
    public static List<LineComponent> ThroughOpening(List<LineComponent> route) =>
        route is [LineGroupInsert pieces, LIneGroupInsertOption piece, .. var inside] && ANTLRManager.GetRootLineGroupStory() is { } story
        && story.AllNodes.OfType<LineOpenInsert>().FirstOrDefault(line => line.ChoiceName == piece.ChoiceName && !pieces.AllNodes.Contains(line)) is { } opening
            ? [.. To(opening.TextLineCount, story), .. inside]
            : route;

    /// <summary>The choices that stand directly in the story.</summary>
    public static List<LineGroupChoice> MainChoices() => [.. ANTLRManager.GetRootLineGroupStory()?.LineChildrenLogic.OfType<LineGroupChoice>() ?? []];

    /// <summary>To the choice before (-1) or after (1) the node. Null when the chapter has none, empty without a node.</summary>
    public static List<LineComponent>? ToMainChoice(LineComponent? current, int direction, List<LineGroupChoice> choices)
    {
        if (current is null)
            return [];
        if (choices.Count == 0)
            return null;
        var index = Math.Max(0, choices.FindLastIndex(choice => choice.TextLineCount <= current.TextLineCount));
        if (direction >= 0)
            index = Math.Min(index + 1, choices.Count - 1);
        else if (current.TextLineCount <= LastLineOf(choices[index]))
            index = Math.Max(index - 1, 0);
        return [choices[index]];
    }

    private static bool Spans(LineComponent node, int line) =>
        node is LineGroup { LineChildren: { Count: > 0 } inside } && inside[0].TextLineCount <= line && LastLineOf(node) >= line;

    private static int LastLineOf(LineComponent node) => node is LineGroup { LineChildren: { Count: > 0 } inside } ? LastLineOf(inside[^1]) : node.TextLineCount;
}
