namespace Quorvel.Spine;

/// <summary>Lets an animation tint a whole figure.</summary>
public sealed class SkeletonColorControl : Component
{
    [Field] private Color _color = Color.White;

    private SpineSkeleton? skeleton;

    protected override void OnEnable()
    {
        skeleton ??= Get<SpineSkeleton>();
        _color = skeleton?.Color ?? Color.White;
    }

    /// <summary>After the animation.</summary>
    protected override void OnLateUpdate() => skeleton?.Color = _color;
}
