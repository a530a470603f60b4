using System.Text.RegularExpressions;
using Fablet.Grammar;

namespace Fablet.Content;

/// <summary>Lines of a chapter that readers see in another way than they look: it may be meant.</summary>
internal static partial class ReadOtherwise
{
    public static IEnumerable<(Capture Place, string Advice)> DoubtsOf(string line)
    {
        if (PopupTitle().Match(line).Groups[1] is { Success: true } title)
            yield return (title, "Only an achievement shows its title: \"Type Achievement\".");
        if (TextlessMessage().Match(line) is { Success: true } message)
            yield return (message, "Readers see this only with a text: \"Content A lamp is lit\".");
        if (ColonBeforeText().Match(line).Groups[1] is { Success: true } colon)
            yield return (colon, "Readers will see this, too: no colon stands before a text in parentheses.");
        if (NoticePart().Match(line).Groups[1] is { Success: true } part)
            yield return (part, "Readers get a notice only with a picture: \"ShowIcon heart\".");
        if (PlacelessBroadcast().Match(line) is { Success: true } broadcast)
            yield return (broadcast, "The picture is black without a place: \"Scene\" says which.");
        if (SpokenRemark().Match(line) is { Success: true } remark)
            yield return (remark, "Readers will see this, too: a remark stands on a line of its own.");
        if (BareName().Match(line) is { Success: true } name)
            yield return (name, $"Readers will see this as it stands here. For the name write \"${{{name.Value}}}\".");
    }

    /// <summary>After a call within a chat the story goes on in the room.</summary>
    public static IEnumerable<ScriptFault> LostScreens(IEnumerable<ChapterLine> chapter)
    {
        var open = new Stack<(int Line, string Beginning)>();
        ScriptFault? lost = null;
        foreach (var line in chapter)
            if (Screen().Match(line.Text) is { Success: true } screen)
            {
                lost = null;
                if (screen.Groups[1].Value is "Add" or "Start")
                    open.Push((line.Number, screen.Value));
                else if (open.TryPop(out _) && open.TryPeek(out var around))
                    lost = line.At(screen, $"\"{around.Beginning}\" of line {around.Line} ends here, too: what follows is read in the room. Begin it again below.");
            }
            else if (lost is { } doubt && !line.IsStatement && ChapterPeople.Speech().IsMatch(line.Text))
            {
                yield return doubt;
                lost = null;
            }
    }

    /// <summary>On a telephone the options stand alone. What the reader's own character asks there is a note to other writers.</summary>
    public static IEnumerable<ScriptFault> UnseenQuestions(IEnumerable<ChapterLine> chapter)
    {
        var open = new Stack<string>();
        var asks = false;
        foreach (var line in chapter)
        {
            if (Screen().Match(line.Text) is { Success: true } screen)
            {
                if (screen.Groups[1].Value is "Add" or "Start")
                    open.Push(screen.Value);
                else
                    open.TryPop(out _);
            }
            else if (asks && open.TryPeek(out var around) && around is "*AddChat" or "*AddSocialPlatform"
                && ChapterPeople.Speech().Match(line.Text).Groups[1] is { Success: true } speaker && speaker.Value != CommandConstants.MC)
                yield return line.At(speaker, "In chats and feeds readers don't see the line that asks: it belongs before \"*StartChoice\", and below that a note such as \"MC: What do I answer?\".");
            asks = PlainChoice().IsMatch(line.Text) || (asks && line.Text == "");
        }
    }

    /// <summary>What can be worn has no question of the story's above it: the game asks for each part itself.</summary>
    public static IEnumerable<ScriptFault> LinesAboveLooks(IEnumerable<ChapterLine> chapter)
    {
        var isAbove = false;
        foreach (var line in chapter)
            if (PartOfLook().Match(line.Text) is { Success: true } part)
                isAbove = part.Groups[1].Value == "Start";
            else if (line.Text is [>= 'A' and <= 'N'])
                isAbove = false;
            else if (isAbove && (line.Text is ['*', ..] || ChapterPeople.Speech().IsMatch(line.Text)))
                yield return new ScriptFault(line.Number, line.Indent + 1, "Readers pass this by: here stand only a tag and what can be chosen. It belongs before \"*StartLookChoice\".");
    }

