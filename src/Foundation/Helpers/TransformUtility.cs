using System.Globalization;
using System.Numerics;
using System.Text.RegularExpressions;

/// <summary>Small steps on scene objects.</summary>
public static partial class TransformUtility
{
    public static void SetIdentityLocal(SceneObject target)
    {
        target.LocalScale = Vector2.One;
        target.LocalAngle = 0;
        target.LocalPosition = Vector3.Zero;
    }

    /// <summary>Covers its whole parent.</summary>
    public static void FullInGridCell(SceneObject target)
    {
        SetIdentityLocal(target);
        target.Box.Stretch();
    }

    /// <summary>At once, not at the end of the frame.</summary>
    public static void KillChildren(SceneObject parent)
    {
        while (parent.Children.Count > 0)
            parent.Children[0].DestroyNow();
    }

    public static void SetParent(SceneObject t, SceneObject parent, bool worldPositionStay)
    {
        t.SetParent(parent, worldPositionStay);
        t.LocalScale = Vector2.One;
    }

    public static void SetGlobalScale(SceneObject t, Vector2 scale)
    {
        t.LocalScale = Vector2.One;
        t.LocalScale = scale / t.WorldScale;
    }

    /// <summary>Walks a path of names and places ("Panel.[2].Title"); null when a name is not there.</summary>
    public static SceneObject? FindInHierachy(SceneObject t, string name)
    {
        SceneObject? at = t;
        foreach (var part in name.Split('.'))
            at = Place().IsMatch(part) ? at!.Children[int.Parse(part[1..^1], CultureInfo.InvariantCulture)] : at!.Find(part);
        return at;
    }

    /// <summary>Scenes are flat: only the last angle turns anything.</summary>
    public static void SetLocalRotation(SceneObject t, float xDegree, float yDegree, float zDegree) => t.LocalAngle = zDegree;

    public static void SetLayerRecursively(SceneObject obj, int layer) => obj.SetLayerRecursively(layer);

    [GeneratedRegex(@"\[\d+\]")]
    private static partial Regex Place();
}

/// <summary>Small steps on rectangles of the interface.</summary>
public static class UGUIUtil
{
    /// <summary>Pixels by which a rectangle as wide as the screen may miss its edges.</summary>
    private const float Rounding = 0.5f;

    public static void DestroyAllChildren(SceneObject parent)
    {
        foreach (var child in parent.Children.ToArray())
            child.Destroy();
    }

    public static void ResetUIObject(SceneObject? obj)
    {
        if (!obj.Alive() || obj.Get<UIRect>() is not { } box)
            return;
        box.AnchoredPosition = Vector2.Zero;
        obj.LocalScale = Vector2.One;
    }

    /// <summary>How many of the four corners are on the screen.</summary>
    /// <param name="camera">Null: the one that shows the canvas.</param>
    public static int CountCornersVisibleFrom(UIRect rectTransform, Camera? camera = null) => CountCorners(rectTransform, camera, enough: 4);

    public static bool IsAnyCornerVisibleFrom(UIRect rectTransform, Camera? camera = null) => CountCorners(rectTransform, camera, enough: 1) == 1;

    public static bool IsFullyVisibleFrom(UIRect rectTransform, Camera? camera = null) => CountCornersVisibleFrom(rectTransform, camera) == 4;

    public static bool IsVisibleFrom(UIRect rectTransform, Camera? camera = null) => IsAnyCornerVisibleFrom(rectTransform, camera);

    /// <summary>Asked for each cover in each frame: it allocates nothing and stops when it has found enough.</summary>
    private static int CountCorners(UIRect rectTransform, Camera? camera, int enough)
    {
        Span<Vector2> corners = stackalloc Vector2[4];
        rectTransform.GetWorldCorners(corners);
        var visible = 0;
        for (var i = 0; i < corners.Length && visible < enough; i++)
        {
            var seen = camera?.WorldToScreen(corners[i]) ?? Canvas.WorldToScreen(rectTransform.Object, corners[i]);
            if (seen is { X: >= -Rounding, Y: >= -Rounding } && seen.X < Screen.Width && seen.Y < Screen.Height)
                visible++;
        }
        return visible;
    }
}
