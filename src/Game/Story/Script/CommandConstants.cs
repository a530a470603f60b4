/// <summary>The words of the script language, letter for letter. Keywords, parameters and marks are compared exactly.</summary>
public static class CommandConstants
{
    // Story block and paragraph markers
    public const string START = "Start";
    public const string FINISH = "Finish";
    public const string PARASTART = "ParaStart";
    public const string PARAEND = "ParaEnd";

    // Speakers of special kind
    public const string NARRATOR = "Narrator";
    public const string TUTORIAL = "Tutorial";

    // Emotions (lower case)
    public const string ANGRY = "angry";
    public const string CRY = "cry";
    public const string LAUGH = "laugh";
    public const string SAD = "sad";
    public const string SHY = "shy";
    public const string SMILE = "smile";
    public const string AMAZED = "amazed";
    public const string FLIRTY = "flirty";
    public const string NERVOUS = "nervous";

    // Talking modes
    public const string SHOUT = "Shout";
    public const string THINK = "Think";
    public const string TALK = "Talk";

    // Model zoom keywords and sizes
    public const string MODEL_ZOOM_CLOSE = "ModelZoom Close";
    /// <summary>
    /// Keyword and size in one literal with exactly one blank between them. It does not follow
    /// MODEL_ZOOM or HALF when one of those is changed.
    /// </summary>
    public const string MODEL_ZOOM_HALF = "ModelZoom Half";
    public const string MODEL_ZOOM_FULL = "ModelZoom Full";
    /// <summary>
    /// The joined forms above begin with this word, so a prefix test for it matches them too.
    /// </summary>
    public const string MODEL_ZOOM = "ModelZoom";
    public const string CLOSE = "Close";
    public const string HALF = "Half";
    public const string LOWHALF = "LowHalf";
    public const string FULL = "Full";

    // Camera moves and zooms, directions and curves
    public const string CAMERA_MOVE = "CameraMove";
    public const string LEFT = "Left";
    public const string MIDDLE = "Middle";
    public const string RIGHT = "Right";
    /// <summary>
    /// Second of five in CAMERA_MOVE_DIRECTIONS. As those are evenly spaced, positions 0 to 4 put
    /// it a quarter of the way from left to right, and Right_Middle at three quarters.
    /// </summary>
    public const string LEFT_MIDDLE = "Left_Middle";
    public const string RIGHT_MIDDLE = "Right_Middle";
    public const string CAMERA_ZOOM = "CameraZoom";
    public const string IN_OUT_SINE = "InOutSine";
    public const string LINEAR = "Linear";

    // Effects: kinds, character sides, keywords
    public const string SCREEN = "Screen";
    /// <summary>
    /// Begins with "Front", so the whole word has to be compared to tell it from FRONT. The hyphen
    /// is part of it.
    /// </summary>
    public const string FRONT_CHAR_SCREEN = "FrontChar-Screen";
    public const string SCENE = "Scene";
    public const string FRONT = "Front";
    public const string BACK = "Back";
    public const string EFFECT = "Effect";
    public const string ADD_EFFECT = "AddEffect";
    public const string REMOVE_EFFECT = "RemoveEffect";

    // Items
    public const string GAIN_ITEM = "GainItem";

    // Video call settings
    public const string VIDEO_CALL_TOP = "VideoCallTop";
    /// <summary>
    /// A script has to write "VideoCallButtom" exactly so to match.
    /// </summary>
    public const string VIDEO_CALL_BUTTOM = "VideoCallButtom";
    /// <summary>
    /// The value is "Incoming" alone, without the "VideoCall" that the two words before it carry.
    /// </summary>
    public const string VIDEO_CALL_INCOMING = "Incoming";

