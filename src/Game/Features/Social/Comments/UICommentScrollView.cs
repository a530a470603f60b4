namespace Quorvel.UI;

/// <summary>Tells when the player lets go of the list.</summary>
public sealed class UICommentScrollView : ScrollView
{
    private Action? _OnEndDragCall;

    public void Register(Action? callback) => _OnEndDragCall = callback;

    public override void OnEndDrag(PointerEvent pointer)
    {
        base.OnEndDrag(pointer);
        _OnEndDragCall?.Invoke();
    }
}
