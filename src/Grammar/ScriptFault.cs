namespace Fablet.Grammar;

/// <summary>What is wrong at one place of a chapter script, in words for its writer. Line and column count from 1.</summary>
/// <param name="IsDoubt">It may be meant so.</param>
public readonly record struct ScriptFault(int Line, int Column, string Message, bool IsDoubt = false)
{
    public override string ToString() => $"{Line}:{Column}: {Message}";
}
