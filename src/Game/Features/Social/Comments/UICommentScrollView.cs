namespace Quorvel.UI;

/// <summary>Tells when the player lets go of the list, or turns the wheel on at its end.</summary>
public sealed class UICommentScrollView : ScrollView
{
    private Action? _OnEndDragCall;

    public void Register(Action? callback) => _OnEndDragCall = callback;

    public override void OnEndDrag(PointerEvent pointer)
    {
        base.OnEndDrag(pointer);
        _OnEndDragCall?.Invoke();
    }

    public override void OnScroll(PointerEvent pointer)
    {
        base.OnScroll(pointer);
        if (pointer.Wheel < 0 && VerticalPosition <= 0)
            _OnEndDragCall?.Invoke();
    }
}
