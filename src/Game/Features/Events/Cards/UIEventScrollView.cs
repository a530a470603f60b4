/// <summary>The list of cards. While the page comes in, it holds still.</summary>
public sealed class UIEventScrollView : ScrollView
{
    private bool _canMove;

    public void SetMove(bool canMove) => _canMove = canMove;

    public override void OnDrag(PointerEvent pointer)
    {
        if (_canMove)
            base.OnDrag(pointer);
    }
}
