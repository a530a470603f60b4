/// <summary>Cuts what follows the options of a block into the route of each option.</summary>
internal static class RouteBuilder
{
    /// <param name="start">The child at which the first route begins.</param>
    /// <param name="what">What the routes belong to, for messages: "Options" or "Conditions".</param>
    /// <param name="inAnyOrder">"A" may stand below other routes.</param>
    public static List<LineGroupRoute> Build(List<LineComponent> children, int start, List<LineOption> options, string what, bool inAnyOrder = false)
    {
        if (options.Count == 0)
            throw new InvalidOperationException("This block has no options.");

        // The first route exists before any child is read, so there is a last route to add to from
        // the start.
        var routes = new List<LineGroupRoute> { new(options[0]) };
        foreach (var child in children.Skip(start))
        {
            // In free order a letter begins a route only if the current one has lines and no route
            // has that letter yet. Otherwise any letter but "A" does, since the first route is
            // already open.
            if (inAnyOrder ? routes[^1].LineChildren.Count > 0 && BeginsOtherRoute(child, routes) : BeginsNextRoute(child))
            {
                // The number of routes so far is also the index of the next option: with one
                // route, options[1] follows.
                if (routes.Count < options.Count)
                    routes.Add(new LineGroupRoute(options[routes.Count]));
                else
                    ReportSurplus(child, what, options.Count, routes.Count);
            }
            // The letter itself goes in as the first line of its route, where OrganizeGroup looks
            // for it. A surplus letter lands in the last route.
            routes[^1].AddComponent(child);
        }
        // Happens when the first child is already "B". With one route only, an empty one is left
        // to OrganizeGroup, which throws.
        if (routes[0].LineChildren.Count == 0 && routes.Count > 1)
        {
            ScriptFaults.Warn(routes[1].LineChildren[0], $"[Script] {what}: the first route is missing", WrongRoute(options[0], routes[1].LineChildren[0]));
            throw new InvalidOperationException(LineGroupRoute.Missing);
        }
        // Has to run before CheckLetters, because it sets the letters that are compared there.
        foreach (var route in routes)
            route.OrganizeGroup();
        CheckLetters(routes, options, what);
        return routes;
    }

    /// <summary>Routes belong to the options by their order, so one that is missing or there twice moves all that follow.</summary>
    public static void CheckLetters(List<LineGroupRoute> routes, List<LineOption> options, string what)
    {
        // A twin is an option whose letter is found first at another option: in A, B, B it is the
        // second B. The routes are then not compared, as the letter no longer names one option.
        if (options.Find(option => options.Find(other => other.ChoiceLetter == option.ChoiceLetter) != option) is { } twin)
        {
            ScriptFaults.Warn(twin, $"[Script] {what}: there are two options {twin.ChoiceLetter}",
                $"There is an option {twin.ChoiceLetter} already. Each has a letter of its own, from A on.");
            return;
        }
        // Gives -1 when every route has the letter of its option.
        var wrong = routes.Index().FirstOrDefault(route => route.Item.ChoiceLetter != options[route.Index].ChoiceLetter, (-1, null!)).Index;
        if (wrong >= 0)
            ScriptFaults.Warn(routes[wrong].LineChildren[0], $"[Script] {what}: route {routes[wrong].ChoiceLetter} stands at option {options[wrong].ChoiceLetter}",
                WrongRoute(options[wrong], routes[wrong].LineChildren[0]));
        else if (routes.Count < options.Count)
            ScriptFaults.Warn(options[routes.Count], $"[Script] {what}: option {options[routes.Count].ChoiceLetter} has no route",
                $"Option {options[routes.Count].ChoiceLetter} has no route: its letter, alone on a line, with the lines that follow from it.");
    }

    private static bool BeginsOtherRoute(LineComponent child, List<LineGroupRoute> routes)
    {
        if (child is not LineChoiceLetter letter)
            return false;
        // Reading the first child relies on Build, which asks only when the last route has lines.
        if (!routes.Exists(route => route.LineChildren[0] is LineChoiceLetter earlier && earlier.ChoiceLetter == letter.ChoiceLetter))
            return true;
        // A letter that comes a second time opens nothing and stays as a line in the current
        // route.
        letter.TellIdle();
        return false;
    }

    private static string WrongRoute(LineOption option, LineComponent letter) =>
        $"Here belongs the route of option {option.ChoiceLetter}, not of {((LineChoiceLetter)letter).ChoiceLetter}. Each option has one route, in the same order.";

    public static bool BeginsNextRoute(LineComponent child) =>
        child is LineChoiceLetter { ChoiceLetter: { } letter } && CommandConstants.BCDEFGHIJ.Contains(letter);

    /// <summary>Lines without an option of their own run at the end of the last route.</summary>
    public static void ReportSurplus(LineComponent letter, string what, int options, int routes) =>
        ScriptFaults.Report(letter, $"{what} is not match Routes! {what} count {options} | OptionCount {routes}",
            $"No option leads here: there are only {options}. These lines are read at the end of the route before.");
}
