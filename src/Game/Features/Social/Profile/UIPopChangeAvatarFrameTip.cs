/*
 * Shows a locked picture or frame with the text on how to get it. The static Show loads the panel,
 * fills it through Init and only then opens it; without a window manager or a panel it does
 * nothing.
 */
namespace Quorvel.UI;

/// <summary>Tells how to get a picture or a frame that is still locked.</summary>
public sealed class UIPopChangeAvatarFrameTip : UIOrvaneAnimView
{
    [Field] private SceneObject FrameNode = null!;
    [Field] private Image AvatarImage = null!;
    [Field] private UITextLocalization tipText = null!;

    public static void Show(int id, string tipKey, bool isFrame)
    {
        if (WindowManager.Instance?.LoadPanel<UIPopChangeAvatarFrameTip>(nameof(UIPopChangeAvatarFrameTip)) is not { } view)
            return;
        view.Init(id, tipKey, isFrame);
        view.Open();
    }

    public override void Open() => OpenWith(Manager, overlap: true);

    public void Init(int id, string tipKeyString, bool isFrame)
    {
        // Just one of the two is on, so the same panel serves both kinds.
        FrameNode.SetActive(isFrame);
        AvatarImage.Object.SetActive(!isFrame);
        if (!isFrame)
            ProfilePictures.Show(AvatarImage, id);
        else
            ProfilePictures.PutFrame(FrameNode, id)?.SetBgMask();
        tipText.text = tipKeyString;
    }
}
