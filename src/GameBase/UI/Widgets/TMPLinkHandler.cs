namespace Quorvel.CoreUtil;

/// <summary>Tells who follows a link of the label beside it. A link that nobody handles is opened as an address.</summary>
public sealed class TMPLinkHandler : TextLinks
{
    [Field] public List<LinkHandleInfo> linkHandles = [];

    /// <summary>Hears of a tap beside all links, with null.</summary>
    [Field] public UIEvent<string?> nonLinkHandle = new();

    /// <summary>For a label that players see through another camera than its canvas has. Null: through the canvas's own.</summary>
    public void SetUICamera(Camera? cam) => SeenBy = cam;

    protected override void Follow(string link)
    {
        if (linkHandles.Find(handle => handle.linkId == link) is { } handle)
            handle.linkHandle.Invoke(link);
        else
            PlatformUtil.OpenURL(link);
    }

    protected override void OnTapBeside() => nonLinkHandle.Invoke(null);

    public sealed class LinkHandleInfo
    {
        [Field] public string linkId = "";

        /// <summary>Told the link's id.</summary>
        [Field] public UIEvent<string> linkHandle = new();
    }
}
