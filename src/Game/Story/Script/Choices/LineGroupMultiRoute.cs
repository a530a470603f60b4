/// <summary>The hidden step of a choice that runs the route of what was picked.</summary>
public sealed class LineGroupMultiRoute(LineComponent? parent = null) : TracelessGroup(parent)
{
    /// <summary>
    /// In the order of the options: the index of the picked one is the position here.
    /// </summary>
    private readonly List<LineGroupRoute> routes = [];

    public override LineType Type => LineType.GroupMultiRoute;

    public void AddRouteGroup(LineGroupRoute route) => routes.Add(route);

    public override void Execute()
    {
        // With nothing to feed, the step ends itself.
        if (routes.Count == 0)
            EndExecute();
        else
            Interpreter.FeedLinesAndExecute(TakePickedRoute().LineChildren);
    }

    public override void FastComplete()
    {
        if (routes.Count > 0)
            Interpreter.FeedLinesAndFastComplete(TakePickedRoute().LineChildren);
    }

    public override void FastCompleteWithOption(IReadOnlyList<object> param) => FastComplete();

    private LineGroupRoute TakePickedRoute()
    {
        var index = Interpreter.GetCacheOptionIndex();
        // An index outside the list falls back to the first route: with two routes, -1 and 2 both
        // give 0. Callers have checked that there is a route.
        return routes[index >= 0 && index < routes.Count ? index : 0];
    }
}
