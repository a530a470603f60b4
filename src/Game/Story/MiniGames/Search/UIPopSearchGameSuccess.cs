using Quorvel.UI;

/// <summary>Tells that everything has been found.</summary>
public sealed class UIPopSearchGameSuccess : UIOrvaneAnimView
{
    /// <summary>Called when the view has gone.</summary>
    public Action? _OnClose { get; set; }

    public override void PostClose()
    {
        var onClose = _OnClose;
        _OnClose = null;
        onClose?.Invoke();
        base.PostClose();
    }
}
