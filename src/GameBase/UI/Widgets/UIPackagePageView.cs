using System.Numerics;

namespace Quorvel.UI;

/// <summary>A carousel has come to rest, on another page or on the same.</summary>
public sealed class ShowPackageAnimEvent : TamberGameEvent;

/// <summary>
/// Pages that follow the finger, come round again after the last, and turn by themselves. All stand in one container, which moves; a copy of
/// the page at one end stands beyond the other, so that the way never ends.
/// </summary>
public sealed class UIPackagePageView : Component, IPointerBeginDrag, IPointerDrag, IPointerEndDrag
{
    public enum Direction
    {
        Horizontal,
        Vertical,
    }

    private enum PageStatue
    {
        Showing,
        PlayAnim,
        Draging,
        Close,
    }

    [Field] private Direction direction;

    /// <summary>As large as this view's own object. A page's own place is its place in the content when the page is in view.</summary>
    [Field] private UIRect content = null!;

    /// <summary>From one page to the next.</summary>
    [Field] private float pageWidth = 100;

    /// <summary>The part of a page that a swipe must cover to turn it.</summary>
    [Field] private float threshold = 0.1f;

    /// <summary>Seconds for a page.</summary>
    [Field] private float moveSpeed = 0.5f;

    [Field] private Curve? moveCurve;
    [Field] private bool isAutoPlay = true;

    /// <summary>Seconds of rest.</summary>
    [Field] private float autoPlayTime = 5;

    private List<SceneObject> itemList = [];
    private SceneObject? TempItem;
    private Tween? autoPlayTween, dragTween;
    private PageStatue statue;
    private bool canDrag = true, isTempInLeft, hasDragDirection, isCorrectScroll = true;

    /// <summary>Of the page in view, the copy counted in.</summary>
    private int pageIndex;

    private float startPlace;

    /// <summary>Gets every drag as well.</summary>
    private ScrollView? ParentScroll;

    /// <summary>The page in view, in the order in which they were given.</summary>
    public int PagePointer { get; private set; }

    public int PageCount => itemList.Count;

    public UIRect Content => content;

    /// <summary>Nobody sees the pages: they stay, and rest anew when they are seen again.</summary>
    public bool IsCovered
    {
        get;
        set
        {
            if (field == value)
                return;
            field = value;
            StartAutoPlay();
        }
    }

    private bool IsPointedAt => Input.HasPointer && Object.Box.Area.Contains(Object.Box.FromScreen(Input.PointerPosition));

    /// <summary>Enter would press what is on the page in view.</summary>
    private bool IsChosenByKey => Focus.ShowsRing && Focus.Current?.GetInParents<UIPackagePageView>() == this;

    /// <summary>How far the way is behind, in canvas pixels.</summary>
    private float Place
    {
        get => direction == Direction.Horizontal ? -content.AnchoredPosition.X : content.AnchoredPosition.Y;
        set => content.AnchoredPosition = direction == Direction.Horizontal ? content.AnchoredPosition with { X = -value } : content.AnchoredPosition with { Y = value };
    }

    public void SetItem(SceneObject page) => itemList.Add(page);

    /// <summary>All at once.</summary>
    public void SetItemList(List<SceneObject> pages) => itemList = [.. pages];

    /// <summary>Leaves out the pages after so many.</summary>
    public void SetPageCount(int count) => itemList.RemoveRange(Math.Min(count, itemList.Count), Math.Max(0, itemList.Count - count));

    public void SetParentScroll(ScrollView? scroll) => ParentScroll = scroll;

    /// <summary>The pages themselves stay where they are.</summary>
    public void Clear()
    {
        autoPlayTween?.Kill();
        dragTween?.Kill();
        ClearItemList();
        statue = PageStatue.Close;
    }

    public void ClearItemList()
    {
        itemList.Clear();
        RemoveCopy();
        PagePointer = 0;
    }

    /// <summary>Once all are there. The first one comes into view.</summary>
    public void InitPages()
    {
        canDrag = itemList.Count > 1;
        if (!canDrag)
        {
            isAutoPlay = false;
            (pageIndex, Place) = (0, 0);
            Arrange();
            return;
        }
        PutCopy(isLeft: true);
        (pageIndex, Place) = (1, pageWidth);
        statue = PageStatue.Showing;
        StartAutoPlay();
    }

    public void StartAutoPlay()
    {
        if (!isAutoPlay)
            return;
        autoPlayTween?.Kill();
        autoPlayTween = Tweens.Call(autoPlayTime, () =>
        {
            if (Input.IsIdle || IsCovered || IsPointedAt || IsChosenByKey)
                StartAutoPlay();
            else if (statue == PageStatue.Showing && canDrag)
            {
                // A finger may be on its way to the page that leaves.
                var shield = UnreadShield.Raise(Object, Time.Now + moveSpeed);
                shield.WaitsForPause = false;
                shield.Box.Stretch();
                MoveTo(Place + pageWidth);
            }
        }).OwnedBy(this);
    }

    public void RefreshAutoAnim() => StartAutoPlay();

    /// <inheritdoc cref="CalculatePagePointer"/>
    public int CalculateItemList(int offset) => CalculatePagePointer(offset);

    /// <summary>The page that lies so many steps from the one in view. Beyond an end comes the other end.</summary>
    public int CalculatePagePointer(int offset)
    {
        var page = PagePointer + offset;
        if (page < 0)
            return Math.Max(0, PageCount - 1);
        return page < PageCount ? page : 0;
    }

