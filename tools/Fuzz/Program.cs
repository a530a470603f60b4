using Fablet.Fuzz;

// "dotnet run -c Release --project tools/Fuzz -- 60" damages everything that is read from outside for a minute and reads it.
// A second number repeats the run that began with that number. A word behind it keeps to the targets that have the word in their names.
// Ends with 1 at the first finding.
var seconds = args.Length > 0 ? int.Parse(args[0]) : 60;
var seed = args.Length > 1 ? int.Parse(args[1]) : Environment.TickCount;
using var server = new ServerTargets();
IEnumerable<Target> all = [.. ProtocolTargets.All, .. PushTargets.All, .. ContentTargets.All, .. server.All];
return Fuzzer.Run([.. all.Where(target => args.Length < 3 || target.Name.Contains(args[2]))], seconds, seed);
