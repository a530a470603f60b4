using Fablet.Engine;
using Microsoft.AspNetCore.Http;
using Quorvel.Assets;
using Quorvel.CoreUtil;
using Quorvel.Scene;
using Quorvel.UI;

namespace Fablet.GameTests;

/// <summary>Files get lost and disks have faults: nobody may be left before a screen on which nothing happens.</summary>
public sealed class MissingContentTests
{
    /// <summary>Without one of these there is nothing to read.</summary>
    private static readonly string[] Needed =
    [
        "_$scenes", "_$ui", "_$uipreload", "_$config$resourcelists001",
        "Scenes/LoadingScene", "Scenes/LobbyScene", "Scenes/StoryScene", "UI/Widgets/Stories/Common/ScreenBtn",
    ];

    private static readonly string[] Folders = ["Scenes/", "Settings/", "UI/Widgets/Stories/", "Config/LocalizationS001/"];

    public static TheoryData<string> NeededParts => [.. Needed];

    [Theory, MemberData(nameof(NeededParts))]
    public void WithoutWhatItNeedsTheGameSaysWhyItDoesNotGoOn(string part) =>
        Read([part], static () => Scenes.FindRoot("StartupNotice") is not null || WindowManager.Instance?.GetParent()?.GetInChildren<WarningDialog>() is not null);

    [Fact]
    public void WithoutItsLinesAChapterLeadsBackToTheLobby()
    {
        var hasOpened = false;
        Read(["_$stories$storyscripts$s001"], () => (hasOpened |= BaseOrvaneScene.CurrentSceneType == ESceneType.Story) && GameRun.IsInLobby);
    }

    /// <summary>An eighth of all other parts at a time, so that each is missed by others that are there.</summary>
    [Theory, InlineData(0), InlineData(1), InlineData(2), InlineData(3), InlineData(4), InlineData(5), InlineData(6), InlineData(7)]
    public void WithoutAllElseAChapterGoesOn(int share)
    {
        var manifest = AssetManifest.Read(File.ReadAllBytes(Path.Combine(ProjectFolder.PackagedContent, BasePack.ManifestPath)));
        var parts = manifest.Bundles.Select(static bundle => bundle.path).Where(static path => !path.Contains("$cards"))
            .Concat(manifest.Assets.Select(static asset => asset.path).Where(static path => Array.Exists(Folders, path.StartsWith)))
            .Except([.. Needed, "_$stories$storyscripts$s001"]).Where((_, index) => index % 8 == share);
        Read([.. parts], static () => StoryDirector.Instance.IsEnding());
    }

    private static void Read(string[] without, Func<bool> isOver)
    {
        using var game = new GameRun(without: without);
        game.Server.Obstacle = http => ServeWithout(without, http);
        game.ReadUntil(isOver);
        Assert.Empty(game.World.Lines.Where(static line => line.Level == LogLevel.Exception).Select(static line => line.Stack));
    }

    /// <summary>Otherwise it would only be fetched again.</summary>
    private static async Task<bool> ServeWithout(string[] parts, HttpContext http)
    {
        if (!http.Request.Path.Value!.Contains("/AssetManifest."))
            return false;
        var manifest = ZipUtil.GZipDecompress(File.ReadAllBytes(ProjectFolder.ServedContent + http.Request.Path));
        await http.Response.Body.WriteAsync(ZipUtil.GZipCompress(GameRun.Remove(parts, manifest)));
        return true;
    }
}
