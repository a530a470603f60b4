/// <summary>Cuts what follows the options of a block into the route of each option.</summary>
internal static class RouteBuilder
{
    /// <param name="start">The child at which the first route begins.</param>
    /// <param name="what">What the routes belong to, for messages: "Options" or "Conditions".</param>
    public static List<LineGroupRoute> Build(List<LineComponent> children, int start, List<LineOption> options, string what)
    {
        if (options.Count == 0)
            throw new InvalidOperationException("This block has no options.");

        var routes = new List<LineGroupRoute> { new(options[0]) };
        foreach (var child in children.Skip(start))
        {
            if (BeginsNextRoute(child))
            {
                if (routes.Count < options.Count)
                    routes.Add(new LineGroupRoute(options[routes.Count]));
                else
                    ReportSurplus(child, what, options.Count, routes.Count);
            }
            routes[^1].AddComponent(child);
        }
        foreach (var route in routes)
            route.OrganizeGroup();
        return routes;
    }

    public static bool BeginsNextRoute(LineComponent child) =>
        child is LineChoiceLetter { ChoiceLetter: { } letter } && CommandConstants.BCDEFGHIJ.Contains(letter);

    /// <summary>Lines without an option of their own run at the end of the last route.</summary>
    public static void ReportSurplus(LineComponent letter, string what, int options, int routes) =>
        ScriptFaults.Report(letter, $"{what} is not match Routes! {what} count {options} | OptionCount {routes}",
            $"No option leads here: there are only {options}. These lines are read at the end of the route before.");
}
