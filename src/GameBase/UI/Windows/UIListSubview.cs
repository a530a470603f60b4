using System.Numerics;

namespace Quorvel.UI;

/// <summary>A page with a list: it stands between the cut-outs of the screen.</summary>
public abstract class UIListSubview : UIOrvaneAnimView
{
    [Field] protected SceneObject? ScrollRoot;
    [Field] protected SceneObject? BottomUnsafeArea;
    [Field] protected SceneObject? TopBar;

    /// <summary>As a popup it lies over the others at once and is never paused.</summary>
    public override void Open()
    {
        if (PopType == PopType.Subview)
            base.Open();
        else
            OpenWith(WindowManager.Instance, overlap: true, pauses: false);
    }

    public void SetBottomUnsafeArea() => BottomUnsafeArea?.SetAsLastSibling();

    protected void FitScreen()
    {
        if (UIChiefDirector.Instance is not { } director)
            return;
        if (TopBar.Alive() && ScrollRoot.Alive())
        {
            var height = TopBar.Box.Height;
            UITopBarPostion.Convert(TopBar);
            ScrollRoot.Box.OffsetMax = ScrollRoot.Box.OffsetMax with { Y = height - TopBar.Box.Height - Math.Abs(ScrollRoot.Box.OffsetMax.Y) };
        }
        var cutout = director.overlay.BottomCutout.Height;
        Object.Box.OffsetMin = new Vector2(Object.Box.OffsetMax.X, -cutout);
        if (BottomUnsafeArea.Alive())
            BottomUnsafeArea.Box.Height = cutout;
    }
}
