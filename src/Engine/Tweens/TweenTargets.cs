using System.Numerics;

namespace Fablet.Engine;

/// <summary>
/// The common tweens, as methods of what they change. Place, size and scale count as the object's own for <see cref="Tweens.KillTarget"/>,
/// also when they start from its rectangle; looks belong to the component that shows them.
/// </summary>
public static class TweenTargets
{
    /// <summary>In the world.</summary>
    public static Tween MoveTo(this SceneObject item, Vector3 to, float seconds) =>
        Tween.Vector(() => item.Position, value => item.Position = value, to, seconds).For(item);

    public static Tween MoveLocalTo(this SceneObject item, Vector3 to, float seconds) =>
        Tween.Vector(() => item.LocalPosition, value => item.LocalPosition = value, to, seconds).For(item);

    /// <summary>Leaves the other axes to others.</summary>
    public static Tween MoveLocalXTo(this SceneObject item, float to, float seconds) =>
        Tween.Float(() => item.LocalPosition.X, value => item.LocalPosition = item.LocalPosition with { X = value }, to, seconds).For(item);

    public static Tween ScaleTo(this SceneObject item, Vector2 to, float seconds) =>
        Tween.Vector(() => item.LocalScale, value => item.LocalScale = value, to, seconds).For(item);

    public static Tween ScaleTo(this SceneObject item, float to, float seconds) => item.ScaleTo(new Vector2(to), seconds);

    /// <summary>Degrees, the way the numbers go: 0 to 350 is nearly a full turn.</summary>
    public static Tween TurnTo(this SceneObject item, float to, float seconds) =>
        Tween.Float(() => item.LocalAngle, value => item.LocalAngle = value, to, seconds).For(item);

    /// <summary>Along a smooth line through the points in the world, from wherever it stands when it starts, at even speed but for the ease.</summary>
    public static Tween Follow(this SceneObject item, IReadOnlyList<Vector3> points, float seconds)
    {
        SmoothPath? path = null;
        return Tween.Run(seconds, part => item.Position = (path ??= new SmoothPath([item.Position, .. points])).At(part)).For(item);
    }

    /// <summary>
    /// Jolts the object about its place, to which it returns. Whoever moves it meanwhile moves that place.
    /// </summary>
    /// <param name="strength">How far at most, in the parent's units.</param>
    /// <param name="vibrato">Jolts a second.</param>
    /// <param name="randomness">Degrees by which a jolt may miss the straight way back through the middle; 0 shakes along one line.</param>
    /// <param name="snapping">Whole units only.</param>
    /// <param name="fadeOut">Grows weaker towards the end.</param>
    public static Tween ShakePosition(this SceneObject item, float seconds, float strength, int vibrato = 10, float randomness = 90,
        bool snapping = false, bool fadeOut = true)
    {
        var shake = new Shake(() => item.LocalPosition, value => item.LocalPosition = value, strength, Jolts(seconds, vibrato), randomness, snapping, fadeOut);
        return Tween.Run(seconds, shake.Play).Ease(Ease.Linear).For(item).OnKill(shake.Stop);
    }

    /// <summary>The same for what a camera shows. Its object stays where it is, so that it can be moved meanwhile.</summary>
    public static Tween ShakeView(this Camera camera, float seconds, float strength, int vibrato = 10, float randomness = 90,
        bool snapping = false, bool fadeOut = true)
    {
        var shake = new Shake(() => new Vector3(camera.Jolt, 0), value => camera.Jolt = new Vector2(value.X, value.Y),
            strength, Jolts(seconds, vibrato), randomness, snapping, fadeOut);
        return Tween.Run(seconds, shake.Play).Ease(Ease.Linear).For(camera).OnKill(shake.Stop);
    }

    public static Tween AnchorXTo(this UIRect rect, float to, float seconds) =>
        Tween.Float(() => rect.AnchoredPosition.X, value => rect.AnchoredPosition = rect.AnchoredPosition with { X = value }, to, seconds).For(rect.Object);

    public static Tween AnchorYTo(this UIRect rect, float to, float seconds) =>
        Tween.Float(() => rect.AnchoredPosition.Y, value => rect.AnchoredPosition = rect.AnchoredPosition with { Y = value }, to, seconds).For(rect.Object);

    public static Tween FadeTo(this CanvasGroup group, float to, float seconds) =>
        Tween.Float(() => group.Alpha, value => group.Alpha = value, to, seconds).For(group);

    public static Tween FadeTo(this Graphic graphic, float to, float seconds) =>
        Tween.Float(() => graphic.Alpha, value => graphic.Alpha = value, to, seconds).For(graphic);

    public static Tween FadeTo(this Renderer renderer, float to, float seconds) =>
        Tween.Float(() => renderer.Alpha, value => renderer.Alpha = value, to, seconds).For(renderer);

    public static Tween FadeTo(this Material material, float to, float seconds) =>
        Tween.Float(() => material.Alpha, value => material.Alpha = value, to, seconds).For(material);

    public static Tween ColorTo(this Graphic graphic, Color to, float seconds) =>
        Tween.Color(() => graphic.Color, value => graphic.Color = value, to, seconds).For(graphic);

    public static Tween ColorTo(this Renderer renderer, Color to, float seconds) =>
        Tween.Color(() => renderer.Color, value => renderer.Color = value, to, seconds).For(renderer);

    /// <summary>A value of the material by its name, such as "_BlurSize".</summary>
    public static Tween FloatTo(this Material material, string name, float to, float seconds) =>
        Tween.Float(() => material.GetFloat(name), value => material.SetFloat(name, value), to, seconds).For(material);

    public static Tween ValueTo(this Slider slider, float to, float seconds) =>
        Tween.Float(() => slider.Value, value => slider.Value = value, to, seconds).For(slider);

    /// <summary>Of a filled image.</summary>
    public static Tween FillTo(this Image image, float to, float seconds) =>
        Tween.Float(() => image.FillAmount, value => image.FillAmount = value, to, seconds).For(image);

    /// <summary>Half the height of the view.</summary>
    public static Tween SizeTo(this Camera camera, float to, float seconds) =>
        Tween.Float(() => camera.Size, value => camera.Size = value, to, seconds).For(camera);

    private static int Jolts(float seconds, int vibrato) => Math.Max((int)(vibrato * Tween.ValidSeconds(seconds)), 2);
}
