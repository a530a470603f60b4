/*
 * Reports what players say and share: invitations, feedback, questionnaires, gift codes, opened
 * notifications, pairing changes and messaging tokens. Values go from the caller, or from Player
 * for InviteMember, into fields based on Common and on to Send. Two methods can end without an
 * event: SuggestSubmit logs an error when an array has the wrong size, and FirebaseMessageToken
 * quietly skips an empty token. GiftCodeVerify passes a condition along with two of its values,
 * tying the type to success and the reason to failure.
 */
using static Quorvel.Analytics.EField;

namespace Quorvel.Analytics;

// What players tell the game and each other.
public static partial class AnalyticsUtility
{
    /// <summary>
    /// These sizes match the slots written out in SuggestSubmit, int0 to int11 and str2 to str6.
    /// Change a size and its slots together.
    /// </summary>
    private const int SuggestOptions = 12, SuggestTexts = 5;

    /// <param name="inviteProgress">Friends who came.</param>
    public static void InviteFriends(int inviteProgress, int task1Progress, int task2Progress, int task3Progress, int task4Progress) => Send(EEvent.InviteFriends, new(Common)
    {
        { int0, inviteProgress },
        { int1, task1Progress },
        { int2, task2Progress },
        { int3, task3Progress },
        { int4, task4Progress },
    });

    /// <summary>The player has come by a friend's code.</summary>
    public static void InviteMember() => Send(EEvent.InviteMember, new(Common)
    {
        { int0, Player.Inviter },
        { int1, Player.TotalLoginDays == 1 },
    });

    /// <summary>
    /// The story may be empty and is then sent as "Default"; the details go out unchanged. str1
    /// isn't filled, but UserFeedback uses it for the address in its own event.
    /// </summary>
    public static void Feedback(string storyName, string details) => Send(EEvent.Feedback, new(Common)
    {
        { str0, EmptyIsDefault(storyName) },
        { str2, details },
    });

    /// <summary>
    /// The event is called EmailGet, not UserFeedback. Only the event is sent here; the profile's
    /// address is changed separately by UpdateLatestFeedbackEmail.
    /// </summary>
    public static void UserFeedback(string email) => Send(EEvent.EmailGet, new(Common)
    {
        { str1, email },
    });

    /// <summary>Questions are on screen.</summary>
    /// <param name="storyName">The story that was read last.</param>
    public static void SuggestUnlock(string storyName) => Send(EEvent.SuggestUnlock, new(Common)
    {
        { str0, EmptyIsDefault(storyName) },
    });

    /// <param name="options">Twelve.</param>
    /// <param name="suggests">Five.</param>
    public static void SuggestSubmit(string storyName, int[] options, string[] suggests)
    {
        // Checked before any field is built. A shorter array would throw when options[11] is read,
        // and a longer one would lose its extra answers unnoticed.
        if (options.Length != SuggestOptions)
        {
            LogUtil.Error($"[Analytics] SuggestSubmit has a wrong size of options! {options.Length}");
            return;
        }
        // Reached only when the options fit, so if both arrays are wrong, only the options are
        // logged.
        if (suggests.Length != SuggestTexts)
        {
            LogUtil.Error($"[Analytics] SuggestSubmit has a wrong size of suggests! {suggests.Length}");
            return;
        }
        // Position decides the slot, so the order of both arrays is part of the report. Options
        // keep their index, while texts are shifted by two: options[3] goes to int3 and
        // suggests[3] to str5.
        Send(EEvent.SuggestSubmit, new(Common)
        {
            { str0, EmptyIsDefault(storyName) },
            { str2, suggests[0] },
            { str3, suggests[1] },
            { str4, suggests[2] },
            { str5, suggests[3] },
            { str6, suggests[4] },
            { int0, options[0] },
            { int1, options[1] },
            { int2, options[2] },
            { int3, options[3] },
            { int4, options[4] },
            { int5, options[5] },
            { int6, options[6] },
            { int7, options[7] },
            { int8, options[8] },
            { int9, options[9] },
            { int10, options[10] },
            { int11, options[11] },
        });
    }

    /// <summary>
    /// The code is in str0, as in GiftCodeVerify, so the entry can be matched with its outcome.
    /// </summary>
    public static void GiftCodeConfirm(string redemptionCode) => Send(EEvent.GiftCodeConfirm, new(Common)
    {
        { str0, redemptionCode },
    });

    /// <param name="failedReason">1 no connection, 2 unknown code, 3 too late, 4 used already, 5 anything else, 6 all gifts taken.</param>
    public static void GiftCodeVerify(string redemptionCode, string? redemptionType, bool isSuccess, int failedReason) => Send(EEvent.GiftCodeVerify, new(Common)
    {
        { str0, redemptionCode },
        { str1, redemptionType, isSuccess && !string.IsNullOrEmpty(redemptionType) },
        { int0, isSuccess },
        { int1, failedReason, !isSuccess },
    });

    /// <summary>A notification has opened the game.</summary>
    public static void NoticeResponse(string? noticeId) => Send(EEvent.NoticeResponse, new(Common)
    {
        { str0, MissingIsDefault(noticeId) },
    });

    /// <summary>
    /// Covers only the change itself; the pairing kept in the profile is sent by
    /// UpdatePairingProperty.
    /// </summary>
    public static void PairingChanged(EPairing previous, EPairing current, string reason) => Send(EEvent.PairingChanged, new(Common)
    {
        { str0, previous },
        { str1, current },
        { str2, reason },
    });

    /// <summary>
    /// Without a token there is nothing to report, so no event is sent, whereas NoticeResponse
    /// sends "Default" for a missing id.
    /// </summary>
    public static void FirebaseMessageToken(string? token)
    {
        if (!string.IsNullOrEmpty(token))
            Send(EEvent.FirebaseMessageToken, new(Common)
            {
                { str0, token },
            });
    }
}
