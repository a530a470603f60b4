using Fablet.Engine;

namespace Fablet.Content;

/// <summary>What a source became: an item of a bundle.</summary>
/// <param name="Path">The logical path that the game asks for.</param>
internal sealed record Asset(SourceFile Source, string Path, AssetKind Kind, byte[] Bytes, string ClassName = "")
{
    public string Name => Path[(Path.LastIndexOf('/') + 1)..];

    /// <summary>Paths of the assets that this one needs, with the line that names each.</summary>
    public IReadOnlyCollection<string> References { get; set; } = [];

    public Type? Type => Kind.TypeOf(ClassName);
}
