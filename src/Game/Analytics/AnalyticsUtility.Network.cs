using Server.Models.Response;

public static partial class AnalyticsUtility
{
    /// <param name="code">None when there was no answer.</param>
    public static void NetworkResponseReceive(string path, int userId, ECode code, string? error) { }

    public static void DeleteAccount() { }
}
