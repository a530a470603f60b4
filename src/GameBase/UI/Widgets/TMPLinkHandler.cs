namespace Quorvel.CoreUtil;

/// <summary>Taps on links inside the label beside it. A link that nobody handles is opened as an address.</summary>
public sealed class TMPLinkHandler : Component, IPointerClick
{
    [Field] public List<LinkHandleInfo> linkHandles = [];

    /// <summary>Hears of a tap beside all links, with null.</summary>
    [Field] public UIEvent<string?> nonLinkHandle = new();

    private Camera? uiCamera;

    /// <summary>For a label that players see through another camera than its canvas has. Null: through the canvas's own.</summary>
    public void SetUICamera(Camera? cam) => uiCamera = cam;

    public void OnPointerClick(PointerEvent pointer)
    {
        if (Get<Label>()?.LinkAt(pointer.Position, uiCamera) is not { } link)
            nonLinkHandle.Invoke(null);
        else if (linkHandles.Find(handle => handle.linkId == link) is { } handle)
            handle.linkHandle.Invoke(link);
        else
            PlatformUtil.OpenURL(link);
    }

    public sealed class LinkHandleInfo
    {
        [Field] public string linkId = "";

        /// <summary>Told the link's id.</summary>
        [Field] public UIEvent<string> linkHandle = new();
    }
}
