using Quorvel;

/// <summary>The manager of full-screen pages over the lobby.</summary>
public sealed class SubviewManager : WindowManager
{
    private static SubviewManager? instance;

    public static new SubviewManager? Instance => instance.Alive() ? instance : instance = Scenes.FindFirst<SubviewManager>();

    public override string GetDefaultPathPre(string uiName) => FolderOf(uiName);

    internal static string FolderOf(string page) => $"UI/{UIStyleManager.Instance.GetUIFolderName(page)}/Views/";

    protected override void OnCreate() => instance = this;
}
