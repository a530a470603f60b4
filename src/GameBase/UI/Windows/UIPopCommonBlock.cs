namespace Quorvel.UI;

/// <summary>Keeps the player's taps from everything, or lets them through again.</summary>
public sealed class BlockUserInput(bool bBlock, bool bWithImage) : TamberGameEvent
{
    public readonly bool bBlockInput = bBlock, bImage = bWithImage;
}

/// <summary>Covers the whole screen and swallows all taps.</summary>
public sealed class UIPopCommonBlock : UIOrvaneAnimView
{
    /// <summary>What can be seen of it.</summary>
    [Field] private SceneObject? ImageObject;

    public void SetImage(bool isShow) => ImageObject?.SetActive(isShow);

    public override void Open() => OpenWith(Manager, overlap: true);
}
