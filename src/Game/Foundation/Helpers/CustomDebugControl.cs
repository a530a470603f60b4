using System.Runtime.CompilerServices;

namespace Quorvel;

/// <summary>Debug output of the story code.</summary>
public static class CustomDebugControl
{
    public static bool IsDisplayModeOn = true;

    [System.Diagnostics.Conditional("LOG_LEVEL_DEBUG")]
    public static void Log(string message) { }

    [System.Diagnostics.Conditional("LOG_LEVEL_DEBUG")]
    public static void LogDevice(string message) { }

    /// <summary>Tells a writer of a condition that a script breaks. Never stops.</summary>
    public static void Assert(bool condition, string message)
    {
        if (!condition)
            LogUtil.Warning(message);
    }

    /// <summary>The same; the message is only put together when it is needed.</summary>
    public static void Assert(bool condition, [InterpolatedStringHandlerArgument(nameof(condition))] ref AssertMessage message)
    {
        if (!condition)
            LogUtil.Warning(message.ToStringAndClear());
    }

    public static void LogError(string message) => LogUtil.Error(message);

    [InterpolatedStringHandler]
    public ref struct AssertMessage
    {
        private DefaultInterpolatedStringHandler text;

        public AssertMessage(int literalLength, int formattedCount, bool condition, out bool isNeeded)
        {
            isNeeded = !condition;
            text = isNeeded ? new DefaultInterpolatedStringHandler(literalLength, formattedCount) : default;
        }

        public void AppendLiteral(string value) => text.AppendLiteral(value);

        public void AppendFormatted<T>(T value) => text.AppendFormatted(value);

        public string ToStringAndClear() => text.ToStringAndClear();
    }
}
