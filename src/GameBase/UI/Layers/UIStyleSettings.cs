namespace Quorvel;

/// <summary>The looks that live events give to the lobby and to some popups.</summary>
public sealed class UIStyleSettings : TuningAsset<UIStyleSettings>
{
    [Field] public List<UIThemeSetting> UIThemeSettings = [];

    public UIThemeSetting? GetUIThemeSetting(string themeName) => UIThemeSettings.Find(theme => theme._themeName == themeName);
}

public sealed class UIThemeSetting
{
    [Field] public string _themeName = "";
    [Field] public UIStyleFolderType _folderType;

    /// <summary>The views and widgets that this theme has templates of its own for.</summary>
    [Field] public List<string> _uiNameList = [];

    [Field] public List<ThemeFXRootConfig> _themeFXRootConfigList = [];

    /// <summary>May be empty.</summary>
    [Field] public string _mainBGMName = "";
}

public sealed class ThemeFXRootConfig
{
    [Field] public string _fxRootName = "";
    [Field] public string _fxName = "";
}
