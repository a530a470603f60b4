using Fablet.Fuzz;

// "dotnet run -c Release --project tools/Fuzz -- 60" damages everything that is read from outside for a minute and reads it.
// A second number repeats the run that began with it. Ends with 1 at the first finding.
var seconds = args.Length > 0 ? int.Parse(args[0]) : 60;
var seed = args.Length > 1 ? int.Parse(args[1]) : Environment.TickCount;
return Fuzzer.Run([.. ProtocolTargets.All, .. PushTargets.All], seconds, seed);
