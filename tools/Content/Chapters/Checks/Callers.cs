/*
 * Finds callers, chat partners and authors of posts for whom there is no picture. Check first
 * looks at a picture named by "Type", then lets CallerIn find the word that names the caller, and
 * tests the file of "AvatarName" or else of that name. The field chat carries over from one
 * statement to the next, so an instance serves one chapter, read in order.
 */
using Quorvel.Config;

namespace Fablet.Content;

/// <summary>Who calls, writes or posts and has no picture: an empty circle would do so.</summary>
internal sealed class Callers(StoryFiles files, Figures figures) : IChapterCheck
{
    /// <summary>The last chat that names nobody: it is with the first who writes in it.</summary>
    private Statement? chat;

    public IEnumerable<ScriptFault> Check(Statement statement)
    {
        // The name is the end of the type's text, so the fault marks only that: in "Custom_cat"
        // the 3 letters from position 7.
        if (statement["Type"] is { } type && ANTLRUtility.CustomAvatarIn(type.Text) is { Length: > 0 } own && !files.HasAnyOf(PathOf(own)))
            yield return type.Piece(type.Text.Length - own.Length, own.Length).Fault($"There is no {PathOf(own)}.svg.");
        // A type with a picture makes the caller's own needless. If that picture is missing, the
        // fault above is the only one.
        if (CallerIn(statement) is not { } caller || HasPictureOfType(statement))
            yield break;
        var (name, picture) = (Figures.InOneWord(caller), statement["AvatarName"]);
        // "AvatarName" goes before the caller's name. Whether the name has a figure matters only
        // without it, and only once the picture is found.
        if (!files.HasAnyOf(PathOf(picture?.Text ?? name)))
            yield return NoPicture(picture ?? caller, picture?.Text ?? name);
        else if (picture is null && figures.IsFaceless(name) && figures.IsNew(name))
            yield return caller.Fault($"{figures.NoFigure(name)} Who only calls or writes stands in \"_ignoreCheckCharacter\" of "
                + $"Stories/StoryConfig/{files.Code}.config.json: else an empty circle would.");
        // A telephone call needs the picture of the reader's character too, whoever calls.
        if (statement.Command == "*AddPhoneCall" && !files.HasAnyOf(PathOf(CommandConstants.MC)))
            yield return NoPicture(caller, CommandConstants.MC);
    }

    /// <summary>
    /// Null where nobody has to be checked. It changes chat, so it may be called only once for each
    /// statement.
    /// </summary>
    private Word? CallerIn(Statement statement)
    {
        switch (statement.Command)
        {
            case "*AddPhoneCall" or "*AddTweet" or "*AddComment": return statement.Part("name");
            case "*AddChat": return statement.Part("chat_target");
            // The first word here is the place, the second the person.
            case "#VideoCallTop": return statement.Words.ElementAtOrDefault(1);
            // Only the first speaker of a chat gets through: if "Leo" writes and then "Ann", Leo
            // alone is checked. A voice doesn't count as the first, since chat is set only after
            // that test.
            case Statement.Speech when statement.In("*AddChat") is { } around && around != chat && !Figures.IsVoice(Figures.InOneWord(statement.Words[0])):
                chat = around;
                return around.Part("chat_target") is null && !HasPictureOfType(around) ? statement.Words[0] : null;
            default: return null;
        }
    }

    /// <summary>Callers that nobody knows have one of the telephone, and "Type Custom_cat" names one.</summary>
    private static bool HasPictureOfType(Statement statement) => statement["Type"] is { } type && (type.Text == "Unknown" || ANTLRUtility.CustomAvatarIn(type.Text) != "");

    private string PathOf(string name) => ResourcesRoute.ChatAvatarSprite(files.Code, name);

    private ScriptFault NoPicture(Word place, string name) => place.Fault($"There is no {PathOf(name)}.svg: an empty circle would call or write.");
}
