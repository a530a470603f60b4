using System.Numerics;

namespace Fablet.Engine;

/// <summary>Children of one size in rows, from the top left.</summary>
public sealed class GridLayout : LayoutGroup
{
    private Vector2 cellSize = new(100, 100), fewCellSize, spacing;
    private int few, columns, rows;
    private bool centersRows, fillsRows;

    [Field("cellSize")]
    public Vector2 CellSize
    {
        get => cellSize;
        set => Change(ref cellSize, value);
    }

    /// <summary>Up to so many children have <see cref="FewCellSize"/> instead: they would look lost on a large page.</summary>
    [Field("few")]
    public int Few
    {
        get => few;
        set => Change(ref few, value);
    }

    [Field("fewCellSize")]
    public Vector2 FewCellSize
    {
        get => fewCellSize;
        set => Change(ref fewCellSize, value);
    }

    [Field("spacing")]
    public Vector2 Spacing
    {
        get => spacing;
        set => Change(ref spacing, value);
    }

    /// <summary>0: as many as the width holds.</summary>
    [Field("columns")]
    public int Columns
    {
        get => columns;
        set => Change(ref columns, value);
    }

    /// <summary>With more than 0 the children fill column after column of this height.</summary>
    [Field("rows")]
    public int Rows
    {
        get => rows;
        set => Change(ref rows, value);
    }

    /// <summary>A last row that isn't full stands in the middle.</summary>
    [Field("centersRows")]
    public bool CentersRows
    {
        get => centersRows;
        set => Change(ref centersRows, value);
    }

    /// <summary>The last child takes what is left of its row.</summary>
    [Field("fillsRows")]
    public bool FillsRows
    {
        get => fillsRows;
        set => Change(ref fillsRows, value);
    }

    public override LengthWish Measure(int axis)
    {
        var count = CollectMembers().Count;
        var (across, down) = Shape(count);
        if (axis == 0 && columns <= 0 && rows <= 0)
        {
            // Free to break where it likes: one column is enough, a square is nicest.
            var nicest = (int)MathF.Ceiling(MathF.Sqrt(count));
            return new LengthWish(Length(0, Math.Min(1, count), count), Length(0, nicest, count), -1);
        }
        var length = Length(axis, axis == 0 ? across : down, count);
        return new LengthWish(length, length, -1);
    }

    public override void Arrange(int axis)
    {
        var members = CollectMembers();
        var (across, down) = Shape(members.Count);
        var size = SizeOf(members.Count)[axis];
        var step = size + spacing[axis];
        var start = StartOf(axis, Length(axis, axis == 0 ? across : down, members.Count) - PaddingOf(axis));
        for (var i = 0; i < members.Count; i++)
        {
            var cell = rows > 0 ? (X: i / down, Y: i % down) : (X: i % across, Y: i / across);
            var missing = axis == 0 && centersRows && rows <= 0 && cell.Y == down - 1 ? across * down - members.Count : 0;
            var left = axis == 0 && fillsRows && i == members.Count - 1 ? Math.Max(columns, across) - 1 - cell.X : 0;
            members[i].PlaceByLayout(axis, start + (axis == 0 ? cell.X + missing / 2f : cell.Y) * step, size + left * step);
        }
    }

    private (int Across, int Down) Shape(int count)
    {
        if (count == 0)
            return (0, 0);
        if (rows > 0)
        {
            var down = Math.Min(rows, count);
            return ((count + down - 1) / down, down);
        }
        var room = Box.Width - PaddingOf(0) + spacing.X;
        var across = Math.Min(count, columns > 0 ? columns : Math.Max(1, (int)((room + 0.01f) / Math.Max(1, SizeOf(count).X + spacing.X))));
        return (across, (count + across - 1) / across);
    }

    private Vector2 SizeOf(int count) => count <= few ? fewCellSize : cellSize;

    /// <param name="count">Of all children.</param>
    private float Length(int axis, int cells, int count) => PaddingOf(axis) + cells * SizeOf(count)[axis] + Math.Max(0, cells - 1) * spacing[axis];
}
