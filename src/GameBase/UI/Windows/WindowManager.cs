using Quorvel;

/// <summary>
/// Decides which popups are on screen: a stack of open ones and a queue of waiting ones. Views hand it their record when they open and when
/// they close. <see cref="SubviewManager"/> does the same for full-screen pages; the two never wait for each other.
/// </summary>
public class WindowManager : Component
{
    private static WindowManager? instance;

    /// <summary>The layer that new views are put into.</summary>
    [Field] protected SceneObject? hightLayer;

    /// <summary>The first is on top.</summary>
    private readonly List<WindowInfo> open = [];

    /// <summary>The first is shown next.</summary>
    private readonly List<WindowInfo> pending = [];

    /// <summary>How many views have been opened with any manager.</summary>
    internal static int OpenedCount { get; private set; }

    /// <summary>Null while no scene carries one.</summary>
    public static WindowManager? Instance => instance.Alive() ? instance : instance = Scenes.FindAll<WindowManager>().Find(found => found is not SubviewManager);

    public WindowInfo? OpeningWindow => open.Count > 0 ? open[0] : null;

    /// <summary>The topmost one but for tips.</summary>
    private WindowInfo? InFront => open.Find(static info => !IsPassing(info));

    /// <summary>The topmost view that stays until the player closes it.</summary>
    public SceneObject? Popup => (InFront?.Close.Target as UIBaseAnimationView)?.Object;

    /// <summary>How many such views are open or wait.</summary>
    public int PopupCount => open.Count(static info => !IsPassing(info)) + pending.Count;

    /// <summary>The key that leads back. False when nothing is open that it could close.</summary>
    /// <param name="mayAgree">False: a notice stays whose closing agrees to something.</param>
    public bool TryGoBack(bool mayAgree = true)
    {
        if (InFront?.Close.Target is not UIBaseAnimationView { CanEscape: true } view || (view.AgreesOnEscape && !mayAgree))
            return false;
        view.OnEscape();
        return true;
    }

    public virtual string GetDefaultPathPre(string uiName) => $"UI/{UIStyleManager.Instance.GetUIFolderName(uiName)}/PopWindow/";

    public virtual SceneObject? GetParent() => hightLayer;

    /// <summary>A new view, still inactive: the caller sets it up, then opens it. Null, with a log line, when there is no such template.</summary>
    /// <param name="panelStyle">Names a variant of the template.</param>
    /// <param name="pathPre">The folder, where it is not the manager's own.</param>
    public SceneObject? LoadPanel(string panelName, string panelStyle = "", string pathPre = "")
    {
        if (panelName.Length == 0)
            return null;
        var path = (pathPre.Length > 0 ? pathPre : GetDefaultPathPre(panelName)) + panelName + (panelStyle.Length > 0 ? "_" + panelStyle : "");
        try
        {
            if (ResourcesAssetHelper.LoadGameObject(path, GetParent()) is { } panel)
            {
                panel.SetActive(false);
                panel.LocalScale = System.Numerics.Vector2.One;
                panel.SetAsLastSibling();
                return panel;
            }
        }
        catch (Exception exception)
        {
            Log.Exception(exception);
        }
        LogUtil.Error($"WindowManager LoadPanel is null, panelName is {panelName}, path is {path}");
        return null;
    }

    public T? LoadPanel<T>(string panelName, string panelStyle = "", string pathPre = "") where T : Component
    {
        if (LoadPanel(panelName, panelStyle, pathPre) is not { } panel)
            return null;
        if (panel.Get<T>() is { } view)
            return view;
        LogUtil.Error($"[WindowManager] The template {panelName} has no {typeof(T).Name} on its own object.");
        panel.Destroy();
        return null;
    }

