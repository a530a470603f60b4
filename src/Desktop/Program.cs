using System.Globalization;
using Fablet.Desktop;
using Fablet.Engine;
using Quorvel;
using Quorvel.Assets;
using Quorvel.Beaconry;
using Quorvel.CoreUtil;
using Quorvel.Loading;
using Quorvel.Purchasing;
using Quorvel.Scene;
using Quorvel.Translate;
using Quorvel.UserData;

CultureInfo.DefaultThreadCurrentCulture = CultureInfo.CurrentCulture = CultureInfo.InvariantCulture;
LogUtil.ResetThreadSafeLogging();

if (args.Contains("--help"))
{
    Console.WriteLine(LaunchOptions.Usage);
    return 0;
}
if (LaunchOptions.Parse(args, out var fault) is not { } options)
{
    Console.Error.WriteLine(fault);
    return 2;
}

if (options.Server is { } other)
    SaveFolder.MoveTo(other);
SingleGame? game = null;
while (true)
    try
    {
        game ??= SingleGame.Begin(options.Link);
        // When another game runs, it has opened all files already: they are in order.
        if (game is not null)
            SaveFolder.Check();
        break;
    }
    catch (Exception trouble) when (trouble is IOException or UnauthorizedAccessException)
    {
        // Some systems show neither long lines nor every character here.
        var advice = DiskUtil.IsDiskFull(trouble)
            ? $"There is no room left for your stories:\n{Storage.PersistentFolder}\nPlease free some space, then try again."
            : $"Fablet can't use the folder that keeps your stories:\n{Storage.PersistentFolder}\n{trouble.Message}\nPlease make it readable and writable, then try again.";
        if (!WindowHost.AskToTryAgain("Fablet can't open your saves", advice))
            return 1;
    }
if (game is null)
{
    // ./play always names the host's content, and a game with another server is alone in that server's folder.
    if (options with { Host = null, PushServer = null } == new LaunchOptions(Link: options.Link, Server: options.Server))
    {
        Console.Error.WriteLine("Fablet is open already; its window comes to the front.");
        return 0;
    }
    Console.Error.WriteLine("Fablet is open already, and options only count when it starts. Close its window, then enter the same again.");
    return 1;
}
using var only = game;
SaveFolder.Tidy();
_ = SingleGame.Listen();

Log.Written += static line =>
{
    if (line.Level >= LogLevel.Error)
        // The log files have the stacks of all faults.
        Console.Error.WriteLine(line.Level == LogLevel.Exception ? $"{line.Text}\n{line.Stack}" : line.Text);
};
DeviceAdverts.Supply = AdvertSupply.House;
if (options.Server is { } address)
{
    GameServerAddress.Current = AssetDownloader.BuiltInHost = address;
    GameServerAddress.IsShared = true;
    TalewispHost.ServerAddress = options.PushServer;
}
var server = options.Server is null ? LocalServices.Start(options.Host ?? Path.Combine(AppContext.BaseDirectory, "content"), options.IsDebug) : null;
// All that is made until a story is open fits in here: the collector needn't stop the start for it.
GC.TryStartNoGCRegion(48 << 20);
var exitCode = WindowHost.Run("Fablet", Start, options.Screenshot, options.Frames);
if (server is not null)
    await LocalServices.End(server);
return exitCode;

void Start()
{
    if (options.Link.Length > 0)
        AppLink.Open(options.Link);
    (StoryScene.TestStoryCode, StoryScene.TestStoryChapter, StoryScene.TestScriptVersion) = (options.Story, options.Chapter, options.Version);
    StoryScene.TestScript = options.Script is { } script ? File.ReadAllText(script) : null;
    if (options.Language is { } language)
    {
        UserDataManager.Instance.ChangeLanguageCode((int)language, isRefresh: false);
        TamberEventManager.AddListener<LoadLocalAssetFinishEvent>(TellMissingLanguage);
    }
    LauncherScene.Open();
    if (options.Read is { } folder)
        AutomaticRun.Begin(folder, options.Choices);
    _ = StartServices();
}

// Whoever translates looks at a language before players can choose it.
void TellMissingLanguage(LoadLocalAssetFinishEvent _)
{
    TamberEventManager.RemoveListener<LoadLocalAssetFinishEvent>(TellMissingLanguage);
    var fonts = FontSetting.Current;
    if (options.Language is { } language && !fonts.SupportLanguages.Contains(language))
        Console.Error.WriteLine($"Players can't choose {language} yet, only {string.Join(" or ", fonts.SupportLanguages)}. What has no {language} text shows in {fonts._defaultLanguageCode}.");
}

async Task StartServices()
{
    if (server is not null)
        await LocalServices.Join(server);
    // The first frame runs on the thread that starts the game. Push needs the one that stays.
    MainThread.Post(static () => MainThread.Post(TalewispHost.Create));
}
