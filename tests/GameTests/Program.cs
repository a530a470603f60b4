using System.Globalization;
using Fablet.GameTests;
using Xunit.MicrosoftTestingPlatform;
using Xunit.Runner.InProc.SystemConsole;

// As the game does: the tests say the same in every country.
CultureInfo.DefaultThreadCurrentCulture = CultureInfo.CurrentCulture = CultureInfo.InvariantCulture;

// Some tests start this program again, to kill it.
if (args is ["--read", var folder])
    TirelessReader.Read(folder);
if (args is ["--download", var target, var host, var region, var path, var md5, var size])
    DownloadTests.DownloadForever(target, host, region, path, md5, long.Parse(size));
return args.Contains("--server")
    ? await TestPlatformTestFramework.RunAsync(args, SelfRegisteredExtensions.AddSelfRegisteredExtensions)
    : await ConsoleRunner.Run(args);
