// The grammar of chapter scripts: a script is a list of statements, mostly one per line.
//
// The place of a rule is its number, and the names of rules and labels are those of the node classes that the
// compiler reads: add new rules at the end. After a change run scripts/generate-grammar.
parser grammar FabletGrammar;

options { tokenVocab = FabletGrammarL; contextSuperClass = ScriptNode; }

document : (line | nl)* EOF ;

line
    : singleline_comments single_comment                               # Lsingleline_comments
    | multi_comments_start                                             # Lmulti_comments_start
    | multi_comments_end                                               # Lmulti_comments_end
    | comments                                                         # Lcomments
    | ASTERISK add_anim anim_params                                    # Ladd_anim
    | ASTERISK add_article                                             # Ladd_article
    | ASTERISK add_comment name add_comment_params? COLON dialogue     # Ladd_comment
    | ASTERISK add_letter                                              # Ladd_letter
    | ASTERISK add_IdeaBoardItem itemname progress? HASH tag           # Ladd_IdeaBoardItem
    | ASTERISK add_InventoryItem itemname progress HASH tag            # Ladd_InventoryItem
    | ASTERISK add_tweet name add_tweet_params? COLON dialogue         # Ladd_tweet
    | ASTERISK auto_play auto_play_state                               # Lauto_play
    | ASTERISK appearance_choice name? accessorypart?                  # Lappearance_choice
    | ASTERISK attribute attrname attr_value? attr_params? HASH tag    # Lattribute
    | ASTERISK audio filename repeat_count?                            # Laudio
    | ASTERISK audio_music_stop filename?                              # Laudio_music_stop
    | ASTERISK camera_move camera_direction anim_curve? duration?      # Lcamera_move
    | ASTERISK camera_zoom multiplier duration? anchor?                # Lcamera_zoom
    | ASTERISK change_appearance name appearance_params                # Lchange_appearance
    | ASTERISK change_body from_name to_name                           # Lchange_body
    | ASTERISK change_default_emotion name emotion                     # Lchange_default_emotion
    | ASTERISK change_scene_anim scene_anim_params                     # Lchange_scene_anim
    | ASTERISK change_fx_anim scene_anim_params                        # Lchange_fx_anim
    | ASTERISK change_tv_scene tv_scene_params                         # Lchange_tv_scene
    | ASTERISK clear_dialogue                                          # Lclear_dialogue
    | ASTERISK chat name? chat_target? chat_params?                    # Lchat
    | ASTERISK chat_change chat_change_params                          # Lchat_change
    | ASTERISK choice choice_params?                                   # Lchoice
    | ASTERISK component_choice component_choice_params?               # Lcomponent_choice
    | ASTERISK component_display                                       # Lcomponent_display
    | ASTERISK computer_search name?                                   # Lcomputer_search
    | ASTERISK play_search_view search_view_param                      # Lplay_search_view
    | ASTERISK condition_command                                       # Lcondition_command
    | ASTERISK confirm                                                 # Lconfirm
    | ASTERISK delay duration                                          # Ldelay
    | ASTERISK effect filename duration? effect_params?                # Leffect
    | ASTERISK end_MiniGame                                            # LendminiGame
    | ASTERISK fold_attributes attr_predication attr_array attrname    # Lfold_attributes
    | ASTERISK gain_item itemname                                      # Lgain_item
    | ASTERISK gender_choice name?                                     # Lgender_choice
    | ASTERISK ifstatement condition?                                  # Lif_statement
    | ASTERISK item_display action                                     # Litem_display
    | ASTERISK insert_group                                            # Linsert_group
    | ASTERISK insert_option filename?                                 # Linsert_option
    | ASTERISK insert_it filename                                      # Linsert_it
    | ASTERISK look_choice name?                                       # Llook_choice
    | ASTERISK loop_Dialog events                                      # Lloop_Dialog
    | ASTERISK name_input name_input_params? default_name              # Lname_input
    | ASTERISK name_input_group name?                                  # Lname_input_group
    | ASTERISK model_zoom zoom_size model_zoom_params?                 # Lmodel_zoom
    | ASTERISK open_IdeaBoard open_IdeaBoard_params?                   # Lopen_IdeaBoard
    | ASTERISK open_IdeaBoardTutorialStep COLON dialogue               # Lopen_IdeaBoardTutorial
    | ASTERISK open_Inventory itemname?                                # Lopen_Inventory
    | ASTERISK open_InventoryTutorialStep COLON dialogue               # Lopen_InventoryTutorial
    | ASTERISK open_poster name filename?                              # Lopen_poster
    | ASTERISK phone_call phone_call_type? name? phone_call_params?    # Lphone_call
    | ASTERISK phone_call_change phone_call_change_params              # Lphone_call_change
    | ASTERISK play_anim_state statename                               # Lplay_anim_state
    | ASTERISK playCG filename cg_params?                              # LplayCG
    | ASTERISK play_MiniGame miniGame source                           # LminiGame
    | ASTERISK pop_up pop_up_params?                                   # Lpop_up
    | ASTERISK remove_anim                                             # Lremove_anim
    | ASTERISK remove_InventoryItem itemname                           # Lremove_InventoryItem
    | ASTERISK scene scene_params? filename                            # Lscene
    | ASTERISK show_appearance name? appearance_params?                # Lshow_appearance
    | ASTERISK search_text search_text_param?                          # Lsearch_text
    | ASTERISK send_image name display_name? send_image_param HASH tag # Lsend_image
    | ASTERISK social_platform social_platform_id?                     # Lsocial_platform
    | ASTERISK start_finish                                            # Lstart_finish
    | ASTERISK tv tv_params?                                           # Ltv
    | ASTERISK video_call coming? video_call_params?                   # Lvideo_call
    | ASTERISK video_call_change video_call_change_params              # Lvideo_call_change
    | ASTERISK write_letter                                            # Lwrite_letter
    | ASTERISK write_destory                                           # Lwrite_destory
    | ASTERISK write_dialogue write_params? COLON dialogue             # Lwrite_dialogue
    | HASH tag                                                         # Ltag
    | HASH name_input_setting name                                     # Lname_input_setting
    | HASH component_display_setting component_display_setting_params? # Lcomponent_display_setting
    | HASH video_call_setting filename filename camera_direction?      # Lvideo_call_setting
    | remove_article                                                   # Lremove_article
    | remove_letter                                                    # Lremove_letter
    | full_line                                                        # Lfull_line
    | choice_letter                                                    # Lchoice_letter
    | option choice_text nl                                            # Loption
    | name dialogue_params? display_name? emotion? (BAR talking_mode)? COLON dialogue # Ldialog
    ;

