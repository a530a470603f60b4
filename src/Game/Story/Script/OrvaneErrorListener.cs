/*
 * Logs each syntax error that ANTLR raises together with the script line it concerns, and sends
 * position and reason, without that line, to CrashlyticsHelper.
 */
using Antlr4.Runtime;
using Quorvel;

/// <summary>Reports what the parser cannot read, with the line as its writer knows it.</summary>
public sealed class OrvaneErrorListener(string script) : BaseErrorListener
{
    /// <summary>
    /// Split at the first error and reused for later ones.
    /// </summary>
    private string[]? sourceLines;

    public override void SyntaxError(TextWriter output, IRecognizer recognizer, IToken offendingSymbol, int line, int charPositionInLine,
        string msg, RecognitionException? e)
    {
        sourceLines ??= script.ReplaceLineEndings("\n").Split('\n');
        // ANTLR passes no exception when the parser recovers within a rule.
        var reason = e?.Message ?? "";
        LogUtil.Error($"[Script] 错误在脚本的第 {line} 行. 查看第 {charPositionInLine} 个字符. \n"
            + $"ANTLR解析器报错: {msg}, Exception:{reason}\n{sourceLines.ElementAtOrDefault(line - 1)?.Trim()}");
        CrashlyticsHelper.LogException("[Script] ANTLR4 Script parsing error",
            $"error at line {line}, character {charPositionInLine}, error reason: {msg}, Exception:{reason}");
    }
}
