using Fablet.PushTests;
using Fablet.PushTests.Outbox;
using Fablet.PushTests.Preference;
using Xunit.MicrosoftTestingPlatform;
using Xunit.Runner.InProc.SystemConsole;

// Some tests start this program again, to have two of them work side by side.
if (args is ["--drain", var folder])
    return await TwoProcessesTests.Drain(folder);
if (args is ["--take-events", var game, var run])
    return KillTests.TakeEvents(game, run);

return args.Contains("--server")
    ? await TestPlatformTestFramework.RunAsync(args, SelfRegisteredExtensions.AddSelfRegisteredExtensions)
    : await ConsoleRunner.Run(args);
