namespace Fablet.Engine;

/// <summary>Lets the player follow the links of the label beside it, by tap and by key.</summary>
public abstract class TextLinks : Selectable, IPointerClick
{
    /// <summary>The link that was tapped last; null when it was the text beside.</summary>
    private string? tapped;

    /// <summary>For a label that players see through another camera than its canvas has. Null: through the canvas's own.</summary>
    protected Camera? SeenBy { get; set; }

    internal override int PlaceCount => Get<Label>()?.Layout.Links.Count ?? 0;

    public void OnPointerClick(PointerEvent pointer)
    {
        if (!CanInteract)
            return;
        var (link, before) = (Get<Label>()?.LinkAt(pointer.Position, SeenBy), tapped);
        tapped = link;
        // Who missed a link taps again at once.
        if (IsSecondHalf() && link == before)
            return;
        if (link is not null)
            FollowAloud(link);
        else
            OnTapBeside();
    }

    protected abstract void Follow(string link);

    /// <summary>The text was tapped, and no link in it.</summary>
    protected virtual void OnTapBeside() { }

    internal override void Submit()
    {
        if (CanInteract && Focus.Place < PlaceCount)
            FollowAloud(Get<Label>()!.Layout.Links[Focus.Place].Id);
    }

    internal override IEnumerable<Rect> AreasOf(int place)
    {
        if (place >= PlaceCount)
            return [];
        var label = Get<Label>()!;
        var link = label.Layout.Links[place];
        return label.AreasOf(link.Start, link.End);
    }

    private void FollowAloud(string link)
    {
        Follow(link);
        Button.Sound?.Invoke();
    }
}
