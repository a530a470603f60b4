namespace Fablet.Engine;

public enum TextAlign
{
    Left,
    Center,
    Right,
}

/// <summary>How a text is laid out. Lengths are pixels of the space that it is drawn in.</summary>
public sealed record TextStyle
{
    /// <summary>A role or family that <see cref="FontBook"/> knows.</summary>
    public string Font { get; init; } = FontBook.Sans;

    public float Size { get; init => field = Math.Max(0.1f, value); } = 34;

    /// <summary>From baseline to baseline; 0: fitting to the size.</summary>
    public float LineHeight { get; init; }

    public bool Bold { get; init; }

    public bool Italic { get; init; }

    public TextAlign Align { get; init; }

    /// <summary>Between characters.</summary>
    public float LetterSpacing { get; init; }

    /// <summary>False: only the text's own line ends count.</summary>
    public bool Wraps { get; init; } = true;

    /// <summary>Lines about equally long, in place of full ones with a short one at the end.</summary>
    public bool IsBalanced { get; init; }

    /// <summary>0: any number. What doesn't fit is left out.</summary>
    public int MaxLines { get; init; }

    /// <summary>Ends a text that was cut with "…".</summary>
    public bool Ellipsis { get; init; }

    /// <summary>Above 0: a text too large for its area shrinks, down to this size.</summary>
    public float MinSize { get; init; }

    /// <summary>Shows tags as they are written.</summary>
    public bool IsPlain { get; init; }

    /// <summary>Moves its words, besides what the text's own tags move.</summary>
    public TextEffect? Effect { get; init; }

    internal float FullLineHeight => LineHeight > 0 ? LineHeight : Size * 1.45f;
}
