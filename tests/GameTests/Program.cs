using Fablet.GameTests;
using Fablet.GameTests.Server;
using Xunit.MicrosoftTestingPlatform;
using Xunit.Runner.InProc.SystemConsole;

// One of the tests starts this program again, to kill it.
if (args is ["--read", var folder])
    TirelessReader.Read(folder);
return args.Contains("--server")
    ? await TestPlatformTestFramework.RunAsync(args, SelfRegisteredExtensions.AddSelfRegisteredExtensions)
    : await ConsoleRunner.Run(args);