    // Keywords of device, overlay and view blocks
    public const string ADD_PHONE_CALL = "AddPhoneCall";
    public const string REMOVE_PHONE_CALL = "RemovePhoneCall";
    public const string ADD_CHAT = "AddChat";
    public const string REMOVE_CHAT = "RemoveChat";
    public const string ADD_COMPUTER_SEARCH = "AddComputerSearch";
    public const string REMOVE_COMPUTER_SEARCH = "RemoveComputerSearch";
    public const string ADD_VIDEO_CALL = "AddVideoCall";
    public const string REMOVE_VIDEO_CALL = "RemoveVideoCall";
    public const string ADD_LETTER = "AddLetter";
    public const string REMOVE_LETTER = "RemoveLetter";
    public const string ADD_ANIM = "AddAnim";
    public const string REMOVE_ANIM = "RemoveAnim";
    public const string ADD_ARTICLE = "AddArticle";
    public const string REMOVE_ARTICLE = "RemoveArticle";
    /// <summary>
    /// The only word in this group without a partner that removes what it adds.
    /// </summary>
    public const string PLAY_CG = "PlayCG";
    /// <summary>
    /// Case counts: the value has a small "u", so "AddPopUp" is a different word.
    /// </summary>
    public const string ADD_POP_UP = "AddPopup";
    public const string REMOVE_POP_UP = "RemovePopup";
    public const string ADD_SEARCH_TEXT = "AddSearchText";
    public const string REMOVE_SEARCH_TEXT = "RemoveSearchText";
    public const string ADD_TV = "AddTV";
    public const string REMOVE_TV = "RemoveTV";

    // Multi-line comments
    public const string MULTICOMMENTSSTART = "/*";
    public const string MULTICOMMENTSEND = "*/";

    // Choice blocks
    public const string START_CHOICE = "StartChoice";
    public const string END_CHOICE = "EndChoice";

    // Parameters in parentheses
    public const string LOOP = "Loop";
    /// <summary>
    /// Like the other option parameters, a case label in LineOption.ReadParam. That needs a const;
    /// a static readonly field would not compile there.
    /// </summary>
    public const string COST = "Cost";
    public const string COST_TYPE = "CostType";
    public const string TIME = "Time";
    public const string POSITION = "Position";
    public const string DISPLAY_MODE = "DisplayMode";
    public const string HIDE_WHEN = "HideWhen";
    public const string LOCK_WHEN = "LockWhen";
    public const string SHOW_ICON = "ShowIcon";
    /// <summary>
    /// PARAM_NAMES lists it before "Item". The other way round, "ItemFile ring" would be read under
    /// "Item", because it begins with that.
    /// </summary>
    public const string ITEM_FILE = "ItemFile";
    public const string SHOW_VALUE = "ShowValue";
    public const string SHOW_LEFT = "ShowLeft";
    public const string FILE = "File";
    public const string COLOR = "Color";
    public const string CONDITION = "Condition";
    /// <summary>
    /// Also the CostType that a LineOption keeps when its brackets name no price.
    /// </summary>
    public const string DEFAULT = "Default";
    /// <summary>
    /// Differs from DEFAULT in case alone. Under exact comparison neither stands in for the other.
    /// </summary>
    public const string LOW_DEFAULT = "default";
    public const string FACE = "Face";
    public const string HAIR = "Hair";
    public const string OUTFIT = "Outfit";
    public const string ATTACH = "Attach";
    public const string EMOTION = "Emotion";
    public const string STATE = "State";
    public const string MODE = "Mode";
    /// <summary>
    /// In an option this is the third word of Cost, as in "Cost Diamond 25 FreeWhen HasItem key";
    /// LineOption takes what follows as the condition.
    /// </summary>
    public const string FREE_WHEN = "FreeWhen";
    public const string TAG_NAME = "TagName";
    public const string TITLE = "Title";
    public const string TYPE = "Type";
    public const string ITEM = "Item";
    public const string NAME = "Name";
    public const string DEVICE = "Device";
    public const string CHAR = "Char";
    /// <summary>
    /// Begins with CHAR, so PARAM_NAMES has to list it first. With "Char" in front, "CharName Anna"
    /// would be read under that.
    /// </summary>
    public const string CHARNAME = "CharName";
    public const string SECONDNAME = "SecondName";
    public const string ADDITION = "Addition";
    public const string NOFRAME = "NoFrame";
    public const string SIGNATURE = "Signature";
    public const string HEADLINE = "Headline";
    public const string LETTER = "Letter";
    public const string NEGATIVE = "Negative";
    public const string REVERSE = "Reverse";
    public const string ACCESSORY = "Accessory";
    public const string CONTENT = "Content";
    public const string TIP = "Tip";
    /// <summary>
    /// Options give their CrossType under TYPE. This word is not in LineOption.ParamNames, so
    /// CheckParams reports it there.
    /// </summary>
    public const string CROSSTYPE = "CrossType";
    public const string UNLOCKWHEN = "UnlockWhen";
    public const string DISPLAY_NAME = "DisplayName";
    public const string AVATAR_NAME = "AvatarName";
    public const string AVATAR_TYPE = "AvatarType";
    public const string COMMENT = "Comment";
    public const string LIKE = "Like";
    public const string PICTURE = "Picture";
    public const string VIDEO = "Video";
    public const string TAG = "Tag";

