/*
 * Feeds a circle-cut shader with the position and radius of a hole, measured from the middle of
 * the graphic. OnEnable gives the graphic a material of its own, and OnLateUpdate writes to it
 * only when a value has changed.
 */
using System.Numerics;

/// <summary>Cuts a round hole out of the graphic beside it, around another object.</summary>
public sealed class UICircleCuttingHelper : Component
{
    [Field] private SceneObject? center;
    [Field] private float radius = 100;

    private Graphic? graphic;

    protected override void OnEnable()
    {
        graphic = Get<Graphic>();
        if (graphic is not null)
            graphic.Material = new Material(Shaders.CircleCut);
    }

    protected override void OnLateUpdate()
    {
        if (!center.Alive() || radius <= 0 || graphic?.Material is not { } material)
            return;
        var area = graphic.Box.Area;
        // A target at local (80, 60) in an area centred on (50, 20) gives (30, 40).
        var place = graphic.Object.ToLocal(new Vector2(center.Position.X, center.Position.Y)) - area.Center;
        if (material.GetVector("_CircleCenter") is var old && old.X == place.X && old.Y == place.Y && material.GetFloat("_CircleRadius") == radius)
            return;
        material.SetVector("_CircleCenter", new Vector4(place, 0, 0));
        material.SetFloat("_CircleRadius", radius);
    }
}
