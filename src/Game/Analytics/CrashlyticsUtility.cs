using Quorvel;

/// <summary>What the game tells of faults that it survived, and where its player was.</summary>
public static class CrashlyticsUtility
{
    /// <summary>Writes the error and reports it.</summary>
    public static void LogHandledError(string message, string stackTrace)
    {
        LogUtil.Error(message);
        CrashlyticsHelper.LogException(message, stackTrace);
    }

    /// <param name="context">What the game was about to do, and with what.</param>
    public static void LogHandledException(string context, Exception exception)
    {
        LogUtil.Error($"{context} ({exception})");
        CrashlyticsHelper.Log(context);
        CrashlyticsHelper.LogException(exception);
    }

    public static void SetGameChapter(int chapter) => CrashlyticsHelper.SetCustomKey(ECrCustomKey.Chapter, chapter.ToString());

    /// <param name="line">Its place in the list that is being read.</param>
    public static void SetGameLine(int line, LineComponent? lineComponent)
    {
        CrashlyticsHelper.SetCustomKey(ECrCustomKey.Line, line.ToString());
        CrashlyticsHelper.SetCustomKey(ECrCustomKey.TextLineCount, lineComponent?.TextLineCount.ToString() ?? "0");
    }
}
