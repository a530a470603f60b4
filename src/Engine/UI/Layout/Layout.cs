using System.Numerics;

namespace Fablet.Engine;

/// <summary>What a rectangle wants on one axis. Below 0: no wish.</summary>
public readonly record struct LengthWish(float Min, float Preferred, float Flexible)
{
    public static LengthWish None => new(-1, -1, -1);
}

/// <summary>A component that tells how large its object wants to be.</summary>
public interface ILayoutSource
{
    /// <summary>The highest that has a wish wins; among equals the largest wish.</summary>
    int LayoutPriority => 0;

    /// <param name="axis">0 width, 1 height. The width is settled when the height is asked for.</param>
    LengthWish Measure(int axis);
}

/// <summary>A component that sets sizes and places when the interface is laid out.</summary>
internal interface ILayoutController
{
    void Arrange(int axis);
}

/// <summary>What the layout remembers about a rectangle between two passes.</summary>
internal struct LayoutState
{
    public bool IsDirty, HasWidthWish, HasHeightWish;
    public LengthWish WidthWish, HeightWish;
    public float HeightWishWidth;
    public Vector2 ArrangedSize;

    public LayoutState()
    {
        IsDirty = true;
        ArrangedSize = new Vector2(float.NaN);
    }
}

/// <summary>
/// Places what layout groups and fitters govern: before a frame is drawn, and only where something changed, or at once when asked.
/// </summary>
public static class Layout
{
    /// <summary>The next frame lays out this rectangle and what depends on it.</summary>
    public static void MarkForRebuild(UIRect rect)
    {
        // Whoever is marked already has only marked ones above, up to the first inactive one.
        for (var at = rect; at is { Layout.IsDirty: false }; at = at.Object.Parent?.BoxOrNull)
        {
            at.Layout.IsDirty = true;
            at.Layout.HasWidthWish = at.Layout.HasHeightWish = false;
        }
    }

    /// <summary>Lays out the rectangle and all active ones below before it returns; it works on inactive objects too.</summary>
    public static void RebuildNow(UIRect rect)
    {
        rect.Layout.IsDirty = true;
        rect.Layout.HasWidthWish = rect.Layout.HasHeightWish = false;
        Arrange(rect);
    }

    public static void RebuildNow(SceneObject target) => RebuildNow(target.Box);

    /// <summary>What the rectangle's content asks for: the height for its present width.</summary>
    public static LengthWish WishOf(UIRect rect, int axis)
    {
        ref var state = ref rect.Layout;
        if (axis == 0)
        {
            if (!state.HasWidthWish)
                (state.WidthWish, state.HasWidthWish) = (Ask(rect, 0), true);
            return state.WidthWish;
        }
        var width = rect.Width;
        if (!state.HasHeightWish || state.HeightWishWidth != width)
            (state.HeightWish, state.HasHeightWish, state.HeightWishWidth) = (Ask(rect, 1), true, width);
        return state.HeightWish;
    }

    public static float PreferredWidth(UIRect rect) => Math.Max(0, WishOf(rect, 0).Preferred);

    public static float PreferredHeight(UIRect rect) => Math.Max(0, WishOf(rect, 1).Preferred);

    internal static void Run()
    {
        Canvas.FollowCameras();
        foreach (var canvas in Canvas.Roots)
            if (canvas.Box.Layout.IsDirty || canvas.Box.Layout.ArrangedSize != canvas.Box.Size)
                Arrange(canvas.Box);
    }

    /// <summary>A child that a group doesn't size may size itself: that has to be settled before the group places it.</summary>
    internal static float OwnLength(UIRect rect, int axis)
    {
        foreach (var component in rect.Object.ComponentList)
            if (component is SizeFitter { Enabled: true } fitter)
                fitter.Arrange(axis);
        return rect.Size[axis];
    }

    private static void Arrange(UIRect root)
    {
        // All widths first: heights of texts depend on them.
        ArrangeWidths(root);
        ArrangeHeights(root);
    }

    private static void ArrangeWidths(UIRect at)
    {
        at.Layout.HasHeightWish = false;
        RunControllers(at, 0);
        foreach (var child in at.Object.ChildList)
            if (child is { ActiveSelf: true, BoxOrNull: { } rect } && (rect.Layout.IsDirty || rect.Layout.ArrangedSize.X != rect.Width))
                ArrangeWidths(rect);
    }

    private static void ArrangeHeights(UIRect at)
    {
        RunControllers(at, 1);
        foreach (var child in at.Object.ChildList)
            if (child is { ActiveSelf: true, BoxOrNull: { } rect } && (rect.Layout.IsDirty || rect.Layout.ArrangedSize != rect.Size))
                ArrangeHeights(rect);
        at.Layout.IsDirty = false;
        at.Layout.ArrangedSize = at.Size;
    }

    private static void RunControllers(UIRect at, int axis)
    {
        foreach (var component in at.Object.ComponentList)
            if (component is SizeFitter { Enabled: true } fitter)
                fitter.Arrange(axis);
        foreach (var component in at.Object.ComponentList)
            if (component is ILayoutController and not SizeFitter && component.Enabled)
                ((ILayoutController)component).Arrange(axis);
    }

    private static LengthWish Ask(UIRect rect, int axis)
    {
        var (min, preferred, flexible) = LengthWish.None;
        int minFrom = int.MinValue, preferredFrom = int.MinValue, flexibleFrom = int.MinValue;
        foreach (var component in rect.Object.ComponentList)
            if (component is ILayoutSource source && component.Enabled)
            {
                var wish = source.Measure(axis);
                Take(ref min, ref minFrom, wish.Min, source.LayoutPriority);
                Take(ref preferred, ref preferredFrom, wish.Preferred, source.LayoutPriority);
                Take(ref flexible, ref flexibleFrom, wish.Flexible, source.LayoutPriority);
            }
        return new LengthWish(min, preferred >= 0 ? Math.Max(min, preferred) : min, flexible);

        static void Take(ref float best, ref int bestFrom, float wish, int priority)
        {
            if (wish < 0 || priority < bestFrom)
                return;
            best = priority > bestFrom ? wish : Math.Max(best, wish);
            bestFrom = priority;
        }
    }
}
