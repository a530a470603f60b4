namespace Fablet.Grammar.Tests;

public class ScriptCheckerTests
{
    [Fact]
    public void AGoodChapterHasNoFaults() => Assert.Empty(ScriptChecker.Check("""
        *Start
        // One scene, one choice with two routes
        *Scene room
        Narrator: Rain taps on the window – plip, plop!
        Anna(smile): Did you hear that? <#DIALOG_2>
        *AddPopup (Title A friend|Content Anna likes you) <#POPUP_1,POPUPTITLE_1>
        #Tag_knock
        *StartChoice
        MC: What do I do?
        #Choice_door
        A. Open the door.
        B. Stay silent.
        A
        Anna: It has your name on it!
        B
        Narrator: You hold your breath.
        *EndChoice
        *Finish
        """));

    [Theory]
    [InlineData("It was late, very late!", "1:1: The \":\" is missing. What somebody says is written \"Name: text\".")]
    [InlineData("Ann:\nBob: hi", "1:5: Nothing is said after the \":\", so the next line would be taken for it.")]
    [InlineData("M: hi", "1:2: \"M\" is the letter of an option, which is written \"M. Open the door.\" A speaker's name needs more than one letter.")]
    [InlineData("M{Position Left}(smile): hi", "1:2: \"M\" is the letter of an option, which is written \"M. Open the door.\" A speaker's name needs more than one letter.")]
    [InlineData("Left: hi", "1:1: \"Left\" is a word of the script language: a command has a \"*\" before it, and a speaker needs another name.")]
    [InlineData("Zoë: hi", "1:3: The character ë may stand in a text, but not in a name or a command.")]
    [InlineData("*Endchoice", "1:2: There is no command \"*Endchoice\". Did you mean \"*EndChoice\"?")]
    [InlineData("*Sceen room", "1:2: There is no command \"*Sceen\". Did you mean \"*Scene\"?")]
    [InlineData("A.I row.\nAnn: hi", "1:1: A blank is missing after \"A.\".")]
    [InlineData("*Scene\u00A0room", "1:7: There is a blank of another kind here. Type it anew.")]
    [InlineData("*AddAttribute Wit 1 #wit (ShowIcon heart)", "1:26: The brackets stand before the tag, as in \"*AddAttribute Courage 1 (ShowIcon heart) #Attr_S001_door\".")]
    [InlineData("*Scene room (Time 1)", "1:13: The brackets stand before the name, as in \"*Scene (Time 1) room\".")]
    [InlineData("*Scene 1", "1:8: The number 1 cannot be a name. Expected: \"(\" or a name.")]
    [InlineData("*GainItem gold coin", "1:16: The line is complete before \"coin\". Nothing more may follow.")]
    [InlineData("*AddPhoneCall Ann In", "1:19: \"In\" stands before the name, as in \"*AddPhoneCall In Ann\".")]
    [InlineData("#VideoCallBottom room MC", "1:2: There is no \"#VideoCallBottom\". Did you mean \"#VideoCallButtom\"?")]
    [InlineData("*Else If (Courage > 1)", "1:7: The line is complete before \"If\". \"Elseif\" is one word.")]
    [InlineData("*StartChoice (Loop a,b)\n*StartChoice (Loop A, B)", "1:15: Routes that lead back are written without blanks, in capitals: \"(Loop A,B)\".", "2:21: Routes that lead back are written without blanks, in capitals: \"(Loop A,B)\".")]
    [InlineData("*Else if (Courage > 1)", "1:7: The line is complete before \"if\". \"Elseif\" is one word.")]
    [InlineData("*Remove Chat", "1:2: There is no command \"*Remove\". \"RemoveChat\" is one word.")]
    [InlineData("*End Choice", "1:2: There is no command \"*End\". \"EndChoice\" is one word.")]
    [InlineData("*If (Courage > 1 and Courage < 5)", "1:18: \"and\" does not belong here. Did you mean \"AND\"?")]
    [InlineData("*OpenPoster Ann Lee (x", "1:21: The line is complete before \"(\". Nothing more may follow.")]
    [InlineData("*CameraMove Up", "1:13: \"Up\" does not belong here. Expected: \"Left\", \"Left_Middle\", \"Middle\", \"Right\" or \"Right_Middle\".")]
    [InlineData("*If (Courage>=3)", "1:14: A comparison is written with blanks around it, as in \"Courage >= 3\" or \"Courage == 3\". A value is set without a sign: \"*SetAttribute Courage 3\".")]
    [InlineData("*AddLetter\nDear *Ann*\n*RemoveLetter", "2:6: A letter cannot hold a \"*\": write ✱, and readers see one. Its last line is \"*RemoveLetter\".")]
    [InlineData("A. Leave", "1:9: An option cannot be the last line of a script.")]
    // The text swallows the lines after it, yet the fault is where it began.
    [InlineData("*AddPopup (Title Hello\n*Delay 1\nAnn(sad): Oh.", "1:17: This text runs on to line 3. Is a \")\" missing at its end?")]
    [InlineData("/* A note */\nAnn: hi\n/*\n/* Another */\n*/\nAnn: Oh.", "1:1: This remark goes on to line 5. \"*/\" ends one only on a line of its own, without blanks.")]
    [InlineData("*Start\n/* Later:\nAnn: hi */\nAnn: Oh.\n*Finish", "2:1: This remark goes on to line 5. \"*/\" ends one only on a line of its own, without blanks.")]
    [InlineData("/* Later:\n/* A note */\nAnn: hi\n*/\nAnn: Oh.")]
    [InlineData("/*\nHis coat costs 3 */4 of it.\n*/\nAnn: Oh.")]
    [InlineData("*Start\nAnn: Bye.\n*Finish\nB\nAnn: Or not.\n*Finish\n// Done",
        "3:1: The chapter ends here, and nobody reads what follows. \"*Finish\" is its last line; a route ends where the next letter stands.")]
    // One fault for each line, and none for the good ones between
    [InlineData("*Delay x y z\nAnn: hi\n5 + 5", "1:8: \"x\" does not belong here. Expected: a number.",
        "3:1: A line cannot begin with \"5\". Expected: a speaker, a command with \"*\", or a tag with \"#\".")]
    public void FaultsAreToldWithTheirPlace(string script, params string[] faults) =>
        Assert.Equal(faults, ScriptChecker.Check(script).Select(fault => fault.ToString()));
}
