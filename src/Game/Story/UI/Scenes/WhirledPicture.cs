using System.Numerics;

/// <summary>
/// A picture in a whirl: around its middle it turns, shrinks and stretches, the less the farther out. The material says how much, by the names
/// of its values. It is drawn as a net, which takes a tenth of what a shader would without a graphics card.
/// </summary>
public sealed class WhirledPicture : MeshGraphic
{
    private const int Columns = 24, Rows = 42;

    private static readonly ushort[] Triangles = [.. from row in Enumerable.Range(0, Rows) from column in Enumerable.Range(0, Columns)
        let corner = row * (Columns + 1) + column
        from point in new[] { corner, corner + 1, corner + Columns + 2, corner, corner + Columns + 2, corner + Columns + 1 } select (ushort)point];

    /// <summary>After the tweens.</summary>
    protected override void OnLateUpdate()
    {
        Alpha = Value("_Alpha");
        MarkMeshChanged();
    }

    protected override Mesh Build(Rect area)
    {
        var reach = Vector2.Max(new Vector2(Value("_RaduisX"), Value("_RaduisY")), new Vector2(0.001f));
        var (turn, shrink, stretch) = (Value("_RotScale"), Value("_MaxPoint"), Value("_UVRate"));
        var (points, spots) = (new Vector2[(Columns + 1) * (Rows + 1)], new Vector2[(Columns + 1) * (Rows + 1)]);
        for (var i = 0; i < points.Length; i++)
        {
            var place = new Vector2((float)(i % (Columns + 1)) / Columns, (float)(i / (Columns + 1)) / Rows);
            points[i] = area.Min + place * area.Size;
            var away = place - new Vector2(0.5f);
            var far = Math.Min(1, (away / reach).Length());
            var pull = 1 - far * far * (3 - 2 * far);
            var spot = Vector2.Transform(away * area.Size, Matrix3x2.CreateRotation(-turn * pull)) / area.Size * (1 - shrink * pull) + away * stretch * pull;
            spots[i] = spot + new Vector2(0.5f);
        }
        return new Mesh(points, spots, triangles: Triangles);
    }

    private float Value(string name) => Material?.GetFloat(name) ?? 0;
}
