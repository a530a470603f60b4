using System.Numerics;
using Quorvel.CoreUtil;

namespace Quorvel.UI;

/// <summary>Sizes a layer's safe root to the part of the screen without cut-outs, and knows their bands in canvas units.</summary>
public sealed class UICanvasAdapter : Component
{
    [Field] private Canvas canvas = null!;
    [Field] private SceneObject root = null!;
    [Field] private SceneObject safeRoot = null!;

    /// <summary>The band below the safe area.</summary>
    [Field] private Image? cutout0;

    /// <summary>The band above it.</summary>
    [Field] private Image? cutout1;

    [Field] private Color cutoutColor;

    private Vector2 oldSize;

    public SceneObject Root => root;

    public SceneObject SafeRoot => safeRoot;

    public SceneObject Canvas => canvas.Object;

    public Rect TopCutout { get; private set; }

    public Rect BottomCutout { get; private set; }

    protected override void OnStart() => RefreshView();

    protected override void OnUpdate()
    {
        // A desktop window changes its size at any time.
        if (canvas.Box.Size != oldSize)
            RefreshView();
    }

    public void RefreshView()
    {
        var size = oldSize = canvas.Box.Size;
        var scale = size / ScreenUtil.Size;
        var safe = Scale(ScreenUtil.SafeArea, scale);
        ScreenUtil.ResetCutouts();
        var bands = ScreenUtil.Cutouts;
        BottomCutout = Scale(bands[0], scale);
        TopCutout = Scale(bands[1], scale);
        safeRoot.Box.Size = new Vector2(safe.Width, safe.Height);
        safeRoot.LocalPosition = new Vector3(safe.Center - size / 2, 0);
        Paint(cutout0, BottomCutout);
        Paint(cutout1, TopCutout);
    }

    public void LogInfo() { }

    private void Paint(Image? band, Rect cutout)
    {
        if (!band.Alive())
            return;
        band.Object.SetActive(true);
        band.Box.Height = cutout.Height;
        band.Color = cutoutColor;
    }

    private static Rect Scale(Vector4 area, Vector2 scale) => new(area.X * scale.X, area.Y * scale.Y, area.Z * scale.X, area.W * scale.Y);
}
