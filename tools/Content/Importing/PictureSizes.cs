using System.Numerics;
using System.Text.RegularExpressions;
using Fablet.Engine;

namespace Fablet.Content;

/// <summary>Pictures that suit the screen in one size only: places and covers.</summary>
internal static partial class PictureSizes
{
    private static readonly Vector2 Place = new(1680, 2048), Cover = new(600, 800);

    public static void Check(IReadOnlyDictionary<string, List<Asset>> assets, Faults faults)
    {
        // Several places may show the same picture.
        var grounds = assets.Where(static asset => asset.Key.StartsWith("Scenes/"))
            .Select(static asset => Ground().Match(asset.Value[0].Source.Text).Groups[1].Value);
        foreach (var path in grounds.Distinct())
            if (Find(path) is var (place, size) && (size.X < Place.X || size.Y < Place.Y))
                faults.Add(place, 1, $"a place is {Place.X} × {Place.Y} large, or twice as wide. This one is {size.X} × {size.Y}.");
        foreach (var path in assets.Keys.Where(static path => path.Split('/') is ["Cards", "Normal", _]))
            if (Find(path) is var (cover, size) && size.X * Cover.Y != size.Y * Cover.X)
                faults.Add(cover, 1, $"a cover is {Cover.X} × {Cover.Y} large. This one is {size.X} × {size.Y}, and the lobby would cut it.");

        // What can't be drawn is told already, and has no pixels.
        (SourceFile Source, Vector2 Size)? Find(string path) =>
            assets.GetValueOrDefault(path)?.Find(static asset => asset.Kind == AssetKind.Picture) is { } picture
            && StoredPicture.Read(picture.Bytes) is { Strips.Count: > 0 } drawn
                ? (picture.Source, drawn.Size) : null;
    }

    /// <summary>The game takes the measures of a place from its "s1", unless that is scaled.</summary>
    [GeneratedRegex(@"<sprite\s+name=[""']s1[""'](?![^>]*\sscale=)[^>]*\ssprite=[""']([^""']+)")]
    private static partial Regex Ground();
}
