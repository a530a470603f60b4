/*
 * Accepts the begin and end of each social login and logout, but the bodies are empty, so calls
 * change nothing.
 */
using Server.Models.Data;

public static partial class AnalyticsUtility
{
    public static void SocialLoginBegin(ELoginType type) { }

    /// <param name="error">Null when there was none.</param>
    public static void SocialLoginEnd(ELoginType type, string? error) { }

    public static void SocialLogoutBegin(ELoginType type) { }

    public static void SocialLogoutEnd(ELoginType type) { }
}
