namespace Quorvel.CoreUtil;

/// <summary>Taps on links inside the label beside it. A link that nobody handles is opened as an address.</summary>
public sealed class TMPLinkHandler : Component, IPointerClick
{
    [Field] private List<LinkHandleInfo> linkHandles = [];

    /// <summary>A tap beside every link.</summary>
    [Field] private UIEvent nonLinkHandle = new();

    public void OnPointerClick(PointerEvent pointer)
    {
        if (Get<Label>()?.LinkAt(pointer.Position) is not { } link)
            nonLinkHandle.Invoke();
        else if (linkHandles.Find(handle => handle.linkId == link) is { } handle)
            handle.linkHandle.Invoke();
        else
            PlatformUtil.OpenURL(link);
    }

    public sealed class LinkHandleInfo
    {
        [Field] public string linkId = "";
        [Field] public UIEvent linkHandle = new();
    }
}
