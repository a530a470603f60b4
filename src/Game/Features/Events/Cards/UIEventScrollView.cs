/// <summary>The list of cards. While the page comes in, it holds still.</summary>
public sealed class UIEventScrollView : ScrollView
{
    private bool _canMove;

    /// <summary>A drag on the list itself, which a page may take for a swipe.</summary>
    public event Action<PointerEvent>? DragBegan, DragEnded;

    public void SetMove(bool canMove)
    {
        _canMove = canMove;
        if (!canMove)
            Stop();
    }

    public override void OnBeginDrag(PointerEvent pointer)
    {
        base.OnBeginDrag(pointer);
        DragBegan?.Invoke(pointer);
    }

    public override void OnDrag(PointerEvent pointer)
    {
        if (_canMove)
            base.OnDrag(pointer);
    }

    public override void OnEndDrag(PointerEvent pointer)
    {
        base.OnEndDrag(pointer);
        DragEnded?.Invoke(pointer);
    }
}
