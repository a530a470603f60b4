using Fablet.Engine;
using Microsoft.AspNetCore.Http;
using Quorvel.Assets;
using Quorvel.CoreUtil;

namespace Fablet.GameTests;

/// <summary>Files get lost and disks have faults: nobody may be left before a screen on which nothing happens.</summary>
public sealed class MissingContentTests
{
    private static readonly string[] Folders = ["Scenes/", "Settings/", "UI/Widgets/Stories/", "Config/LocalizationS001/"];

    [Fact]
    public void WithoutAnyOfItsPartsAChapterGoesOnOrTheGameSaysWhyNot()
    {
        var manifest = AssetManifest.Read(File.ReadAllBytes(Path.Combine(ProjectFolder.PackagedContent, BasePack.ManifestPath)));
        var parts = manifest.Bundles.Select(static bundle => bundle.path).Where(static path => !path.Contains("$cards"))
            .Concat(manifest.Assets.Select(static asset => asset.path).Where(static path => Array.Exists(Folders, path.StartsWith)));
        Assert.All(parts, static part =>
        {
            using var game = new GameRun(without: part);
            game.Server.Obstacle = http => ServeWithout(part, http);
            game.ReadUntil(() => GameRun.IsTold || game.Reader.HasNothingToRead || StoryDirector.Instance.IsEnding());
            Assert.DoesNotContain(game.World.Lines, static line => line.Level == LogLevel.Exception);
        });
    }

    /// <summary>Otherwise it would only be fetched again.</summary>
    private static async Task<bool> ServeWithout(string part, HttpContext http)
    {
        if (!http.Request.Path.Value!.Contains("/AssetManifest."))
            return false;
        var manifest = ZipUtil.GZipDecompress(File.ReadAllBytes(ProjectFolder.ServedContent + http.Request.Path));
        await http.Response.Body.WriteAsync(ZipUtil.GZipCompress(GameRun.Remove(part, manifest)));
        return true;
    }
}
