using Quorvel.UI;

public sealed class UIAchievementPopupModern : UIAchievementPopup
{
    [Field] private UITextLocalization title = null!, text = null!;

    public override void Init(LinePopup popup)
    {
        StoryUtility.SetTextLocalization(title, popup.GetTitle());
        StoryUtility.SetTextLocalization(text, popup.GetContent());
        SetLook(popup);
    }
}