    /// <summary>A full-screen page that will open among the popups, over whatever there is. Else as <see cref="LoadPanel"/>.</summary>
    public T? LoadPage<T>(string name) where T : UIBaseAnimationView
    {
        var page = LoadPanel<T>(name, pathPre: SubviewManager.FolderOf(name));
        page?.PopType = PopType.Common;
        page?.IsPage = true;
        return page;
    }

    public T? LoadPage<T>() where T : UIBaseAnimationView => LoadPage<T>(typeof(T).Name);

    /// <summary>Opens a view that needs nothing set up. While the game has no such view, it says so.</summary>
    public void OpenPanel(string panelName)
    {
        if (ResourcesAsset.Has<SceneObject>(GetDefaultPathPre(panelName) + panelName))
            LoadPanel<UIBaseAnimationView>(panelName)?.Open();
        else
            UITipCache.Instance.AddTipsDict("VIEW_NOT_READY");
    }

    public void ClearPanel()
    {
        foreach (var child in GetParent()?.Children.ToArray() ?? [])
            child.Destroy();
    }

    /// <summary>To be shown next, before all that wait.</summary>
    public virtual void InsertToNext(WindowInfo windowInfo) => pending.Insert(0, windowInfo);

    /// <param name="overlap">Pauses the view on top and shows at once; else the view waits for open popups, not for pages or tips, which go by themselves.</param>
    public virtual void ApplyToOpen(WindowInfo? windowInfo, bool overlap)
    {
        if (windowInfo is null)
            return;
        OpenedCount++;
        if (!overlap && open.Find(HoldsUp) is { } other)
        {
            LogUtil.Information($"[WindowManager] {windowInfo.Name} waits until {other.Name} has closed.");
            pending.Add(windowInfo);
            return;
        }
        OpeningWindow?.Pause?.Invoke();
        ShowOnTop(windowInfo);
    }

    public virtual void TellClosed(WindowInfo? windowInfo)
    {
        if (windowInfo is null)
            return;
        var (wasOnTop, wasInFront) = (windowInfo == OpeningWindow, windowInfo == InFront);
        if (!open.Remove(windowInfo))
        {
            // A view that never came on screen must not come any more.
            pending.Remove(windowInfo);
            return;
        }

        if (pending.Count > 0 && !open.Exists(HoldsUp))
        {
            var next = pending[0];
            pending.RemoveAt(0);
            ShowOnTop(next);
        }
        else if (open.Count > 0)
        {
            if (wasOnTop)
                open[0].Resume?.Invoke();
            if (wasInFront && InFront is { } next && next != open[0])
            {
                // It is seen from now on, and as if the tip above had come only then.
                next.Resume?.Invoke();
                next.Pause?.Invoke();
            }
        }
        else
            TamberEventManager.Raise(new ClearAllViewEvent());
    }

    /// <summary>Forgets all views; those on screen stay there, unmanaged.</summary>
    public void ClearAllWindow()
    {
        CleanWindowList(open);
        CleanWindowList(pending);
    }

    public static void CleanWindowList(List<WindowInfo>? windowlist) => windowlist?.Clear();

    public void DestroyAllWindow()
    {
        ClearPanel();
        ClearAllWindow();
        // The popup and the tip that these show were torn down with the rest, and will not report their end.
        UIPopCache.Instance.Release();
        UITipCache.Instance.Release();
    }

    protected override void OnCreate() => instance = this;

    private static bool IsPassing(WindowInfo info) => info.Close.Target is UIBaseAnimationView { IsPassing: true };

    private static bool HoldsUp(WindowInfo info) => !IsPassing(info) && info.Close.Target is not UIBaseAnimationView { IsPage: true };

    private void ShowOnTop(WindowInfo windowInfo)
    {
        var tips = open.FindAll(IsPassing);
        open.Insert(0, windowInfo);
        windowInfo.Show();
        foreach (var tip in tips)
            ((UIBaseAnimationView)tip.Close.Target!).Object.SetAsLastSibling();
        TamberEventManager.Raise(new OpenViewEvent());
    }
}
