using System.Numerics;

/// <summary>Cuts a round hole out of the graphic beside it, around another object.</summary>
public sealed class UICircleCuttingHelper : Component
{
    [Field] private SceneObject? center;
    [Field] private float radius = 100;

    private Graphic? graphic;

    protected override void OnEnable() => graphic = Get<Graphic>();

    protected override void OnLateUpdate()
    {
        if (graphic is not null && center.Alive() && radius > 0)
            graphic.Hole = (graphic.Object.ToLocal(new Vector2(center.Position.X, center.Position.Y)), radius);
    }
}
