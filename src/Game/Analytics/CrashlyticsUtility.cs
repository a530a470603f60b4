using Quorvel;

public static class CrashlyticsUtility
{
    /// <summary>Writes the error and reports it.</summary>
    public static void LogHandledError(string message, string stackTrace)
    {
        LogUtil.Error(message);
        CrashlyticsHelper.LogException(message, stackTrace);
    }
}
