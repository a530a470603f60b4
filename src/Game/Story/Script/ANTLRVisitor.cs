using Antlr4.Runtime;
using Fablet.Grammar;

/// <summary>
/// Turns what the parser has read into lines. For a new kind of statement, write its class (a <see cref="Line"/> that reads its parts in
/// <see cref="Line.Init"/>) and enter it here beside the grammar's form. What no class is entered for leaves no trace in the chapter.
/// </summary>
public sealed class ANTLRVisitor
{
    private static readonly Dictionary<Type, Func<Line>> LineClasses = new()
    {
        [typeof(FabletGrammar.Lsingleline_commentsContext)] = static () => new LineSingleComment(),
        [typeof(FabletGrammar.Lmulti_comments_startContext)] = static () => new LineMultiComments(),
        [typeof(FabletGrammar.Lmulti_comments_endContext)] = static () => new LineMultiComments(),
        [typeof(FabletGrammar.LcommentsContext)] = static () => new LineComments(),
        [typeof(FabletGrammar.Ladd_animContext)] = static () => new LineAnim(),
        [typeof(FabletGrammar.Ladd_articleContext)] = static () => new LineArticle(),
        [typeof(FabletGrammar.Ladd_commentContext)] = static () => new LineAddComment(),
        [typeof(FabletGrammar.Ladd_letterContext)] = static () => new LineLetter(),
        [typeof(FabletGrammar.Ladd_IdeaBoardItemContext)] = static () => new LineAddIdeaBoardItem(),
        [typeof(FabletGrammar.Ladd_InventoryItemContext)] = static () => new LineAddInventoryItem(),
        [typeof(FabletGrammar.Ladd_tweetContext)] = static () => new LineAddTweet(),
        [typeof(FabletGrammar.Lauto_playContext)] = static () => new LineAutoPlay(),
        [typeof(FabletGrammar.Lappearance_choiceContext)] = static () => new LineAppearanceChoice(),
        [typeof(FabletGrammar.LattributeContext)] = static () => new LineAttribute(),
        [typeof(FabletGrammar.LaudioContext)] = static () => new LineAudio(),
        [typeof(FabletGrammar.Laudio_music_stopContext)] = static () => new LineAudio(),
        [typeof(FabletGrammar.Lcamera_moveContext)] = static () => new LineCameraMove(),
        [typeof(FabletGrammar.Lcamera_zoomContext)] = static () => new LineCameraZoom(),
        [typeof(FabletGrammar.Lchange_appearanceContext)] = static () => new LineChangeAppearance(),
        [typeof(FabletGrammar.Lchange_bodyContext)] = static () => new LineChangeBody(),
        [typeof(FabletGrammar.Lchange_default_emotionContext)] = static () => new LineChangeDefaultEmotion(),
        [typeof(FabletGrammar.Lchange_scene_animContext)] = static () => new LineChangeSceneAnim(),
        [typeof(FabletGrammar.Lchange_fx_animContext)] = static () => new LineChangeFxAnim(),
        [typeof(FabletGrammar.Lchange_tv_sceneContext)] = static () => new LineChangeTVScene(),
        [typeof(FabletGrammar.Lclear_dialogueContext)] = static () => new LineClearDialogue(),
        [typeof(FabletGrammar.LchatContext)] = static () => new LineChat(),
        [typeof(FabletGrammar.Lchat_changeContext)] = static () => new LineChangeChatType(),
        [typeof(FabletGrammar.LchoiceContext)] = static () => new LineChoice(),
        [typeof(FabletGrammar.Lcomponent_choiceContext)] = static () => new LineComponentChoice(),
        [typeof(FabletGrammar.Lcomponent_displayContext)] = static () => new LineComponentDisplay(),
        [typeof(FabletGrammar.Lcomputer_searchContext)] = static () => new LineComputerSearch(),
        [typeof(FabletGrammar.Lplay_search_viewContext)] = static () => new LineSearchView(),
        [typeof(FabletGrammar.Lcondition_commandContext)] = static () => new LineCondition(),
        [typeof(FabletGrammar.LconfirmContext)] = static () => new LineConfirm(),
        [typeof(FabletGrammar.LdelayContext)] = static () => new LineDelay(),
        [typeof(FabletGrammar.LeffectContext)] = static () => new LineEffect(),
        [typeof(FabletGrammar.LendminiGameContext)] = static () => new LineEndPlayMiniGame(),
        [typeof(FabletGrammar.Lfold_attributesContext)] = static () => new LineFoldAttributes(),
        [typeof(FabletGrammar.Lgain_itemContext)] = static () => new LineItem(),
        [typeof(FabletGrammar.Lgender_choiceContext)] = static () => new LineGenderChoice(),
        [typeof(FabletGrammar.Lif_statementContext)] = static () => new LineIf(),
        [typeof(FabletGrammar.Litem_displayContext)] = static () => new LineItemDisplay(),
        [typeof(FabletGrammar.Linsert_groupContext)] = static () => new LineInsertGroup(),
        [typeof(FabletGrammar.Linsert_optionContext)] = static () => new LineInsertOption(),
        [typeof(FabletGrammar.Linsert_itContext)] = static () => new LineOpenInsert(),
        [typeof(FabletGrammar.Llook_choiceContext)] = static () => new LineLookChoice(),
        [typeof(FabletGrammar.Lloop_DialogContext)] = static () => new LineLoopDialog(),
        [typeof(FabletGrammar.Lname_inputContext)] = static () => new LineNameInput(),
        [typeof(FabletGrammar.Lname_input_groupContext)] = static () => new LineNameInputGroup(),
        [typeof(FabletGrammar.Lmodel_zoomContext)] = static () => new LineModelZoom(),
        [typeof(FabletGrammar.Lopen_IdeaBoardContext)] = static () => new LineOpenIdeaBoard(),
        [typeof(FabletGrammar.Lopen_IdeaBoardTutorialContext)] = static () => new LineOpenIdeaBoardTutorial(),
        [typeof(FabletGrammar.Lopen_InventoryContext)] = static () => new LineOpenInventory(),
        [typeof(FabletGrammar.Lopen_InventoryTutorialContext)] = static () => new LineOpenInventoryTutorial(),
        [typeof(FabletGrammar.Lopen_posterContext)] = static () => new LineOpenPoster(),
        [typeof(FabletGrammar.Lphone_callContext)] = static () => new LinePhoneCall(),
        [typeof(FabletGrammar.Lphone_call_changeContext)] = static () => new LineChangePhoneCallType(),
        [typeof(FabletGrammar.Lplay_anim_stateContext)] = static () => new LinePlayAnimState(),
        [typeof(FabletGrammar.LplayCGContext)] = static () => new LinePlayCG(),
        [typeof(FabletGrammar.LminiGameContext)] = static () => new LinePlayMiniGame(),
        [typeof(FabletGrammar.Lpop_upContext)] = static () => new LinePopup(),
        [typeof(FabletGrammar.Lremove_animContext)] = static () => new LineAnim(),
        [typeof(FabletGrammar.LsceneContext)] = static () => new LineScene(),
        [typeof(FabletGrammar.Lshow_appearanceContext)] = static () => new LineShowAppearance(),
        [typeof(FabletGrammar.Lsearch_textContext)] = static () => new LineSearchText(),
        [typeof(FabletGrammar.Lsend_imageContext)] = static () => new LineSendImage(),
        [typeof(FabletGrammar.Lsocial_platformContext)] = static () => new LineSocialPlatform(),
        [typeof(FabletGrammar.Lstart_finishContext)] = static () => new LineStartFinish(),
        [typeof(FabletGrammar.LtvContext)] = static () => new LineTV(),
        [typeof(FabletGrammar.Lvideo_callContext)] = static () => new LineVideoCall(),
        [typeof(FabletGrammar.Lvideo_call_changeContext)] = static () => new LineVideoCallChange(),
        [typeof(FabletGrammar.Lwrite_letterContext)] = static () => new LineWriteLetter(),
        [typeof(FabletGrammar.Lwrite_destoryContext)] = static () => new LineDestoryWriteLetter(),
        [typeof(FabletGrammar.Lwrite_dialogueContext)] = static () => new LineLetterDialogue(),
        [typeof(FabletGrammar.LtagContext)] = static () => new LineTag(),
        [typeof(FabletGrammar.Lname_input_settingContext)] = static () => new LineNameInputSetting(),
        [typeof(FabletGrammar.Lcomponent_display_settingContext)] = static () => new LineComponentDisplaySetting(),
        [typeof(FabletGrammar.Lvideo_call_settingContext)] = static () => new LineVideoCallSetting(),
        [typeof(FabletGrammar.Lremove_articleContext)] = static () => new LineArticle(),
        [typeof(FabletGrammar.Lremove_letterContext)] = static () => new LineLetter(),
        [typeof(FabletGrammar.Lfull_lineContext)] = static () => new LineFullLine(),
        [typeof(FabletGrammar.Lchoice_letterContext)] = static () => new LineChoiceLetter(),
        [typeof(FabletGrammar.LoptionContext)] = static () => new LineOption(),
        [typeof(FabletGrammar.LdialogContext)] = static () => new LineDialogue(),
    };

    public RootLineGroup RootLineGroupTree { get; } = new();

    internal void Visit(FabletGrammar.DocumentContext document, StatementKeyIDs keyIDs)
    {
        foreach (var node in document.children.OfType<FabletGrammar.LineContext>())
        {
            // The parser has reported what it could not read.
            if (node.exception is null && LineClasses.TryGetValue(node.GetType(), out var create))
            {
                var line = create();
                line.Localization.KeyIDs = keyIDs.At(node.Start.Line);
                InitLine(line, node);
            }
        }
    }

    private void InitLine(Line line, FabletGrammar.LineContext node)
    {
        try
        {
            line.Init(node);
        }
        catch (Exception fault)
        {
            ScriptFaults.Report(node.Start, $"Error at line : {SourceOf(node)} ({fault.Message})",
                $"This can't be understood: {fault.Message}");
            return;
        }
        ANTLRManager.RaiseOnLineParsedEvent(line);
        RootLineGroupTree.TryAddVisitorLine(line);
    }

    private static string SourceOf(ParserRuleContext node) =>
        node.Start.InputStream.GetText(new(node.Start.StartIndex, (node.Stop ?? node.Start).StopIndex));
}
