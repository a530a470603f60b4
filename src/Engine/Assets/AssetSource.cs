namespace Fablet.Engine;

/// <summary>What assets ask for while they are read: other assets, the styles of views, texts. Set once at the program's start; main thread only.</summary>
public static class AssetSource
{
    public const string StylesPath = "UI/Styles";

    private static TextAsset? stylesText;
    private static ViewStyles styles = ViewStyles.None;

    static AssetSource() => GameLoop.OnReset(Reset);

    /// <summary>Loads an asset by its logical path; null when it is missing.</summary>
    public static ValueReader.AssetFinder Find { get; set; } = static (_, _) => null;

    /// <summary>Gives a view's label the text that its template names.</summary>
    public static Action<Label, string>? SetText { get; set; }

    /// <summary>What templates are read with. New styles that came with a download count from the next template on.</summary>
    internal static ViewContext ViewContext()
    {
        if (Find(typeof(TextAsset), StylesPath) is TextAsset text && text != stylesText)
        {
            stylesText = text;
            try { styles = ViewStyles.Parse(text.Text, StylesPath); }
            catch (Exception fault) when (fault is FormatException or System.Xml.XmlException) { Log.Error($"[AssetSource] {fault.Message}"); }
        }
        return SetText is null
            ? new ViewContext { Styles = styles, FindAsset = Load }
            : new ViewContext { Styles = styles, FindAsset = Load, SetText = SetText };
    }

    /// <summary>What an asset names: another one by its path, or a sprite by its atlas's tag.</summary>
    internal static EngineObject? Load(Type type, string name) =>
        type == typeof(Sprite) && SpriteAtlas.IsTagged(name, out var tag, out var sprite) ? SpriteAtlas.Find(tag, sprite) : Find(type, name);

    private static void Reset()
    {
        Find = static (_, _) => null;
        SetText = null;
        stylesText = null;
        styles = ViewStyles.None;
    }
}
