using Antlr4.Runtime;

namespace Fablet.Grammar.Tests;

/// <summary>What the compiler gets to see of a script: the form of each statement and its parts.</summary>
public class StatementTests
{
    [Theory]
    // Spoken lines, options and texts
    [InlineData("Ann Lee: Hi: *all* #1", "dialog name=AnnLee dialogue= Hi: *all* #1")]
    [InlineData("Bo {Position Left|State sad} [The boss] (angry) |Shout: Out!",
        "dialog name=Bo dialogue_params={PositionLeft|Statesad} display_name=[Theboss] emotion=(angry) talking_mode=Shout dialogue= Out!")]
    [InlineData("A. Open: the door\nB\nO. said: no", "option option=A. choice_text= Open: the door nl=\n", "choice_letter choice_letter=B",
        "dialog name=O.said dialogue= no")]
    [InlineData("*Delay 1.5 // wait", "delay delay=Delay duration=1.5", "singleline_comments singleline_comments=// single_comment= wait")]
    [InlineData("/* one */\n*Start\n*/\n*Start", "multi_comments_start multi_comments_start=/*", "comments comments= one */",
        "comments comments=*Start", "multi_comments_end multi_comments_end=*/", "start_finish start_finish=Start")]
    [InlineData("*AddLetter Dear\n  *RemoveLetter", "add_letter add_letter=AddLetter ", "full_line full_line=Dear",
        "remove_letter remove_letter=*RemoveLetter")]
    // Choices and conditions
    [InlineData("*StartChoices (Loop A,B | Default C | Time 2.5 | Title Now, or never)",
        "choice choice=StartChoices choice_params=(Loop A,B|DefaultC|Time2.5|Title Now, or never)")]
    [InlineData("*ElseIf (HasItem Key AND Courage >= 3 OR Gender Old Tom == F)",
        "if_statement ifstatement=ElseIf condition=(HasItemKeyANDCourage>=3ORGenderOldTom==F)")]
    [InlineData("*StartInsertOption Tom: hello", "insert_option insert_option=StartInsertOption", "dialog name=Tom dialogue= hello")]
    [InlineData("#DisplayModule (Name Old friend | File bg_01)",
        "component_display_setting component_display_setting=DisplayModule component_display_setting_params=(Name Old friend |Filebg_01)")]
    // Looks and attributes
    [InlineData("*ChangeAppearance MC (Hair h1|Title Queen of Hearts|Accessory ear gold)",
        "change_appearance change_appearance=ChangeAppearance name=MC appearance_params=(Hairh1|Title Queen of Hearts|Accessoryeargold)")]
    [InlineData("*StartLookChoice Anna B", "look_choice look_choice=StartLookChoice name=Anna", "choice_letter choice_letter=B")]
    [InlineData("*AddAttribute Courage -2 (ShowValue) #a1",
        "attribute attribute=AddAttribute attrname=Courage attr_value=-2 attr_params=(ShowValue) tag=a1")]
    [InlineData("*FoldAttributes MaxKey [kind, brave] nature",
        "fold_attributes fold_attributes=FoldAttributes attr_predication=MaxKey attr_array=[kind,brave] attrname=nature")]
    // Staging
    [InlineData("*Scene (Position Left_Middle|ModelZoom Half slow) B", "scene scene=Scene scene_params=(PositionLeft_Middle|ModelZoomHalfslow) filename=B")]
    [InlineData("*OpenPoster Ann bg_day B", "open_poster open_poster=OpenPoster name=Annbg_day filename=B")]
    [InlineData("*CameraZoom 1.5 (-1, 0.25)", "camera_zoom camera_zoom=CameraZoom multiplier=1.5 anchor=(-1,0.25)")]
    // Devices
    [InlineData("*AddChat Ann Lee (Bo) (Type group|Name The girls)",
        "chat chat=AddChat name=AnnLee chat_target=(Bo) chat_params=(Typegroup|Name The girls)")]
    [InlineData("*AddPhoneCall In Ann: hi", "phone_call phone_call=AddPhoneCall phone_call_type=In", "dialog name=Ann dialogue= hi")]
    [InlineData("#VideoCallTop room A Left", "video_call_setting video_call_setting=VideoCallTop filename=room filename=A camera_direction=Left")]
    // Feeds, searches and letters
    [InlineData("*AddComment Ann (Like 1.2k|Comment 12): (a|b) #c",
        "add_comment add_comment=AddComment name=Ann add_comment_params=(Like1.2k|Comment12) dialogue= (a|b) #c")]
    [InlineData("*SendPicture Ann [Ann Lee] (File pic1|Cost Diamond 5) #t1",
        "send_image send_image=SendPicture name=Ann display_name=[AnnLee] send_image_param=(Filepic1|CostDiamond5) tag=t1")]
    [InlineData("*AddComputerSearch Ann Lee: hi", "computer_search computer_search=AddComputerSearch name=Ann", "dialog name=Lee dialogue= hi")]
    // Items, boards and mini-games
    [InlineData("*AddIdeaBoardItem photo_1 #clue", "add_IdeaBoardItem add_IdeaBoardItem=AddIdeaBoardItem itemname=photo_1 tag=clue")]
    [InlineData("*OpenInventory key Bob: Hi", "open_Inventory open_Inventory=OpenInventory itemname=key", "dialog name=Bob dialogue= Hi")]
    [InlineData("*OpenIdeaBoardTutorialStep3: Tap a note",
        "open_IdeaBoardTutorial open_IdeaBoardTutorialStep=OpenIdeaBoardTutorialStep3 dialogue= Tap a note")]
    [InlineData("*StartPlayMiniGame hidden_1 room2", "miniGame play_MiniGame=StartPlayMiniGame miniGame=hidden_1 source=room2")]
    public void ScriptsAreReadIntoStatements(string script, params string[] statements)
    {
        var parser = Parser(script);
        var read = parser.document().line().Select(statement => Describe(parser, statement));
        Assert.Equal(statements, read);
        Assert.Equal(0, parser.NumberOfSyntaxErrors);
    }

    [Fact]
    public void AStatementThatCannotBeReadCostsOnlyItself()
    {
        var parser = Parser("""
            12 apples: not a speaker
            *Start
            M: a letter, not a speaker
            *Scene (Time 5 room
            *Endchoice Ann: not a line of its own
            *StartChoice (Default O | Time 3)
            Ann: still here
            *Finish
            """);
        var statements = parser.document().line();

        Assert.Equal(["Start", "Ann: still here", "Finish"],
            statements.Where(statement => statement.exception is null).Select(statement => statement.GetText().TrimStart('*')));
        Assert.Equal(5, parser.NumberOfSyntaxErrors);
    }

    private static FabletGrammar Parser(string script)
    {
        var lexer = new FabletGrammarL(CharStreams.fromString(script), TextWriter.Null, TextWriter.Null);
        var parser = new FabletGrammar(new BufferedTokenStream(lexer)) { ErrorHandler = new StoryErrorStrategy() };
        parser.RemoveErrorListeners();
        return parser;
    }

    private static string Describe(FabletGrammar parser, FabletGrammar.LineContext statement)
    {
        var parts = statement.children.OfType<ParserRuleContext>().Select(part => $"{parser.RuleNames[part.RuleIndex]}={part.GetText()}");
        return $"{statement.GetType().Name[1..^"Context".Length]} {string.Join(" ", parts)}";
    }
}