action : description | close ;
accessory : ACCESSORY ;
accessorypart : BRACKET_L accessorypart_part accessorypart_scale BRACKET_R ;
accessorypart_part : WORD ;
accessorypart_scale : WORD ;
add_anim : ADD_ANIM ;
add_article : ADD_ARTICLE ;
add_comment : ADD_COMMENT ;
add_comment_kv
    : display_name_para name
    | avatar_name filename
    | avatar_type avatar_type_name
    | comment comment_num
    | like like_num
    ;
add_comment_params : brack_l add_comment_kv (bar add_comment_kv)* brack_r ;
add_letter : ADD_LETTER ;
add_IdeaBoardItem : ADD_IDEABOARDITEM ;
add_InventoryItem : ADD_INVENTORYITEM ;
addition : ADDITION ;
addition_param : WORD ;
auto_play : AUTO_PLAY ;
auto_play_state : ON | OFF ;
anim : ANIM ;
anim_kv : file filename | type type_name | name_key words | name2_key words ;
anim_name : WORD | CLOSE ;
anim_params : brack_l anim_kv (bar anim_kv)* brack_r ;
appearance_choice
    : START_HAIR_CHOICE
    | END_HAIR_CHOICE
    | START_OUTFIT_CHOICE
    | END_OUTFIT_CHOICE
    | START_FACE_CHOICE
    | END_FACE_CHOICE
    | START_WHOLE_BODY_CHOICE
    | END_WHOLE_BODY_CHOICE
    | START_MULTI_CHOICE
    | START_ACCESSORY_CHOICE
    | END_MULTI_CHOICE
    | END_ACCESSORY_CHOICE
    | START_PET_CHOICE
    | END_PET_CHOICE
    ;
