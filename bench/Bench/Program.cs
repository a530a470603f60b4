using Fablet.Bench;

// "dotnet run -c Release --project bench/Bench -- grammar" measures the subjects named, and all without a name.
// It ends with 1 when a figure is over its limit.
var subjects = typeof(ISubject).Assembly.GetTypes()
    .Where(type => type.IsClass && type.IsAssignableTo(typeof(ISubject)))
    .Select(type => (ISubject)Activator.CreateInstance(type)!)
    .OrderBy(subject => subject.Name)
    .ToList();

var unknown = args.Where(name => subjects.All(subject => subject.Name != name)).ToList();
if (unknown.Count > 0)
{
    Console.Error.WriteLine($"There is no subject {string.Join(", ", unknown)}. Known: {string.Join(", ", subjects.Select(subject => subject.Name))}");
    return 2;
}

var slow = 0;
foreach (var subject in subjects.Where(subject => args.Length == 0 || args.Contains(subject.Name)))
    foreach (var figure in subject.Measure())
    {
        var over = figure.Value > figure.Limit;
        slow += over ? 1 : 0;
        Console.WriteLine(FormattableString.Invariant(
            $"{subject.Name,-12} {figure.What,-52} {figure.Value,10:0.00} of {figure.Limit,8:0.##} {figure.Unit}{(over ? "  OVER" : "")}"));
    }
return slow == 0 ? 0 : 1;
