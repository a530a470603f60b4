public enum JumpLineColorType
{
    NormalLine,
    RunningLine,
    ChoiceLine,
    SceneLine,
    OtherGroupLine,
    HighlightLine,
}

public sealed class JumpLineColor
{
    [Field] public JumpLineColorType type;
    [Field] public Color color;
}

/// <summary>A node of the chapter as a row.</summary>
public class JumpSingleLine : Component
{
    [Field] public Button Button = null!;
    [Field] public Image LineBg = null!;
    [Field] public Color RunningLineBgColor;
    [Field] public Color NormalLineBgColor;
    [Field] public Label IndexText = null!;
    [Field] public Label LineText = null!;
    [Field] public List<JumpLineColor> JumpLineColorList = [];

    /// <summary>The whole text, below the row.</summary>
    [Field] public SceneObject DetailObject = null!;

    [Field] public Label LineDetail = null!;
    [Field] public Canvas? Canvas;

    public bool IsOpenDetail { get; private set; }

    public LineComponent? Line { get; private set; }

    public virtual void SetLines(LineComponent curLine, int index)
    {
        Line = curLine;
        DetailObject.SetActive(IsOpenDetail);
        IndexText.Text = $"{curLine.TextLineCount})";
        var tag = curLine switch
        {
            LineGroupChoice choice => " " + choice.Tag,
            LineGroupAppearanceChoice step => " " + step.Tag,
            LineGroupLookChoice { AppearanceChoices: [var first, ..] } => " " + first.Tag,
            _ => "",
        };
        LineText.Text = LineDetail.Text = RichText.Escape(curLine.Text.Trim() + tag);
        LineBg.Color = NormalLineBgColor;
        SetColor(KindOf(curLine));
        if (Canvas.Alive())
            Canvas.SortingLayer = "Pop Layer";
    }

    public virtual void SetColor(JumpLineColorType kind)
    {
        LineText.Color = JumpLineColorList.Find(entry => entry.type == kind)?.color ?? Color.Black;
        LineBg.Color = kind == JumpLineColorType.RunningLine ? RunningLineBgColor : NormalLineBgColor;
    }

    public virtual void SetRunning(bool isRunning)
    {
        if (isRunning)
            SetColor(JumpLineColorType.RunningLine);
        else
            LineBg.Color = NormalLineBgColor;
    }

    public virtual void SetHighlight(bool isHighlight)
    {
        if (isHighlight)
            LineText.Color = JumpLineColorList.Find(static entry => entry.type == JumpLineColorType.HighlightLine)?.color ?? Color.Black;
        else if (Line is not null)
            SetColor(KindOf(Line));
    }

    public virtual void OnClickDetailButton()
    {
        IsOpenDetail = !IsOpenDetail;
        DetailObject.SetActive(IsOpenDetail);
        Layout.RebuildNow(Object);
    }

    internal static bool IsBlock(LineComponent line) => line.Type.ToString().StartsWith("Group", StringComparison.Ordinal);

    private static JumpLineColorType KindOf(LineComponent line) => line switch
    {
        LineScene => JumpLineColorType.SceneLine,
        LineGroupChoice or LineGroupLookChoice or LineGroupAppearanceChoice => JumpLineColorType.ChoiceLine,
        _ => IsBlock(line) ? JumpLineColorType.OtherGroupLine : JumpLineColorType.NormalLine,
    };
}
