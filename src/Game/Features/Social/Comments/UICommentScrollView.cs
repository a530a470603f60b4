namespace Quorvel.UI;

/// <summary>Tells when the player lets go of the list, or turns the wheel on at its end.</summary>
public sealed class UICommentScrollView : ScrollView
{
    private Action? _OnEndDragCall;

    /// <summary>The wheel turns on and on: each end of the list counts once.</summary>
    private float toldHeight;

    public void Register(Action? callback) => _OnEndDragCall = callback;

    public override void OnEndDrag(PointerEvent pointer)
    {
        base.OnEndDrag(pointer);
        _OnEndDragCall?.Invoke();
    }

    public override void OnScroll(PointerEvent pointer)
    {
        base.OnScroll(pointer);
        if (pointer.Wheel > 0)
            toldHeight = 0;
        else if (VerticalPosition <= 0 && Content is { } list && list.Height != toldHeight)
        {
            toldHeight = list.Height;
            _OnEndDragCall?.Invoke();
        }
    }
}
