namespace Fablet.Engine;

/// <param name="X">From the word's start, for a text of size 1; y down.</param>
/// <param name="Character">Index in the word of the first character that it shows.</param>
/// <param name="Cluster">Counts what a reader sees as single characters.</param>
internal readonly record struct ShapedGlyph(FontFace Face, ushort Id, float X, float Y, int Character, int Cluster);

/// <summary>A word's glyphs for a text of size 1. Letter spacing comes on top: once for each cluster.</summary>
/// <param name="Ends">Where each character ends; those of one cluster share its width.</param>
/// <param name="Clusters">The number of its cluster for each character.</param>
internal sealed record ShapedWord(ShapedGlyph[] Glyphs, float[] Ends, int[] Clusters)
{
    public static readonly ShapedWord Empty = new([], [], []);

    // The last character of a word in Arabic or Hebrew stands first.
    public float Width { get; } = Ends.Length > 0 ? Ends.Max() : 0;

    public int ClusterCount { get; } = Clusters.Length > 0 ? Clusters.Max() + 1 : 0;

    /// <summary>Where the character begins; at the word's length, where the word ends.</summary>
    public float StartOf(int character, float size, float spacing) => character == 0 ? 0
        : character < Ends.Length ? Ends[character - 1] * size + Clusters[character] * spacing
        : Width * size + ClusterCount * spacing;
}
