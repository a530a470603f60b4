using Server.Models.Response;
using static Quorvel.Analytics.EField;

namespace Quorvel.Analytics;

// Who plays, and what the server answers.
public static partial class AnalyticsUtility
{
    public static void SocialLoginBegin(ELoginType loginType) => Send(EEvent.SocialLoginBegin, new(Common)
    {
        { str0, loginType },
    });

    /// <param name="error">Null when there was none.</param>
    public static void SocialLoginEnd(ELoginType loginType, string? error) => Send(EEvent.SocialLoginEnd, new(Common)
    {
        { str0, loginType },
        { str1, Or(error, NoError) },
    });

    public static void SocialLogoutBegin() => Send(EEvent.SocialLogoutBegin, new(Common));

    public static void SocialLogoutEnd() => Send(EEvent.SocialLogoutEnd, new(Common));

    public static void DeleteAccount() => Send(EEvent.DeleteAccount, new(Common)
    {
        { int0, Player.UserId },
    });

    /// <param name="code">None when there was no answer, or none that can be read.</param>
    public static void NetworkResponseReceive(string path, int userId, ECode code, string? error) => Send(EEvent.NetworkResponseReceive, new(Common)
    {
        { str0, path },
        { str1, code },
        { str2, code == ECode.OK ? NoError : Or(error, "Unknown Error") },
        { int0, userId },
    });
}