appearance_kv
    : hair filename
    | face filename
    | outfit filename
    | attach filename
    | emotionk filename
    | title words
    | tagName filename
    | type type_name
    | accessory accessorypart_part filename
    ;
appearance_params : brack_l appearance_kv (bar appearance_kv)* brack_r ;
anchor : BRACKET_L x_coord COMMA y_coord BRACKET_R ;
and : AND ;
anim_curve : IN_OUT_SINE | LINEAR ;
attach : ATTACH ;
attribute : ADD_ATTRIBUTE | SUB_ATTRIBUTE | SET_ATTRIBUTE ;
attrname : WORD ;
attr_array : SQUARE_BRACKET_L attrname COMMA attrname (COMMA attrname)* SQUARE_BRACKET_R ;
attr_kv : show_icon filename | show_value | show_left | show_name | display_name_para name ;
attr_params : brack_l attr_kv (bar attr_kv)* brack_r ;
attr_predication : ATTRIBUTE_PREDICATION ;
attr_value : CHOICE_LETTER | WORD | FLOAT ;
add_tweet : ADD_TWEET ;
add_tweet_kv
    : display_name_para name
    | avatar_name filename
    | avatar_type avatar_type_name
    | image image_name
    | COST WORD FLOAT
    | MODE mode_name
    | type type_name
    | name_key words
    | name2_key words
    | comment comment_num
    | like like_num
    | tagKey tag
    ;
add_tweet_params : brack_l add_tweet_kv (bar add_tweet_kv)* brack_r ;
avatar_name : AVATAR_NAME ;
avatar_type : AVATAR_TYPE ;
avatar_type_name : WORD ;
bar : BAR ;
base_predicate
    : has_item itemname
    | has_inventory itemname
    | has_ideaboard itemname
    | attrname compare_symbol attr_value
    | is_wearing filename
    | inventory_count compare_symbol attr_value
    | ideaboard_count compare_symbol attr_value
    | gender name compare_symbol attr_value
    | race name compare_symbol attr_value
    ;
