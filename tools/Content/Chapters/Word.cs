using System.Text.RegularExpressions;

namespace Fablet.Content;

/// <summary>A word or a text of a chapter, with its place.</summary>
/// <param name="Part">What it is in the grammar, such as "name" or "tag".</param>
internal sealed record Word(string Text, int Line, int Column, string Part = "")
{
    /// <summary>What must be put right.</summary>
    public ScriptFault Fault(string advice) => new(Line, Column, advice);

    /// <summary>What may be meant so.</summary>
    public ScriptFault Doubt(string advice) => new(Line, Column, advice, IsDoubt: true);

    public Word Piece(int start, int length) => this with { Text = Text.Substring(start, length), Column = Column + start };

    public Word Piece(Capture place) => Piece(place.Index, place.Length);

    /// <summary>All that stands between the separators, without the blanks around it.</summary>
    public IEnumerable<Word> Split(char separator, int count = int.MaxValue)
    {
        var start = 0;
        foreach (var piece in Text.Split(separator, count))
        {
            if (piece.Trim() is { Length: > 0 } text)
                yield return Piece(start + piece.IndexOf(text, StringComparison.Ordinal), text.Length);
            start += piece.Length + 1;
        }
    }
}
