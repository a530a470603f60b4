using System.Text;
using System.Text.Json.Nodes;
using Fablet.Engine;
using Microsoft.AspNetCore.Http;
using Quorvel.Assets;
using Quorvel.CoreUtil;

namespace Fablet.GameTests;

/// <summary>What a content host serves after somebody has written one more text.</summary>
internal sealed class ChangedContent
{
    private const long Build = 4711;

    private readonly Dictionary<string, byte[]> files = [];

    /// <param name="host">The content without it.</param>
    public ChangedContent(string host, string path, string text)
    {
        const string index = "channels/gp/config/release/manifest.1.json", region = "channels/gp/res/Base";
        var regions = JsonNode.Parse(File.ReadAllText(Path.Combine(host, index)))!;
        var entry = regions["regions"]!.AsArray().Single(static item => (string)item!["name"]! == ManifestInfo.Base)!;
        var manifest = JsonNode.Parse(ZipUtil.GZipDecompress(File.ReadAllBytes(Path.Combine(host, region, $"AssetManifest.{entry["build"]}.json.gz"))))!;
        entry["build"] = Build;

        var bundle = BundleWriter.Write("_$news", [new BundleItem(AssetKind.Text, Path.GetFileName(path), "", Encoding.UTF8.GetBytes(text))], out var crc);
        var (md5, served) = (DigestUtility.MD5(bundle), SimpleEncryptUtil.Encrypt(bundle)!);
        manifest["Assets"]!.AsArray().Add(new JsonObject { ["path"] = path, ["bundle"] = manifest["Bundles"]!.AsArray().Count, ["isRef"] = false });
        manifest["Bundles"]!.AsArray().Add(new JsonObject
        {
            ["path"] = "_$news", ["region"] = ManifestInfo.Base, ["md5"] = md5, ["eMD5"] = DigestUtility.MD5(served),
            ["size"] = bundle.Length, ["eSize"] = served.Length, ["offset"] = 0, ["crc"] = crc, ["deps"] = new JsonArray(),
        });
        files[$"/{index}"] = Encoding.UTF8.GetBytes(regions.ToJsonString());
        files[$"/{region}/AssetManifest.{Build}.json.gz"] = ZipUtil.GZipCompress(Encoding.UTF8.GetBytes(manifest.ToJsonString()));
        files[$"/{region}/_$news_{md5}"] = served;
    }

    /// <summary>False for what is as it was.</summary>
    public async Task<bool> Serve(HttpContext http)
    {
        if (!files.TryGetValue(http.Request.Path.Value!, out var file))
            return false;
        await http.Response.Body.WriteAsync(file);
        return true;
    }
}