brack_l : BRACKET_L ;
brack_r : BRACKET_R ;
audio : PLAY_MUSIC | PLAY_SOUND | STOP_SOUND ;
audio_music_stop : STOP_MUSIC ;
camera_direction : LEFT | LEFT_MIDDLE | MIDDLE | RIGHT_MIDDLE | RIGHT ;
camera_move : CAMERA_MOVE ;
camera_zoom : CAMERA_ZOOM ;
cg_kv : type type_name | name_key words | name2_key words ;
cg_params : brack_l cg_kv (bar cg_kv)* brack_r ;
charward : CHARWORD ;
change_appearance : CHANGE_APPEARANCE ;
change_body : CHANGE_BODY ;
change_default_emotion : CHANGE_DEAULT_EMOTION ;
change_scene_anim : CHANGE_SCENE_ANIM ;
change_fx_anim : CHANGE_FX_ANIM ;
change_tv_scene : CHANGE_TV_SCENE ;
tv_scene_kv : type type_name | scene scene_name | item filename | charward name tv_char_position ;
tv_scene_params : brack_l tv_scene_kv (bar tv_scene_kv)* brack_r ;
chat : ADD_CHAT | REMOVE_CHAT ;
chat_change : CHANGE_CHAT_TYPE ;
chat_change_kv : type type_name | name_key words ;
chat_change_params : brack_l chat_change_kv (bar chat_change_kv)* brack_r ;
chat_target : brack_l name brack_r ;
chat_kv : type type_name | name_key words ;
chat_params : brack_l chat_kv (bar chat_kv)* brack_r ;
choice : START_CHOICE | END_CHOICE ;
comment : COMMENT ;
comment_num : WORD | FLOAT ;
component_choice : START_COMPONENT_CHOICE | END_COMPONENT_CHOICE ;
component_choice_params : brack_l component_choice_kv (bar component_choice_kv)* brack_r ;
component_choice_kv : loop_params | default_word default_choice | time duration ;
component_display : START_COMPONENT_DISPLAY | END_COMPONENT_DISPLAY ;
component_display_setting : DISPLAY_MODULE | OPERATION_MODULE ;
component_display_setting_params : brack_l component_display_setting_kv (bar component_display_setting_kv)* brack_r ;
component_display_setting_kv
    : file filename
    | title words
    | type type_name
    | addition addition_param
    | name_key words
    | name2_key words
    ;
loop_Dialog : START_CHOICE_DIALOG | END_CHOICE_DIALOG ;
choice_letter : CHOICE_LETTER ;
choice_params : brack_l choice_kv (bar choice_kv)* brack_r ;
choice_kv
    : loop_params
    | default_word default_choice
    | time duration
    | file filename
    | title words
    | type choose_item
    | item filename
    | cross_type type_name
    | addition addition_param
    ;
