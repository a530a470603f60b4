namespace Fablet.Content;

/// <summary>Lines that readers don't see where they stand.</summary>
internal sealed class LostLines : IChapterCheck
{
    private static readonly string[] LookChoices =
        ["*StartFaceChoice", "*StartHairChoice", "*StartOutfitChoice", "*StartAccessoryChoice", "*StartWholeBodyChoice", "*StartMultiChoice", "*StartPetChoice"];

    public IEnumerable<ScriptFault> Check(Statement statement)
    {
        // A piece that is inserted may be read in a view.
        if (ViewOf(statement.Command) is { } view && statement.In(view, "*StartInsertGroup") is null)
            yield return statement.Start.Doubt(statement.Command == "*ChangeTVScene"
                ? "Outside a broadcast readers see this place small, with black around it: \"*Scene\" changes it there."
                : $"Readers pass this by: it shows only in the block that begins with \"{view}\".");
        if (statement.Around is not [.., var choice])
            yield break;
        // What can be worn has no question of the story's above it: the game asks for each part itself.
        if (LookChoices.Contains(choice.Command) && statement.Command is Statement.Speech or ['*', ..]
            && statement.Ends == "" && !LookChoices.Append("*StartConfirm").Contains(statement.Command))
            yield return statement.Start.Doubt("Readers pass this by: here stand only a tag and what can be chosen. It belongs before \"*StartLookChoice\".");
        // Things that can be chosen have their question above them everywhere.
        var isPlain = choice.Command == "*StartChoice" && !choice.Has("Type") && !choice.Has("File") && !choice.Has("Item");
        // What the reader's own character asks there is a note to other writers.
        if (isPlain && statement.In(Chapter.Screens)?.Command is "*AddChat" or "*AddSocialPlatform"
            && statement is { Command: Statement.Speech, Words: [{ Text: not CommandConstants.MC } speaker, ..] })
            yield return speaker.Doubt("In chats and feeds readers don't see the line that asks: it belongs before \"*StartChoice\", and below that a note such as \"MC: What do I answer?\".");
    }

    private static string? ViewOf(string command) => command switch
    {
        "#FirstName" or "#LastName" => "*StartNameInput",
        "#DisplayModule" or "#OperationModule" or "*StartComponentChoice" => "*StartComponentDisplay",
        "#VideoCallTop" or "#VideoCallButtom" or "*ChangeVideoCallType" => "*AddVideoCall",
        "*ChangePhoneCallType" => "*AddPhoneCall",
        "*SendPicture" or "*SendVideo" or "*ChangeChatType" => "*AddChat",
        "*WriteLetter" => "*StartWriteLetter",
        "*ChangeTVScene" => "*AddTV",
        "*AddTweet" or "*AddComment" => "*AddSocialPlatform",
        _ => null,
    };
}
