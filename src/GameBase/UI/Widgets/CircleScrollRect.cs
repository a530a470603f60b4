using System.Numerics;

namespace Quorvel.UI;

/// <summary>
/// A wheel of items that follows the finger and settles with one item on the middle place. With more entries than visible places it turns
/// endlessly through them; else it stands still. Angle 0 is straight up, growing ones go anticlockwise.
/// </summary>
public sealed class CircleScrollRect : Component, IPointerBeginDrag, IPointerDrag, IPointerEndDrag
{
    /// <summary>Items are bound anew only when the middle one is that near to its place (degrees).</summary>
    private const float BindRange = 5;

    /// <summary>Of the finger on the screen.</summary>
    public enum Direction
    {
        None,
        Up,
        Down,
        Left,
        Right,
    }

    public enum RotationDirection
    {
        AntiClockwise = -1,
        None,
        Clockwise,
    }

    [Field] private List<CircleScrollRectItemBase> listItems = [];
    [Field] private int middelIndex;

    /// <summary>So many of the places are not shown.</summary>
    [Field] private int hideCount;

    /// <summary>Where the first place is.</summary>
    [Field] private float angleOffset;

    [Field] private float distance = 50;

    /// <summary>Degrees for a canvas pixel of the finger's way.</summary>
    [Field] private float rollingSensitivity = 1;

    [Field] private float adsorbentDuration = 0.5f;

    /// <summary>While set, the wheel takes no drags.</summary>
    [Field] public bool isAdsorbent;

    private readonly List<float> homeAngles = [];
    private readonly List<int> shownPlaces = [];
    private Vector2 lastPointer;
    private Tween? settling;

    public int MiddelDataIndex { get; private set; }

    public int MiddelItemIndex { get; private set; }

    public List<CircleScrollData> DataList { get; private set; } = [];

    /// <summary>The wheel turns. Once true, it stays so for later entries.</summary>
    public bool CouldRow { get; private set; }

    private bool TakesDrags => CouldRow && !isAdsorbent;

    /// <param name="curMiddelDataIndex">In the middle when the wheel turns.</param>
    /// <param name="fixMiddelDataIndex">In the middle when it stands still.</param>
    public void Init(List<CircleScrollData>? dataList, int curMiddelDataIndex, int fixMiddelDataIndex)
    {
        if (listItems.Count == 0 || dataList is null or { Count: 0 })
            return;
        settling?.Kill();
        DataList = dataList;
        var visible = listItems.Count - hideCount;
        CouldRow |= visible < dataList.Count;
        MiddelDataIndex = CouldRow ? curMiddelDataIndex : fixMiddelDataIndex;
        for (var i = 0; i < listItems.Count; i++)
        {
            listItems[i].isActive = CouldRow || i < dataList.Count;
            listItems[i].Object.SetActive(listItems[i].isActive);
        }

        var step = 360 / listItems.Count;
        homeAngles.Clear();
        for (var i = 0; i < listItems.Count; i++)
        {
            listItems[i].SetItemConfig(i);
            listItems[i].curPosIndex = i;
            listItems[i].curAngle = angleOffset + i * step;
            homeAngles.Add(listItems[i].curAngle);
            Place(listItems[i], listItems[i].curAngle);
        }
        MiddelItemIndex = middelIndex;
        shownPlaces.Clear();
        for (var i = -(visible / 2); i <= visible / 2; i++)
            shownPlaces.Add(middelIndex + i);
        BindAround(firstSide: -1);
        RefreshHideState();
    }

    public void OnBeginDrag(PointerEvent pointer)
    {
        if (TakesDrags)
            BeginDrag(pointer);
    }

    /// <summary>For owners that hand on drags from elsewhere.</summary>
    public void BeginDrag(PointerEvent pointer)
    {
        settling?.Kill();
        lastPointer = pointer.Position;
    }