choice_text : CHOICE_TEXT ;
choose_item : CHOOSE_ITEM | WRITE_LETTER_DIALOGUE ;
clear_dialogue : CLEAR_DIALOGUE ;
close : CLOSE ;
color : COLOR ;
coming : IN | OUT ;
compare_symbol : COMPARE_SYMBOL ;
computer_search : ADD_COMPUTER_SEARCH | REMOVE_COMPUTER_SEARCH ;
cross_type : CROSSTYPE ;
play_search_view : PLAY_SEARCH_VIEW ;
confirm : START_CONFIRM | END_CONFIRM ;
condition : brack_l predicate brack_r ;
condition_command : START_CONDITION | END_CONDITION ;
content : CONTENT ;
cost_item : WORD ;
cost_param : BRACKET_L COST WORD FLOAT BRACKET_R ;
color_value : WORD ;
curly_l : CURLY_L ;
curly_r : CURLY_R ;
default_word : DEFAULT ;
default_name : WORD ;
default_choice : CHOICE_LETTER ;
delay : DELAY ;
description : DESCRIPTION ;
device : DEVICE ;
dialogue : DIALOGUE ;
dialogue_direction : LEFT | RIGHT | MIDDLE ;
dialogue_kv : position dialogue_direction | display_mode display_modes | state statename ;
dialogue_params : curly_l dialogue_kv (bar dialogue_kv)* curly_r ;
display_name : SQUARE_BRACKET_L name SQUARE_BRACKET_R ;
display_mode : DISPLAY_MODE ;
display_modes : SILHOUETTE | INVISIBLE ;
display_name_para : DISPLAY_NAME ;
duration : FLOAT ;
effect : ADD_EFFECT | REMOVE_EFFECT ;
effect_kv : time duration | type type_name ;
effect_params : brack_l effect_kv (bar effect_kv)* brack_r ;
effect_type : name (FRONT | BACK) | SCREEN | SCENE ;
effect_key : EFFECT_KEY ;
effect_name : WORD ;
emotion : BRACKET_L WORD BRACKET_R ;
emotionk : EMOTIONK ;
end_MiniGame : END_PLAY_MINIGAME ;
events : WORD ;
face : FACE ;
file : FILE ;
filename : WORD | CHOICE_LETTER ;
from_name : WORD ;
fold_attributes : FOLD_ATTRIBUTES ;
full_line : FULL_LINE | FULL_LINE2 ;
gain_item : GAIN_ITEM ;
gender : GENDER ;
gender_choice : START_GENDERCHOICE | END_GENDERCHOICE ;
hair : HAIR ;
has_item : HAS_ITEM ;
has_ideaboard : HAS_IDEABOARD ;
has_inventory : HAS_INVENTORY ;
ifstatement : IF | ELSEIF | ELSE | ENDIF ;
is_wearing : IS_WEARING ;
item : ITEM ;
itemname : WORD ;
item_display : ITEM_DISPLAY ;
image : PICTURE | VIDEO ;
image_name : WORD ;
insert_group : START_INSERT_GROUP | END_INSERT_GROUP ;
insert_option : START_INSERT_OPTION | END_INSERT_OPTION ;
insert_it : OPEN_INSERT_OPTION ;
ideaboard_count : IDEABOARD_COUNT ;
inventory_count : INVENTORY_COUNT ;
like : LIKE ;
like_num : WORD | FLOAT ;
logic_op : and | or ;
look_choice : START_LOOK_CHOICE | END_LOOK_CHOICE ;
loop_params : LOOP_PARAM ;
miniGameCode : WORD ;
miniGame : WORD ;
mode_name : WORD ;
model_zoom : MODEL_ZOOM ;
model_zoom_kv : type type_name ;
model_zoom_params : brack_l model_zoom_kv (bar model_zoom_kv)* brack_r ;
multiplier : FLOAT ;
name : WORD+ ;
name_key : NAME ;
name2_key : NAME2 ;
name_input : NAME_INPUT ;
name_input_kv : name ;
name_input_params : brack_l name_input_kv (bar name_input_kv)* brack_r ;
name_input_setting : FIRST_NAME | LAST_NAME ;
name_input_group : START_NAME_INPUT | END_NAME_INPUT ;
negative : NEGATIVE ;
nl : NL | NL2 | NL3 | NL4 | NL5 ;
open_IdeaBoard : OPENIDEABOARD ;
open_IdeaBoard_kv : unlock_when WORD ;
open_IdeaBoard_params : brack_l open_IdeaBoard_kv (bar open_IdeaBoard_kv)* brack_r ;
open_IdeaBoardTutorialStep
    : OPENIDEABOARDTUTORIAL_STEP1
    | OPENIDEABOARDTUTORIAL_STEP2
    | OPENIDEABOARDTUTORIAL_STEP3
    | OPENIDEABOARDTUTORIAL_STEP4
    ;
open_Inventory : OPENINVENTORY ;
open_InventoryTutorialStep : OPENINVENTORYTUTORIAL_STEP1 | OPENINVENTORYTUTORIAL_STEP2 ;
open_poster : OPEN_POSTER ;
option : OPTION ;
outfit : OUTFIT ;
or : OR ;
phone_call : ADD_PHONE_CALL | REMOVE_PHONE_CALL ;
phone_call_change : CHANGE_PHONE_CALL_TYPE ;
phone_call_change_kv : type type_name | name_key words ;
phone_call_change_params : brack_l phone_call_change_kv (bar phone_call_change_kv)* brack_r ;
phone_call_type : IN | OUT | ON ;
phone_call_kv : time duration | type type_name | name_key words ;
phone_call_params : brack_l phone_call_kv (bar phone_call_kv)* brack_r ;
playCG : PLAY_CG ;
play_anim_state : PLAY_ANIM_STATE ;
play_MiniGame : START_PLAY_MINIGAME ;
pop_up : ADD_POP_UP | REMOVE_POP_UP ;
pop_up_kv : title words | type type_name | content words | negative ;
pop_up_params : brack_l pop_up_kv (bar pop_up_kv)* brack_r ;
position : POSITION ;
predicate : base_predicate (logic_op predicate)? ;
progress : FLOAT ;
race : RACE ;
remove_anim : REMOVE_ANIM ;
remove_article : REMOVE_ARTICLE ;
remove_InventoryItem : REMOVE_INVENTORYITEM ;
remove_letter : REMOVE_LETTER ;
repeat_count : FLOAT ;
scene : SCENE ;
scene_anim_params : brack_l scene_anim_kv (bar scene_anim_kv)* brack_r ;
scene_anim_kv : scene scene_name | anim anim_name | effect_key effect_name ;
scene_params : brack_l scene_kv (bar scene_kv)* brack_r ;
scene_kv
    : time duration
    | color color_value
    | position camera_direction
    | model_zoom zoom_size type_name?
    | type type_name
    ;