    // Predicate words
    public const string HAS_ITEM = "HasItem";
    /// <summary>
    /// Stands before what it asks about, as HAS_ITEM does in "HasItem key", and not between two
    /// values like a comparison sign.
    /// </summary>
    public const string IS_WEARING = "IsWearing";
    public const string GENDER = "Gender";
    public const string HAS_INVENTORY = "HasInventory";
    public const string INVENTORY_COUNT = "InventoryCount";
    public const string HAS_IDEABOARD = "HasIdeaBoard";
    public const string IDEABOARD_COUNT = "IdeaBoardCount";
    public const string RACE = "Race";

    // Condition statements
    public const string IF = "If";
    /// <summary>
    /// Begins with "Else", so code that goes by beginnings has to ask for this word before ELSE.
    /// The "i" is small, as in "Endif".
    /// </summary>
    public const string ELSEIF = "Elseif";
    public const string ELSE = "Else";
    public const string ENDIF = "Endif";

    // Attribute statements
    public const string SET_ATTRIBUTE = "SetAttribute";
    public const string ADD_ATTRIBUTE = "AddAttribute";
    public const string SUB_ATTRIBUTE = "SubAttribute";

    // Mini-game and loop-dialog keywords
    public const string INIT_MINIGAME = "InitMiniGame";
    public const string PLAY_MINIGAME = "PlayMiniGame";
    /// <summary>
    /// The value is the loop dialog keyword, whatever the constant is called. LineLoopDialog hands
    /// it to its base class together with END_SEARCH_ANALY, as the pair that opens and closes the
    /// block.
    /// </summary>
    public const string START_SEARCH_ANALY = "StartLoopDialog";
    public const string END_SEARCH_ANALY = "EndLoopDialog";

    // Shake kinds
    public const string JITTER = "jitter";
    /// <summary>
    /// Small letters, like the emotions and unlike the statement keywords; "Attention" is not equal
    /// to it.
    /// </summary>
    public const string ATTENTION = "attention";

    // Audio statements
    public const string PLAY_MUSIC = "PlayMusic";
    public const string STOP_MUSIC = "StopMusic";
    public const string PLAY_SOUND = "PlaySound";
    public const string STOP_SOUND = "StopSound";

    // Further statement keywords
    public const string GENDER_CHOOSE = "GenderChoose";
    public const string NAME_INPUT = "NameInput";
    public const string ITEM_DISPLAY = "ItemDisplay";
    public const string ADD_INVENTORYITEM = "AddInventoryItem";
    public const string OPEN_INVENTORY = "OpenInventory";
    /// <summary>
    /// Begins with the whole of OPEN_INVENTORY. Exact comparison keeps the two statements apart; a
    /// prefix test would have to try the longer word first.
    /// </summary>
    public const string OPEN_INVENTORY_TUTORIALSTEP1 = "OpenInventoryTutorialStep1";
    public const string OPEN_INVENTORY_TUTORIALSTEP2 = "OpenInventoryTutorialStep2";
    public const string ADD_IDEABOARDITEM = "AddIdeaBoardItem";
    public const string OPEN_IDEABOARD = "OpenIdeaBoard";
    /// <summary>
    /// Each step is a keyword of its own, with its number as the last character. A further step
    /// needs a further constant, since nothing here builds the words from a count.
    /// </summary>
    public const string OPEN_IDEABOARD_TUTORIALSTEP1 = "OpenIdeaBoardTutorialStep1";
    public const string OPEN_IDEABOARD_TUTORIALSTEP2 = "OpenIdeaBoardTutorialStep2";
    public const string OPEN_IDEABOARD_TUTORIALSTEP3 = "OpenIdeaBoardTutorialStep3";
    public const string OPEN_IDEABOARD_TUTORIALSTEP4 = "OpenIdeaBoardTutorialStep4";
    public const string OPEN_POSTER = "OpenPoster";
    public const string AUTO_PLAY = "AutoPlay";
    public const string START_PLAY_MINIGAME = "StartPlayMiniGame";
    public const string END_PLAY_MINIGAME = "EndPlayMiniGame";

