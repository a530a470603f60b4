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

public static class AssetKinds
{
    /// <summary>What such an asset is in the game. Null for a kind or a class of record that this version doesn't have.</summary>
    /// <param name="className">Of records and tables.</param>
    public static Type? TypeOf(this AssetKind kind, string className) => kind switch
    {
        AssetKind.Text => typeof(TextAsset),
        AssetKind.Picture => typeof(Sprite),
        AssetKind.View => typeof(SceneObject),
        AssetKind.Clips => typeof(AnimationClips),
        AssetKind.Atlas => typeof(SpriteAtlas),
        AssetKind.Reference => typeof(AssetReference),
        AssetKind.Record or AssetKind.Table => ComponentTypes.FindAsset(className),
        _ => null,
    };
}
