namespace Quorvel;

/// <summary>Folders of the templates that themes bring.</summary>
public enum UIStyleFolderType
{
    Basic,
    ActivityStyle1,
    ActivityStyle2,
    ActivityStyle3,
}

/// <summary>The active theme: where each view's template comes from, which effects stand at named places, which tune the lobby plays.</summary>
public sealed class UIStyleManager : SimpleSingleton<UIStyleManager>
{
    public const string DefaultThemeName = "Default";
    private const string DefaultMainBGMName = "Main_BGM";

    private readonly Dictionary<string, UIStyleFXRoot> anchors = [];

    public string? CurThemeName { get; private set; }

    private UIThemeSetting? Theme =>
        UIStyleSettings.Instance?.GetUIThemeSetting(string.IsNullOrEmpty(CurThemeName) ? DefaultThemeName : CurThemeName);

    /// <summary>Views on screen stay as they are; effects at their anchors change at once.</summary>
    public void SetUIStyle(string? themeName)
    {
        if (themeName == CurThemeName)
            return;
        CurThemeName = string.IsNullOrEmpty(themeName) ? DefaultThemeName : themeName;
        RefreshFXRootDic();
    }

    /// <summary>"Basic" for everything that the theme does not restyle.</summary>
    public string GetUIFolderName(string uiName) =>
        Theme is { } theme && theme._uiNameList.Contains(uiName) && Enum.IsDefined(theme._folderType) ? theme._folderType.ToString() : "Basic";

    /// <summary>Empty when the theme puts nothing there.</summary>
    public string GetUIStyleFxPath(string fxRootName) =>
        Theme is { } theme && theme._themeFXRootConfigList.Find(entry => entry._fxRootName == fxRootName) is { } effect
            ? $"UI/{theme._folderType}/Prefab/{effect._fxName}"
            : "";

    public string GetMainBGMName() => Theme is { _mainBGMName.Length: > 0 } theme ? theme._mainBGMName : DefaultMainBGMName;

    public void TryRegisterFXRoot(string name, UIStyleFXRoot fxRoot)
    {
        if (name.Length == 0)
            return;
        anchors[name] = fxRoot;
        RefreshFXRootDic();
    }

    public void TryDeregisterFXRoot(string name, UIStyleFXRoot fxRoot) => anchors.Remove(name);

    public void RefreshFXRootDic()
    {
        foreach (var anchor in anchors.Values.ToArray())
            anchor.Refresh();
    }
}