    // Keywords of further blocks
    public const string START_LOOK_CHOICE = "StartLookChoice";
    /// <summary>
    /// Not in START_APPEARANCE, and its partner is not in END_APPEARANCE, so code that goes by
    /// those lists does not take a look choice for one of them.
    /// </summary>
    public const string END_LOOK_CHOICE = "EndLookChoice";
    /// <summary>
    /// Written out again in START_APPEARANCE, as are the other keywords there. A change has to be
    /// made in both places, or list and constant no longer agree.
    /// </summary>
    public const string START_FACE_CHOICE = "StartFaceChoice";
    public const string END_FACE_CHOICE = "EndFaceChoice";
    public const string START_HAIR_CHOICE = "StartHairChoice";
    public const string END_HAIR_CHOICE = "EndHairChoice";
    public const string START_OUTFIT_CHOICE = "StartOutfitChoice";
    public const string END_OUTFIT_CHOICE = "EndOutfitChoice";
    public const string START_WHOLE_BODY_CHOICE = "StartWholeBodyChoice";
    public const string END_WHOLE_BODY_CHOICE = "EndWholeBodyChoice";
    public const string START_MULTI_CHOICE = "StartMultiChoice";
    public const string END_MULTI_CHOICE = "EndMultiChoice";
    public const string START_CONFIRM = "StartConfirm";
    public const string END_CONFIRM = "EndConfirm";
    public const string START_ITEM_CHOICE = "StartItemChoice";
    public const string END_ITEM_CHOICE = "EndItemChoice";
    public const string START_SHOW_APPEARANCE = "StartShowAppearance";
    public const string END_SHOW_APPEARANCE = "EndShowAppearance";
    public const string START_NAME_INPUT = "StartNameInput";
    public const string END_NAME_INPUT = "EndNameInput";
    public const string START_PET_CHOICE = "StartPetChoice";
    public const string END_PET_CHOICE = "EndPetChoice";
    public const string START_ACCESSORY_CHOICE = "StartAccessoryChoice";
    public const string END_ACCESSORY_CHOICE = "EndAccessoryChoice";
    public const string START_INSERT_GROUP = "StartInsertGroup";
    public const string END_INSERT_GROUP = "EndInsertGroup";
    public const string START_INSERT_OPTION = "StartInsertOption";
    public const string END_INSERT_OPTION = "EndInsertOption";
    public const string OPEN_INSERT_OPTION = "OpenInsertOption";
    /// <summary>
    /// Ends in "Choice", while GENDER_CHOOSE ends in "Choose". They are two keywords, and one does
    /// not match the other.
    /// </summary>
    public const string START_GENDERCHOICE = "StartGenderChoice";
    public const string END_GENDERCHOICE = "EndGenderChoice";
    public const string START_WRITE_LETTER = "StartWriteLetter";
    public const string END_WRITE_LETTER = "EndWriteLetter";
    /// <summary>
    /// The keyword letter for letter: a script line has to say "DestoryWriteLetter". Changing the
    /// value here alone would leave such lines unmatched.
    /// </summary>
    public const string DESTORY_WRITE_LETTER = "DestoryWriteLetter";
    /// <summary>
    /// Contained in the three words above, so a search inside a line finds it in those as well.
    /// </summary>
    public const string WRITE_LETTER = "WriteLetter";
    public const string ADD_SOCIAL_PLATFORM = "AddSocialPlatform";
    public const string REMOVE_SOCIAL_PLATFORM = "RemoveSocialPlatform";
    public const string ADD_TWEET = "AddTweet";
    public const string ADD_COMMENT = "AddComment";
    public const string START_COMPONENT_CHOICE = "StartComponentChoice";
    public const string END_COMPONENT_CHOICE = "EndComponentChoice";
    public const string START_COMPONENT_DISPLAY = "StartComponentDisplay";
    public const string END_COMPONENT_DISPLAY = "EndComponentDisplay";
    public const string DISPLAY_MODULE = "DisplayModule";
    public const string OPERATION_MODULE = "OperationModule";
    public const string START_CONDITION = "StartCondition";
    public const string END_CONDITION = "EndCondition";

