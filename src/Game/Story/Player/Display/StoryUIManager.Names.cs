// What the templates of the widgets are called.
public partial class StoryUIManager
{
    public const string UIMAINCHOICE_L = "UIMainChoiceL";
    public const string UIMAINCHOICE_R = "UIMainChoiceR";
    public const string UILOOKCHOICE = "UILookChoice";
    public const string UIPETCHOICE = "UIPetChoice";
    public const string UIWHOLEBODYCHOICE = "UIWholeBodyChoice";
    public const string UICONFIRMCHOICE = "UIConfirmChoice";
    public const string UINAMEINPUTCONFIRM = "UINameInputConfirm";
    public const string UITIMINGCHOICE_L = "UITimingChoiceL";
    public const string UITIMINGCHOICE_R = "UITimingChoiceR";
    public const string UIATTRIBUTEPREVIEW = "UIAttributePreview";
    public const string UICOMPONENTDISPLAYROOT = "UIComponentDisplayRoot";
    public const string PHONE_CHAT = "UIPhoneChat";
    public const string PHONE_SOCIAL_PLATFORM = "UIPhoneSocialPlatform";
    public const string SHOW_APPEARANCE = "UIShowAppearance";
    public const string NAME_INPUT = "UINameInput";
    public const string NAME_INPUT_GROUP = "UINameInputGroup";
    public const string NAME_GENDER_CHOICE = "UIGenderChoiceConfirm";
    public const string ATTRIBUTE_POPUP_L = "UIAttributePopupL";
    public const string ATTRIBUTE_POPUP_R = "UIAttributePopupR";
    public const string ATTRIBUTE_SUB_POPUP_L = "UIAttributeSubPopupL";
    public const string ATTRIBUTE_SUB_POPUP_R = "UIAttributeSubPopupR";
    public const string COMMON_POP_UP = "UICommonPopup";
    public const string ACHIEVEMENT_POP_UP = "UIAchievementPopup";
    public const string POP_COMMON_TOP_MESSAGE = "UIPopCommonTopMessage";
    public const string COMPUTER_SEARCH_VIEW = "UIComputerSearch";
    public const string TITLE_MESSAGE_TEXT = "UITitleMessageText";
    public const string INVENTORY_VIEW = "UIInventoryView";
    public const string IDEA_BOARD = "UIIdeaBoard";
    public const string INVENTORY_TUTORIAL_VIEW = "UIInventoryTutorial";
    public const string IDEA_BOARD_TUTORIAL_VIEW = "UIIdeaBoardTutorial";
    public const string TUTORIAL_VIEW = "UITutorialView";
    public const string TUTORIAL_INVISIBLE_MASK = "UITutorialInvisibleMask";
    public const string CHARACTERPOSTER = "UIOpenPoster";
    public const string UIAUTOPLAY = "UIAutoPlay";
    public const string VIDEOCALLVIEW = "UIVideoView";

    // The same in every theme
    public const string SCREEN_BTN = "ScreenBtn";
    public const string COMPLETE_VIEW_GRAY = "CompleteViewGray";
    public const string VIDEODEALSCENE = "VideoDealScene";

    // Folders of dialogue boxes
    public const string DIALOGUE = "Dialogue";
    public const string VIDEO_DIALOGUE = "VideoDialogue";
    public const string VIDEO_FULLRECT_DIALOGUE = "VideoFullRectDialogue";
    public const string PHONE_CALL_DIALOGUE = "PhoneCallDialogue";
    public const string TV_DIALOGUE = "TVDialogue";
}