    public void OnDrag(PointerEvent pointer)
    {
        if (!TakesDrags)
            return;
        var move = Object.Box.FromScreen(pointer.Position) - Object.Box.FromScreen(lastPointer);
        var degrees = rollingSensitivity * move.Length();
        if (GetRotation(GetDirection(move), pointer.Position) is not RotationDirection.None and var rotation)
        {
            var turn = -(int)rotation * degrees;
            foreach (var item in listItems)
            {
                item.curAngle += turn;
                Place(item, item.curAngle);
            }
            FindMiddle();
        }
        lastPointer = pointer.Position;
        RefreshHideState();
    }

    public void OnEndDrag(PointerEvent pointer)
    {
        if (TakesDrags)
            EndDrag(pointer);
    }

    public void EndDrag(PointerEvent pointer)
    {
        if (listItems.Count == 0)
            return;
        var middle = listItems[MiddelItemIndex];
        var rest = homeAngles[middle.curPosIndex] - middle.curAngle;
        if (rest != 0)
        {
            var from = listItems.ConvertAll(item => item.curAngle);
            // The stored angles go along, so that the next drag begins where the items are drawn. A quick drag has passed the places at
            // which items are bound: that is made up for in the end.
            settling = Tween.Run(adsorbentDuration, part =>
            {
                for (var i = 0; i < listItems.Count; i++)
                {
                    listItems[i].curAngle = from[i] + rest * part;
                    Place(listItems[i], listItems[i].curAngle);
                }
                RefreshHideState();
            }).OwnedBy(this).OnComplete(RefreshItemData);
        }
        RefreshItemData();
    }

    private static Direction GetDirection(Vector2 move) =>
        move == Vector2.Zero ? Direction.None
        : Math.Abs(move.X) > Math.Abs(move.Y) ? move.X > 0 ? Direction.Right : Direction.Left
        : move.Y > 0 ? Direction.Up : Direction.Down;

    private RotationDirection GetRotation(Direction direction, Vector2 pointer)
    {
        var center = Canvas.WorldToScreen(Object, new Vector2(Object.Position.X, Object.Position.Y));
        var isClockwise = direction switch
        {
            Direction.Right => pointer.Y >= center.Y,
            Direction.Left => pointer.Y < center.Y,
            Direction.Up => pointer.X < center.X,
            _ => pointer.X >= center.X,
        };
        if (direction == Direction.None)
            return RotationDirection.None;
        return isClockwise ? RotationDirection.Clockwise : RotationDirection.AntiClockwise;
    }

    private void FindMiddle()
    {
        var nearest = listItems.MinBy(item => Math.Abs(item.curAngle - homeAngles[middelIndex]))!;
        MiddelItemIndex = nearest.itemListIndex;
        MiddelDataIndex = nearest.contentListIndex;
        for (var i = 0; i < listItems.Count; i++)
            listItems[i].curPosIndex = (i + middelIndex + listItems.Count - MiddelItemIndex) % listItems.Count;
        RefreshItemData();
    }

    private void RefreshItemData()
    {
        if (Math.Abs(listItems[MiddelItemIndex].curAngle - homeAngles[middelIndex]) <= BindRange)
            BindAround(firstSide: 1);
    }

    /// <summary>The middle item first, then its neighbours on both sides in turn, further and further out.</summary>
    private void BindAround(int firstSide)
    {
        Bind(0);
        for (var bound = 1; bound < listItems.Count; bound++)
            Bind((bound + 1) / 2 * (bound % 2 == 1 ? firstSide : -firstSide));

        void Bind(int offset)
        {
            var data = Wrap(MiddelDataIndex + offset, DataList.Count);
            listItems[Wrap(MiddelItemIndex + offset, listItems.Count)].UpdateContent(DataList[data], data);
        }
    }

    private void RefreshHideState()
    {
        foreach (var item in listItems)
            item.ShowItem(shownPlaces.Contains(item.curPosIndex), homeAngles[item.curPosIndex]);
    }

    private void Place(CircleScrollRectItemBase item, float degrees)
    {
        var (sin, cos) = MathF.SinCos(degrees * MathF.PI / 180);
        item.Object.LocalPosition = new Vector3(-sin * distance, cos * distance, 0);
    }

    private static int Wrap(int value, int count) => (value % count + count) % count;
}