    // Name placeholders, character kinds and gender marks
    public const string CUSTOM_NAME = "CustomName";
    public const string GENDER_KEY = "GenderKey";
    public const string MC = "MC";
    public const string LI = "LI";
    public const string NPC = "NPC";
    /// <summary>
    /// "MC" begins with this letter too, so it only works as a mark when the whole word is
    /// compared.
    /// </summary>
    public const string MALE = "M";
    public const string FEMALE = "F";
    /// <summary>
    /// MC and _MALE joined, "MC" + "_M", but written out, so it has to change together with them.
    /// MC_FEMALE is made in the same way.
    /// </summary>
    public const string MC_MALE = "MC_M";
    public const string MC_FEMALE = "MC_F";
    /// <summary>
    /// A tail for a longer name, where MALE is the bare mark: "MC_M" ends in it, "MC_F" does not.
    /// </summary>
    public const string _MALE = "_M";
    public const string _FEMALE = "_F";

    // Delay, route and option markers
    public const string DELAY = "Delay";
    public const string START_ROUTE = "StartRoute";
    public const string END_ROUTE = "EndRoute";
    public const string START_OPTIONS = "StartOptions";
    public const string END_OPTIONS = "EndOptions";

    // Currencies
    public const string DIAMOND = "Diamond";
    /// <summary>
    /// LineOption does not compare the currency when it reads a price: "Cost Ticket 5" gives the
    /// type "Ticket" and the amount 5 without a report.
    /// </summary>
    public const string TICKET = "Ticket";
    public const string COIN = "Coin";

    // Text and screen effects
    public const string TEXT_EFFECT = "<effect=";
    /// <summary>
    /// Closes what TEXT_EFFECT opens. That one stops after the equals sign because the name of the
    /// effect follows, so it can be found whatever the name is.
    /// </summary>
    public const string TEXT_EFFECT1 = "</effect>";
    public const string HIT = "Hit";
    public const string MEMORY = "Memory";
    public const string BUBBLE = "Bubble";
    /// <summary>
    /// PRE_DISABLE_EFFECTS repeats this word as a literal, so a change here has to be made there
    /// too.
    /// </summary>
    public const string ICESCREEN = "IceScreen";
    public const string RAIN = "Rain";
    public const string SNOW = "Snow";

    // Logic operators and predicate vocabulary
    public const string AND = "AND";
    /// <summary>
    /// The capitals are part of the word; "or" is not equal to it.
    /// </summary>
    public const string OR = "OR";

    // Popup, item and article words
    public const string ACHIEVEMENT = "Achievement";
    public const string ANIM = "Anim";
    public const string ITEMDESCRIPTION = "Description";
    public const string NOT_CLICKABLE = "NotClickable";
    public const string TITLEMESSAGE = "TitleMessage";
    /// <summary>
    /// The colon belongs to the mark and tells it from the parameter TITLE. A search for "Title"
    /// finds both, a search for "Title:" only the mark.
    /// </summary>
    public const string ARTICLE_TITLE = "Title:";
    public const string ARTICLE_CONTENT = "Content:";
    public const string LETTER_SIGNATURE = "Signature:";

    // Model zoom types
    public const string CHANGE_ALL = "ChangeAll";
    public const string CHARACTER_ONLY = "CharacterOnly";
    public const string SCENE_ONLY = "SceneOnly";

    // Call, switch, name and picture words
    public const string IN = "In";
    public const string OUT = "Out";
    public const string ON = "On";
    public const string OFF = "Off";
    public const string FIRST_NAME = "FirstName";
    public const string LAST_NAME = "LastName";
    public const string FADE = "Fade";
    public const string DIRECT = "Direct";
    public const string DISTORTION = "Distortion";
    /// <summary>
    /// The "n" is small, unlike in "FirstName" and "LastName", so "FullName" does not match.
    /// </summary>
    public const string FULLNAME = "Fullname";
    public const string ANSWER = "Answer";
    public const string UNKNOWN = "Unknown";
    public const string CUSTOM = "Custom";
    public const string DISPLAY = "Display";
    public const string VOICEMAIL = "VoiceMail";
    public const string ENTER = "Enter";
    public const string FULLRECT = "FullRect";
    public const string PHONE = "Phone";
    public const string EMPTYCHARACTER = "EmptyCharacter";
    public const string SEND_PICTURE = "SendPicture";
    public const string SEND_VIDEO = "SendVideo";
    public const string NONE = "None";

