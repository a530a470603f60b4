using System.Numerics;

namespace Quorvel.UI;

/// <summary>A row, or a column, that comes to rest with one of its cells in the middle, larger than the others.</summary>
public sealed class PuzzleScrollView : ScrollView
{
    private const float Rest = 0.5f;

    [Field] private float MoveToCenterSpeed = 10, CenterScale = 1, UnCenterScale = 0.8f;

    private bool isCentering;

    /// <summary>Of the wheel's next notch: touch pads turn it little by little.</summary>
    private float turned;

    public int CenterIndex { get; private set; }

    /// <summary>Another cell came nearest to the middle.</summary>
    public event Action? OnCenterChildrenChanged;

    private List<SceneObject> Cells => [.. Content!.Object.Children.Where(static child => child.ActiveSelf)];

    public SceneObject? CurCenterChildItem => Cells.ElementAtOrDefault(CenterIndex);

    public float GetChildItemWidth(int index) => Cells[index].Box.Width;

    public float GetChildItemHeight(int index) => Cells[index].Box.Height;

    public void SetCenterChild(int index)
    {
        isCentering = true;
        Choose(index);
    }

    /// <summary>In the middle, as after a drag.</summary>
    public override void Reveal(UIRect part) => SetCenterChild(Cells.FindIndex(cell => cell.GetAllInChildren<UIRect>().Contains(part)));

    /// <summary>A notch of the wheel leads to the next cell.</summary>
    public override void OnScroll(PointerEvent pointer)
    {
        if (IsDragging)
            return;
        turned = turned * pointer.Wheel < 0 ? pointer.Wheel : turned + pointer.Wheel;
        var notches = (int)turned;
        turned -= notches;
        var next = Math.Clamp(CenterIndex - notches, 0, Math.Max(0, Cells.Count - 1));
        pointer.IsAtEnd = notches != 0 && next == CenterIndex;
        if (next != CenterIndex)
            SetCenterChild(next);
    }

    public override void OnBeginDrag(PointerEvent pointer)
    {
        isCentering = false;
        base.OnBeginDrag(pointer);
    }

    public override void OnDrag(PointerEvent pointer)
    {
        base.OnDrag(pointer);
        var cells = Cells;
        Choose(Enumerable.Range(0, cells.Count).MinBy(i => Math.Abs(Distance(cells[i]))));
    }

    public override void OnEndDrag(PointerEvent pointer)
    {
        base.OnEndDrag(pointer);
        Stop();
        isCentering = true;
    }

    protected override void OnLateUpdate()
    {
        base.OnLateUpdate();
        var cells = Cells;
        if (CenterIndex >= cells.Count)
            return;
        if (isCentering)
        {
            var way = Distance(cells[CenterIndex]);
            Content!.AnchoredPosition -= (Horizontal ? Vector2.UnitX : Vector2.UnitY) * way * Math.Clamp(MoveToCenterSpeed * Time.Delta, 0, 1);
            isCentering = Math.Abs(way) > Rest;
        }
        foreach (var cell in cells)
            cell.LocalScale = new Vector2(float.Lerp(CenterScale, UnCenterScale, Math.Min(1, Math.Abs(Distance(cell)) / Along(cell.Box.Size))));
    }

    private float Along(Vector2 way) => Horizontal ? way.X : way.Y;

    /// <summary>From the middle of the view, to the right or upwards.</summary>
    private float Distance(SceneObject cell) => Along(cell.Box.AreaIn(Viewport).Center - Viewport.Area.Center);

    private void Choose(int index)
    {
        if (index == CenterIndex)
            return;
        CenterIndex = index;
        OnCenterChildrenChanged?.Invoke();
    }
}