scene_name : WORD ;
search_text : ADD_SEARCH_TEXT | REMOVE_SEARCH_TEXT ;
search_text_kv : type type_name | content words ;
search_text_param : brack_l search_text_kv (bar search_text_kv)* brack_r ;
search_view_kv : content words ;
search_view_param : brack_l search_view_kv (bar search_view_kv)* brack_r ;
send_image : SEND_PICTURE | SEND_VIDEO ;
send_image_kv
    : file filename
    | COST WORD FLOAT
    | MODE WORD
    | type type_name
    | name_key words
    | name2_key words
    ;
send_image_param : brack_l send_image_kv (bar send_image_kv)* brack_r ;
show_appearance : START_SHOW_APPEARANCE | END_SHOW_APPEARANCE ;
show_icon : SHOW_ICON ;
show_left : SHOW_LEFT ;
show_name : SHOW_NAME ;
show_value : SHOW_VALUE ;
social_platform : ADD_SOCIAL_PLATFORM | REMOVE_SOCIAL_PLATFORM ;
social_platform_id : WORD ;
source : WORD ;
start_finish : START | FINISH ;
state : STATE ;
statename : WORD ;
tag : WORD ;
tagKey : TAG ;
tagName : TAGNAME ;
talking_mode : WORD ;
title : TITLE ;
time : TIME ;
to_name : WORD ;
type : TYPE ;
type_name : WORD ;
tv : ADD_TV | REMOVE_TV ;
tv_kv
    : type type_name
    | scene scene_name
    | device WORD
    | item filename
    | charward name tv_char_position
    ;
tv_params : brack_l tv_kv (bar tv_kv)* brack_r ;
tv_char_position : LEFT | RIGHT | MIDDLE ;
unlock_when : UNLOCK_WHEN ;
video_call : ADD_VIDEO_CALL | REMOVE_VIDEO_CALL ;
video_call_kv : type type_name | name_key words ;
video_call_params : brack_l video_call_kv (bar video_call_kv)* brack_r ;
video_call_setting : VIDEO_CALL_TOP | VIDEO_CALL_BUTTOM ;
video_call_change : CHANGE_VIDEO_CALL_TYPE ;
video_call_change_kv : type type_name | name_key words ;
video_call_change_params : brack_l video_call_change_kv (bar video_call_change_kv)* brack_r ;
words : WORDS ;
write_letter : START_WRITE_LETTER | END_WRITE_LETTER ;
write_destory : DESTORY_WRITE_LETTER ;
write_dialogue : WRITE_LETTER_DIALOGUE ;
write_kv : type type_name ;
write_params : brack_l write_kv (bar write_kv)* brack_r ;
x_coord : FLOAT ;
y_coord : FLOAT ;
zoom_size : CLOSE | HALF | FULL | LOWHALF ;
comments : COMMENTS ;
single_comment : SINGLE_COMMENT ;
singleline_comments : SINGLE_LINE_COMMENTS ;
multi_comments_start : MULTI_COMMENTS_START ;
multi_comments_end : MULTI_COMMENTS_END ;
