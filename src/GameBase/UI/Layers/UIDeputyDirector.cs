using System.Collections;
using Quorvel.CoreUtil;

namespace Quorvel.UI;

/// <summary>One layer of the interface, with a small stack of views of its own that no window manager knows.</summary>
public abstract class UIDeputyDirector : Component
{
    private const string animViewRoot = "UI/Views";

    [Field] protected Canvas rootCanvas = null!;
    [Field] protected UICanvasAdapter canvasAdapter = null!;

    private readonly Stack<UIBaseAnimationView> viewStack = new();

    public SceneObject Root => canvasAdapter.Root;

    /// <summary>Inside the screen's safe area.</summary>
    public SceneObject SafeRoot => canvasAdapter.SafeRoot;

    public SceneObject CanvasTrans => canvasAdapter.Canvas;

    /// <summary>In canvas units, like <see cref="BottomCutout"/>.</summary>
    public Rect TopCutout => canvasAdapter.TopCutout;

    public Rect BottomCutout => canvasAdapter.BottomCutout;

    public UIBaseAnimationView? Top => viewStack.TryPeek(out var top) ? top : null;

    public int Deep => viewStack.Count;

    public bool IsEmpty => viewStack.Count == 0;

    /// <param name="ratio">0: the layer keeps its width on every screen; 1: its height.</param>
    public void MatchWidthOrHeight(float ratio)
    {
        rootCanvas.Match = Math.Clamp(ratio, 0, 1);
        canvasAdapter.RefreshView();
    }

    public T? Show<T>(string style = "") where T : UIBaseAnimationView
    {
        var path = $"{animViewRoot}/{typeof(T).Name}{(style.Length > 0 ? "_" + style : "")}";
        if (ResourcesAssetHelper.LoadGameObject(path, Root)?.Get<T>() is not { } view)
            return null;
        view.Show();
        viewStack.Push(view);
        return view;
    }

    public void Pop()
    {
        if (viewStack.TryPop(out var top))
            top.Close();
    }

    public void Pop<T>() where T : UIBaseAnimationView
    {
        if (Top is T)
            Pop();
        else if (Top is { } other)
            LogUtil.Error($"Please Check! {typeof(T)} is expected, {other.GetType()} is given!");
    }
}

/// <summary>A layer that keeps its width on every screen.</summary>
public sealed class UICanvasDirector : UIDeputyDirector
{
    [Field] private Camera? uiCamera;

    public Camera? UICamera => uiCamera;

    protected override void OnStart() => MatchWidthOrHeight(0);
}

/// <summary>A layer above the canvases, which keeps its height on screens wider than 9 : 16.</summary>
public sealed class UIOverlayDirector : UIDeputyDirector
{
    private const string CHEATBOX = "UI/Widgets/Stories/Cheat/CheatBox";

    public bool EnableCheatBox { get; set; } = true;

    /// <summary>The testers' tools; null in players' games.</summary>
    public SceneObject? CheatBox { get; private set; }

    /// <summary>A routine that brings the testers' tools once the content is there.</summary>
    public IEnumerator InitCheatBox()
    {
        if (CheatBox.Alive())
            yield break;
        yield return Wait.While(static () => !Upstairs.Game.HasContent);
        CheatBox = ResourcesAssetHelper.LoadCacheObject(CHEATBOX, Object);
    }

    // The game starts before its window has a size, and players change it later.
    protected override void OnCreate() => Screen.Resized += FitScreen;

    protected override void OnStart() => FitScreen();

    protected override void OnDestroy() => Screen.Resized -= FitScreen;

    private void FitScreen() => MatchWidthOrHeight(ScreenUtil.HWRatio < ScreenUtil.StdHWRatio ? 1 : 0);
}
