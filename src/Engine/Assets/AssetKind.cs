namespace Fablet.Engine;

/// <summary>How an asset is kept in a bundle. Part of the file format: append only.</summary>
public enum AssetKind : byte
{
    Text,
    Picture,

    /// <summary>XML that <see cref="ViewReader"/> makes a template of.</summary>
    View,

    /// <summary>XML that <see cref="AnimationParser"/> reads.</summary>
    Clips,

    /// <summary>A JSON object that fills a class.</summary>
    Record,

    /// <summary>Rows that fill the DataList of a class.</summary>
    Table,

    /// <summary>Pictures that are asked for by name.</summary>
    Atlas,

    /// <summary>Another asset's path.</summary>
    Reference,
}
