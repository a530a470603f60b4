namespace Fablet.Grammar;

/// <summary>What is wrong at one place of a chapter script, in words for its writer. Line and column count from 1.</summary>
public readonly record struct ScriptFault(int Line, int Column, string Message)
{
    public override string ToString() => $"{Line}:{Column}: {Message}";
}
