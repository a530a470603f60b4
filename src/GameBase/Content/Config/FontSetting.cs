namespace Quorvel.Translate;

/// <summary>The languages that players can choose, and the fonts that each is written in.</summary>
public sealed class FontSetting : TuningAsset<FontSetting>
{
    /// <summary>The language that views are made in, and that texts fall back to.</summary>
    [Field] public ELanguageCode _defaultLanguageCode;

    [Field] public List<ELanguageCode> supportLanguages = [];
    [Field] public FontType defaultFontType;

    /// <summary>Languages without a collection of their own use that of the default language.</summary>
    [Field] public List<FontCollection> _FontCollection = [];

    public FontCollection? _CurrentCollection { get; private set; }

    public List<ELanguageCode> SupportLanguages => supportLanguages;

    public List<FontCell>? GetDefaultFont() => CollectionOf(_defaultLanguageCode)?._Font;

    /// <summary>The language's fonts, loaded, as far as they are there.</summary>
    public List<FontCell> GetCurrentFontAsset(ELanguageCode languageCode)
    {
        var cells = new List<FontCell>();
        _CurrentCollection = CollectionOf(languageCode) ?? CollectionOf(_defaultLanguageCode);
        foreach (var cell in _CurrentCollection?._Font ?? [])
        {
            var path = $"{_CurrentCollection!._fontPathPre}/{cell._fontName}";
            if (ResourcesAsset.Load<FontAsset>(path) is not { } font)
            {
                LogUtil.Error("GetCurrentFontAsset: Load fail: " + path);
                break;
            }
            cells.Add(new FontCell(cell._fontType) { _fontName = cell._fontName, _fontAsset = font });
        }
        return cells;
    }

    private FontCollection? CollectionOf(ELanguageCode language) => _FontCollection.Find(collection => collection._Code == language);
}

public sealed class FontCollection
{
    [Field] public ELanguageCode _Code;

    /// <summary>The folder of its fonts.</summary>
    [Field] public string _fontPathPre = "";

    [Field] public List<FontCell> _Font = [.. Enum.GetValues<FontType>().Select(static role => new FontCell(role))];
}

public sealed class FontCell(FontType role)
{
    [Field] public FontType _fontType = role;
    [Field] public string _fontName = "";

    /// <summary>Only in lists of loaded fonts.</summary>
    public FontAsset? _fontAsset;

    private FontCell() : this(default) { }
}

/// <summary>What a font is used for.</summary>
public enum FontType
{
    NotoSans_Regular,
    NotoSans_Bold,
    NotoSans_Italic,
    NotoSans_Light,
    NotoSans_SemiBold,
    NotoSerif_BoldItalic,
    SourceSansPro_Regular,
    festus,
}
