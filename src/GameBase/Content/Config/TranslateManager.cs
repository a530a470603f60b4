namespace Quorvel.Translate;

/// <summary>Gives labels the fonts of the current language. Views are made with those of the default one.</summary>
public sealed class TranslateManager : SimpleSingleton<TranslateManager>
{
    private ELanguageCode curLanguageCode = ELanguageCode.Unknown;
    private List<FontCell> defaultFontList = [];
    private List<FontCell> curFontList = [];

    public void RefreshFontSettingWhenChange()
    {
        if (curLanguageCode != DataEntityManager.Instance.LanguageCode)
            RefreshFontSettingInternal();
    }

    /// <summary>For when fonts may have come that were not there before.</summary>
    public void RefreshFontSettingWhenNonDefaultLanguage()
    {
        if (curLanguageCode != FontSetting.Current._defaultLanguageCode)
            RefreshFontSettingInternal();
    }

    /// <summary>Reads the settings anew.</summary>
    public void Reload()
    {
        FontSetting.Clear();
        defaultFontList = FontSetting.Current.GetDefaultFont() ?? [];
        RefreshFontSettingWhenChange();
    }

    public void InitFontAsset(Label? label)
    {
        // All other languages find their letters in the fonts that the views are made with.
        if (label.Alive() && curLanguageCode is ELanguageCode.Hans or ELanguageCode.Hant or ELanguageCode.Ru && GetFontAsset(label.Font) is { } font)
            label.Font = font.Name;
    }

    public void InitFontAsset(TextInput? input) => InitFontAsset(input.Alive() ? input.Label : null);

    /// <summary>The current language's font for what the given one is used for. Null when it isn't there: a label keeps its own then.</summary>
    public FontAsset? GetFontAsset(string font)
    {
        // A label that draws anew has been here before.
        if (curFontList.Find(cell => cell._fontName == font) is { } current)
            return current._fontAsset;
        var role = defaultFontList.Find(cell => cell._fontName == font)?._fontType ?? FontType.NotoSans_Regular;
        return curFontList.Find(cell => cell._fontType == role)?._fontAsset;
    }

    protected override void Init()
    {
        defaultFontList = FontSetting.Current.GetDefaultFont() ?? [];
        RefreshFontSettingWhenChange();
    }

    private void RefreshFontSettingInternal()
    {
        curLanguageCode = DataEntityManager.Instance.LanguageCode;
        curFontList = FontSetting.Current.GetCurrentFontAsset(curLanguageCode);
        foreach (var font in curFontList.Select(static cell => cell._fontAsset!).Distinct().Where(static font => font.families.Count > 0))
            FontBook.Define(font.Name, [.. font.families]);
        FontBook.Language = curLanguageCode switch
        {
            ELanguageCode.Hans => "zh-Hans",
            ELanguageCode.Hant => "zh-Hant",
            _ => "",
        };
    }
}
