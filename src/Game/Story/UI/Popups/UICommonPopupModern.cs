using Quorvel.UI;

public sealed class UICommonPopupModern : UICommonPopup
{
    [Field] private UITextLocalization desc = null!;

    public override void Init(LinePopup popup)
    {
        StoryUtility.SetTextLocalization(desc, popup.GetContent());
        SetLook(popup);
    }
}
