using System.Globalization;
using System.Text;
using Quorvel;
using Quorvel.CoreUtil;
using Quorvel.Scene;

/// <summary>What the game tells of faults that it handled, and where its player was.</summary>
public static class CrashlyticsUtility
{
    private const string LogTag = nameof(CrashlyticsUtility), UnavailableValue = "Unavailable", ErrorValue = "Error", LuaExceptionSeparator = "stack traceback:";

    public static void LogException(string message, string stackTrace) => CrashlyticsHelper.LogException(message, stackTrace);

    /// <param name="context">What the game was about to do, and with what.</param>
    public static void LogHandledException(string context, Exception? exception)
    {
        LogUtil.Error($"{context} ({exception})");
        if (!FirebaseInit.IsFirebaseReady)
            return;
        CrashlyticsHelper.Log(context);
        CrashlyticsHelper.LogException(exception);
    }

    /// <summary>Writes the error and reports it.</summary>
    public static void LogHandledError(string message, string stackTrace)
    {
        LogUtil.Error(message);
        if (FirebaseInit.IsFirebaseReady)
            LogException(message, stackTrace);
    }

    public static void SetDeviceId() => CrashlyticsHelper.SetCustomKey(ECrCustomKey.DeviceId, AnalyticsData.DeviceId);

    public static void SetGameMode() => CrashlyticsHelper.SetCustomKey(ECrCustomKey.GameMode, AnalyticsData.Mode);

    public static void SetInstallerPackageName()
    {
        var installer = ErrorValue;
        try
        {
            installer = PlatformUtil.QueryInstallerPackageName() is { Length: > 0 } name ? name : UnavailableValue;
        }
        catch (Exception fault)
        {
            LogUtil.Error($"{LogTag} QueryInstallerPackageName Exception: {fault.Message} / {fault.StackTrace}");
        }
        CrashlyticsHelper.SetCustomKey(ECrCustomKey.InstallerPackageName, installer);
    }

    public static void SetUDID(string udid)
    {
        CrashlyticsHelper.SetUserId(udid);
        CrashlyticsHelper.SetCustomKey(ECrCustomKey.UDID, udid);
    }

    public static void SetGameLocation(ESceneType sceneType)
    {
        if (!FirebaseInit.IsFirebaseReady)
            return;
        var location = sceneType is ESceneType.Loading or ESceneType.Lobby ? sceneType.ToString() : StoryDirector.Instance.StoryCode;
        CrashlyticsHelper.SetCustomKey(ECrCustomKey.Location, location);
    }

    public static void SetGameChapter(int chapter) => CrashlyticsHelper.SetCustomKey(ECrCustomKey.Chapter, Text(chapter));

    /// <param name="line">Its place in the list that is being read.</param>
    public static void SetGameLine(int line, LineComponent? lineComponent)
    {
        CrashlyticsHelper.SetCustomKey(ECrCustomKey.Line, Text(line));
        CrashlyticsHelper.SetCustomKey(ECrCustomKey.TextLineCount, Text(lineComponent?.TextLineCount ?? 0));
    }

    /// <param name="errorText">The message, a line "stack traceback:", and the stack.</param>
    public static void LogLuaException(string? errorText)
    {
        var (message, stack, isStack) = (new StringBuilder(), new StringBuilder(), false);
        using var lines = new StringReader(errorText ?? "");
        while (lines.ReadLine() is { Length: > 0 } line)
            if (!isStack && line == LuaExceptionSeparator)
                isStack = true;
            else if (isStack)
                stack.Append(". . .|| ").AppendLine(line);
            else
                message.AppendLine(line);
        if (message.Length > 0 && stack.Length > 0)
            CrashlyticsHelper.LogException("[LuaException!!!] " + message, stack.ToString());
    }

    private static string Text(int number) => number.ToString(CultureInfo.InvariantCulture);
}