    /// <summary>Lines that show only in a view. A piece that is inserted may be read in one.</summary>
    public static IEnumerable<ScriptFault> LinesWithoutView(IEnumerable<ChapterLine> chapter)
    {
        var open = new HashSet<string>();
        foreach (var line in chapter)
            if (View().Match(line.Text) is { Success: true } view)
            {
                if (view.Groups[1].Value is "Add" or "Start")
                    open.Add(view.Value);
                else
                    open.RemoveWhere(beginning => beginning.EndsWith(view.Groups[2].Value));
            }
            else if (!line.IsPage && PartOfView().Match(line.Text) is { Success: true } part && !open.Contains("*StartInsertGroup") && !open.Contains(ViewOf(part.Value)))
                yield return line.At(part, part.Value == "*ChangeTVScene" ? "Outside a broadcast readers see this place small, with black around it: \"*Scene\" changes it there."
                    : $"Readers pass this by: it shows only in the block that begins with \"{ViewOf(part.Value)}\".");
    }

    private static string ViewOf(string part) => part switch
    {
        "#FirstName" or "#LastName" => "*StartNameInput",
        "#DisplayModule" or "#OperationModule" or "*StartComponentChoice" => "*StartComponentDisplay",
        "#VideoCallTop" or "#VideoCallButtom" or "*ChangeVideoCallType" => "*AddVideoCall",
        "*ChangePhoneCallType" => "*AddPhoneCall",
        "*SendPicture" or "*SendVideo" or "*ChangeChatType" => "*AddChat",
        "*WriteLetter" => "*StartWriteLetter",
        "*ChangeTVScene" => "*AddTV",
        _ => "*AddSocialPlatform",
    };

    [GeneratedRegex(@"^\*AddPopup\b(?!.*\bType\s+Achievement\b).*[(|]\s*(Title)\b")]
    private static partial Regex PopupTitle();

    [GeneratedRegex(@"^\*Add(?:Popup|SearchText)\b(?!.*[(|]\s*Content[\s:])")]
    private static partial Regex TextlessMessage();

    [GeneratedRegex(@"^[*#][^:]*[(|]\s*(?:Content|Title|Name)(:)")]
    private static partial Regex ColonBeforeText();

    [GeneratedRegex(@"^\*(?:Add|Sub)Attribute\b(?!.*\bShowIcon\b).*[(|]\s*(Show\w+|DisplayName)\b")]
    private static partial Regex NoticePart();

    /// <summary>Where there is no signal, nothing else is seen.</summary>
    [GeneratedRegex(@"^\*(?:AddTV|ChangeTVScene)\b(?!.*[(|]\s*(?:Scene\s|Item\s+NoSignal\b))")]
    private static partial Regex PlacelessBroadcast();

    /// <summary>Behind what somebody says, or an option. Behind a command nobody sees it.</summary>
    [GeneratedRegex(@"(?<=^(?:[A-N]\.|\w[^:]*:).*\s)//(?=\s)")]
    private static partial Regex SpokenRemark();

    /// <summary>In what somebody says, or an option, without the signs that make it a name.</summary>
    [GeneratedRegex(@"(?<=^(?:[A-N]\.|\w[^:]*:).*)(?<!\$\{)\b(?:FirstName|LastName|CustomName)\w*")]
    private static partial Regex BareName();

    [GeneratedRegex(@"^\*(Add|Remove|Start|End)(NameInput|ComponentDisplay|VideoCall|PhoneCall|Chat|TV|WriteLetter|SocialPlatform|InsertGroup)\b")]
    private static partial Regex View();

    [GeneratedRegex(@"^(?:#(?:FirstName|LastName|DisplayModule|OperationModule|VideoCall(?:Top|Buttom))"
        + @"|\*(?:SendPicture|SendVideo|WriteLetter|AddTweet|AddComment|StartComponentChoice|Change(?:(?:Chat|PhoneCall|VideoCall)Type|TVScene)))(?![\w-])")]
    private static partial Regex PartOfView();

    [GeneratedRegex(@"^\*(Start|End)(?:Face|Hair|Outfit|WholeBody|Item|Multi|Pet|Accessory)Choice\b")]
    private static partial Regex PartOfLook();

    /// <summary>Things that can be chosen have their question above them everywhere.</summary>
    [GeneratedRegex(@"^\*StartChoice\b(?!.*\b(?:Type|File|Item)\b)")]
    private static partial Regex PlainChoice();

    /// <summary>Where something begins or ends that is read on a screen or a page of its own.</summary>
    [GeneratedRegex(@"^\*(Add|Remove|Start|End)(?:Chat|PhoneCall|VideoCall|TV|SocialPlatform|ComputerSearch|Letter|Article|WriteLetter)\b")]
    private static partial Regex Screen();
}
