using System.Numerics;

/// <summary>Enlarges the element of a vertical list that is nearest to the list's position, and glides to one that is asked for.</summary>
public sealed class UguiScrollCentering : Component, IPointerBeginDrag, IPointerEndDrag
{
    private const float ScaleSeconds = 0.3f;

    /// <summary>The larger, the sooner the list arrives.</summary>
    [Field] private float scrollSpeed = 8;

    [Field] private SceneObject uUIGrid = null!;

    /// <summary>So many children at the beginning are no elements.</summary>
    [Field] private int inactiveChild;

    [Field] private Vector2 centeringScale = new(1.1f);

    private ScrollView scrollRect = null!;
    private SceneObject[] elements = [];
    private int initialPage, currentPage;
    private float? glideTo;

    public void SetInitialPage(int index) => initialPage = index;

    public int GetCurrentPageIndex() => currentPage;

    public int GetTotalPages() => elements.Length;

    public void SetCurrentPageIndex(int index) => SetCurrentPosition(index, withMove: true);

    public void ToPrevious() => SetCurrentPageIndex(Math.Max(0, currentPage - 1));

    public void ToNext() => SetCurrentPageIndex(Math.Min(elements.Length - 1, currentPage + 1));

    /// <param name="withMove">Glides there; else the list stands there at once.</param>
    public void SetCurrentPosition(int index, bool withMove)
    {
        glideTo = PositionOf(index);
        if (!withMove)
        {
            scrollRect.VerticalPosition = PositionOf(index);
            glideTo = null;
        }
        Choose(index);
    }

    public void OnBeginDrag(PointerEvent pointer) => glideTo = null;

    public void OnEndDrag(PointerEvent pointer) => Choose(FindNearest());

    protected override void OnCreate() => scrollRect = Get<ScrollView>()!;

    protected override void OnStart()
    {
        elements = [.. uUIGrid.Children.Skip(inactiveChild)];
        if (elements.Length > 0)
            SetCurrentPosition(initialPage, withMove: false);
    }

    protected override void OnUpdate()
    {
        if (elements.Length == 0)
            return;
        if (glideTo is { } target)
        {
            var position = float.Lerp(scrollRect.VerticalPosition, target, Math.Min(1, scrollSpeed * Time.Delta));
            var hasArrived = Math.Abs(position - target) < 0.001f;
            scrollRect.VerticalPosition = hasArrived ? target : position;
            if (hasArrived)
                glideTo = null;
        }
        else if (FindNearest() is var nearest && nearest != currentPage)
            Choose(nearest);
    }

    /// <summary>The first element is at the top, 1.</summary>
    private float PositionOf(int index) => elements.Length < 2 ? 1 : 1 - index / (float)(elements.Length - 1);

    private int FindNearest()
    {
        var position = scrollRect.VerticalPosition;
        var nearest = 0;
        for (var i = 1; i < elements.Length; i++)
            if (Math.Abs(PositionOf(i) - position) < Math.Abs(PositionOf(nearest) - position))
                nearest = i;
        return nearest;
    }

    private void Choose(int index)
    {
        currentPage = index;
        for (var i = 0; i < elements.Length; i++)
        {
            Tweens.KillTarget(elements[i]);
            elements[i].ScaleTo(i == index ? centeringScale : Vector2.One, ScaleSeconds);
        }
    }
}