    /// <summary>From one end of a background to the other, evenly spaced.</summary>
    public static readonly string[] CAMERA_MOVE_DIRECTIONS = [LEFT, LEFT_MIDDLE, MIDDLE, RIGHT_MIDDLE, RIGHT];

    /// <summary>The first two also stand for yes and no.</summary>
    public static readonly string[] CHOICE_LETTERS = ["A", "B", "C", "D"];

    /// <summary>Letters that begin a further route. The first route begins with its block.</summary>
    public static readonly string[] BCDEFGHIJ = [.. Enumerable.Range('B', 25).Select(letter => ((char)letter).ToString())];

    /// <summary>
    /// Position matters: each entry has its closing keyword at the same index in END_APPEARANCE.
    /// </summary>
    public static readonly string[] START_APPEARANCE =
    [
        "StartFaceChoice", "StartHairChoice", "StartOutfitChoice", "StartWholeBodyChoice", "StartItemChoice",
        "StartMultiChoice", "StartPetChoice", "StartAccessoryChoice",
    ];

    /// <summary>
    /// Runs parallel to START_APPEARANCE: index 4 is "StartItemChoice" there and "EndItemChoice"
    /// here. A new pair has to go to the same place in both, or an index found in one gives the
    /// wrong partner in the other.
    /// </summary>
    public static readonly string[] END_APPEARANCE =
    [
        "EndFaceChoice", "EndHairChoice", "EndOutfitChoice", "EndWholeBodyChoice", "EndItemChoice", "EndMultiChoice",
        "EndPetChoice", "EndAccessoryChoice",
    ];

    /// <summary>
    /// The entries are copied into a new array, in the order of Races, when this class is
    /// initialised. A new race belongs in that list, not here.
    /// </summary>
    public static readonly string[] RACE_LETTRT = [.. CharacterRuntimeConstants.Races];

    /// <summary>
    /// Built from the constants, so it follows a change of their values; a further scene effect has
    /// to be added by hand.
    /// </summary>
    public static readonly string[] SCENE_EFFECTS = [RAIN, SNOW];

    /// <summary>
    /// PREDICATE_SPLIT_WORDS names the two constants again and does not take them from this list,
    /// so a further operator has to go into both.
    /// </summary>
    public static readonly string[] LOGIC_OP = [AND, OR];

    /// <summary>
    /// The longer signs stand before those they begin with: a search that takes the first hit finds
    /// "&gt;=" in "Charm &gt;= 3", not "&gt;". The field also has to stay above
    /// PREDICATE_SPLIT_WORDS, which copies it. Static fields are set from top to bottom, so further
    /// down it would still be null at that moment and the class would fail to initialise.
    /// </summary>
    public static readonly string[] COMPARE_SYMBOLS = ["<=", ">=", "<", ">", "=="];

    /// <summary>What stands between the parts of a condition.</summary>
    public static readonly string[] PREDICATE_SPLIT_WORDS = [.. COMPARE_SYMBOLS, AND, OR, HAS_ITEM, IS_WEARING];

    /// <summary>
    /// Both are also the last entries of PREDICATE_SPLIT_WORDS. A new word of this kind, with its
    /// operand behind it and nothing in front, belongs in both lists.
    /// </summary>
    public static readonly string[] PREDICATE_FIRST_WORDS = [HAS_ITEM, IS_WEARING];

    /// <summary>Effects that fade out in their own way.</summary>
    public static readonly string[] PRE_DISABLE_EFFECTS =
    [
        "IceScreen",
    ];

    /// <summary>An entry is read under the first of these that it begins with, so the order counts.</summary>
    public static readonly string[] PARAM_NAMES =
    [
        "Cost", "CostType", "Color", "Default", "File", "HideWhen", "LockWhen", "Loop", "Time", "Title", "Face", "Hair",
        "Outfit", "Position", "ShowIcon", "Type", "Content", "ItemFile", "Tip", "Item", "Scene", "Anim", "ModelZoom",
        "Name", "SecondName", "Device", "CharName", "Char", "Addition", "Effect", "Mode", "HasItem", "IsWearing",
        "Signature", "FreeWhen", "Negative", "Accessory", "CrossType", "UnlockWhen", "DisplayName", "AvatarName",
        "AvatarType", "Comment", "Like", "Picture", "Video", "Tag",
    ];
}
