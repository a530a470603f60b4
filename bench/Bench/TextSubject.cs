using Fablet.Engine;

namespace Fablet.Bench;

/// <summary>Long lines of a story are cut into pages while the reader waits for the next one.</summary>
public sealed class TextSubject : ISubject
{
    private const int Characters = 2000, LinesPerPage = 4, PageWidth = 888;
    private const string English = "The lamps along the quay had been lit an hour early, and nobody would say who had asked for it. ";
    private const string Chinese = "码头上的灯提前一小时就亮了，没有人愿意说是谁吩咐的。她在去大门的路上数了两遍，";
    private const string Coloured = "She took <color=red>the lantern</color> and the <i>old</i> map. <color=blue>Nobody</color> saw her leave, nobody at all. ";
    private static readonly TextStyle Story = new() { Font = FontBook.Serif, Size = 42, LineHeight = 62 };

    public string Name => "text";

    public IEnumerable<Figure> Measure()
    {
        foreach (var (language, sentence, end) in new[] { ("English", English, ' '), ("coloured English", Coloured, ' '), ("Chinese", Chinese, '，') })
        {
            var text = string.Concat(Enumerable.Repeat(sentence, Characters / sentence.Length + 1))[..Characters];
            Cut(text, end);
            yield return new($"{Characters} characters of {language}, cut into pages", Figure.Time(() => Cut(text, end), 31), 5);
        }
        yield return new("laying out a sentence that was never seen",
            Figure.Time(() => TextLayout.Create(English + Random.Shared.Next(), Story, PageWidth), 31), 0.5);
    }

    /// <summary>Takes words, or clauses, off the end until the rest fits a page.</summary>
    private static void Cut(string text, char end)
    {
        while (text.Length > 0)
        {
            var length = text.Length;
            while (TextLayout.CountLines(text[..length], Story, PageWidth, LinesPerPage) > LinesPerPage)
                length = text.LastIndexOf(end, length - 2) + 1;
            text = text[length..];
        }
    }
}