    /// <summary>Degrees between a drag and the way of the pages, 0…90.</summary>
    public float GetIncludedAngle(float dx, float dy)
    {
        var (along, across) = direction == Direction.Horizontal ? (dx, dy) : (dy, dx);
        return float.RadiansToDegrees(MathF.Atan2(Math.Abs(across), Math.Abs(along)));
    }

    public void OnBeginDrag(PointerEvent pointer)
    {
        ParentScroll?.OnBeginDrag(pointer);
        hasDragDirection = false;
        if (statue != PageStatue.Showing || !canDrag)
            return;
        statue = PageStatue.Draging;
        autoPlayTween?.Kill();
        startPlace = Place;
    }

    public void OnDrag(PointerEvent pointer)
    {
        var way = pointer.Position - pointer.PressPosition;
        if (!hasDragDirection && way != Vector2.Zero)
        {
            hasDragDirection = true;
            isCorrectScroll = GetIncludedAngle(way.X, way.Y) < 45;
        }
        ParentScroll?.OnDrag(pointer);
        if (isCorrectScroll && statue == PageStatue.Draging)
            Place = startPlace + Along(way);
    }

    public void OnEndDrag(PointerEvent pointer)
    {
        ParentScroll?.OnEndDrag(pointer);
        if (statue != PageStatue.Draging)
            return;
        var way = Along(pointer.Position - pointer.PressPosition);
        MoveTo(Math.Abs(way) / pageWidth < threshold ? startPlace : pageWidth * (pageIndex + Math.Sign(way)));
    }

    protected override void OnUpdate()
    {
        var step = Input.WasPressed(Key.Right) ? 1 : Input.WasPressed(Key.Left) ? -1 : 0;
        if (step != 0 && statue == PageStatue.Showing && canDrag && IsChosenByKey && Focus.IsReachable(Focus.Current!))
            MoveTo(Place + step * pageWidth);
    }

    /// <summary>Towards later pages.</summary>
    private float Along(Vector2 way) => (direction == Direction.Horizontal ? -way.X : way.Y) / (Object.GetInParents<Canvas>()?.Outermost.ScaleFactor ?? 1);

    private void MoveTo(float place)
    {
        statue = PageStatue.PlayAnim;
        dragTween = Tween.Float(() => Place, value => Place = value, place, moveSpeed * Math.Abs(place - Place) / pageWidth)
            .Ease(moveCurve ?? Curve.Of(Ease.OutCubic)).OwnedBy(this).OnComplete(() =>
            {
                var step = (int)MathF.Round(place / pageWidth) - pageIndex;
                if (step != 0)
                {
                    Turn(step);
                    KeepChoice();
                }
                statue = PageStatue.Showing;
                TamberEventManager.Raise(new ShowPackageAnimEvent());
                StartAutoPlay();
            });
    }

    /// <summary>At an end of the way it is laid anew: the page in view stays, the copy stands on its other side.</summary>
    private void Turn(int step)
    {
        PagePointer = CalculatePagePointer(step);
        pageIndex += step;
        if (step > 0 && pageIndex >= itemList.Count)
        {
            if (!isTempInLeft)
                Rotate(from: 0, to: itemList.Count - 1);
            PutCopy(isLeft: false);
            pageIndex = itemList.Count - 1;
        }
        else if (step < 0 && pageIndex <= 0)
        {
            if (isTempInLeft)
                Rotate(from: itemList.Count - 1, to: 0);
            PutCopy(isLeft: true);
            pageIndex = 1;
        }
        Place = pageIndex * pageWidth;
    }

    /// <summary>Whoever has chosen something on the page that left goes on with the one that came.</summary>
    private void KeepChoice()
    {
        if (!IsChosenByKey || Focus.IsReachable(Focus.Current!))
            return;
        // Enter doesn't press a page whose middle is out of sight.
        ParentScroll?.Reveal(Object.Box);
        Focus.Set(content.Object.GetAllInChildren<Selectable>().Find(Focus.IsReachable) ?? Get<Selectable>(), showsRing: true);
    }

    private void Rotate(int from, int to)
    {
        var page = itemList[from];
        itemList.RemoveAt(from);
        itemList.Insert(to, page);
    }

    private void PutCopy(bool isLeft)
    {
        RemoveCopy();
        var page = isLeft ? itemList[^1] : itemList[0];
        TempItem = page.Instantiate(content.Object);
        // Where its edge is in sight, a tap on it means the page itself.
        foreach (var (copy, button) in TempItem.GetAllInChildren<Button>(includeInactive: true).Zip(page.GetAllInChildren<Button>(includeInactive: true)))
            if (!copy.Clicked.IsHeard)
            {
                copy.Clicked.AddListener(button.Click);
                // The page's own button is heard.
                copy.IsQuiet = true;
            }
        isTempInLeft = isLeft;
        Arrange();
    }

    private void RemoveCopy()
    {
        if (TempItem.Alive())
            TempItem.Destroy();
        TempItem = null;
    }

    private void Arrange()
    {
        var first = TempItem is not null && isTempInLeft ? 1 : 0;
        for (var i = 0; i < itemList.Count; i++)
            Put(itemList[i], first + i);
        if (TempItem is not null)
            Put(TempItem, isTempInLeft ? 0 : itemList.Count);

        void Put(SceneObject page, int index) => page.Box.AnchoredPosition = direction == Direction.Horizontal
            ? page.Box.AnchoredPosition with { X = index * pageWidth } : page.Box.AnchoredPosition with { Y = -index * pageWidth };
    }
}
