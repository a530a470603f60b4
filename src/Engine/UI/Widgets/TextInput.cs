using System.Globalization;
using System.Numerics;

namespace Fablet.Engine;

public enum InputContent
{
    Any,
    WholeNumber,
    Number,
    Email,
    LettersAndDigits,
    Password,
}

/// <summary>
/// A text that the player writes. It is plain text: tags in it show as they are. Positions count UTF-16 units, and neither the caret nor
/// the limit ever stands inside a character.
/// </summary>
public sealed class TextInput : Selectable, IPointerDrag, IPointerPotentialDrag
{
    private const float BlinkSeconds = 0.53f;
    private static readonly Color CaretColor = Color.Parse("#F0705A"), SelectionColor = Color.Parse("#F4B74059");
    private string text = "", composition = "";
    private Label? label;
    private SceneObject? placeholder;

    /// <summary>The ends of what is marked; equal when nothing is.</summary>
    private int caret, anchor;

    private double caretMovedAt;
    private bool isChosen, caretShows;

    /// <summary>The player has changed what stood here.</summary>
    private bool hasWritten;

    [Field("label")]
    public Label? Label
    {
        get => label;
        set
        {
            label = value;
            ShowText();
        }
    }

    /// <summary>Active while there is no text.</summary>
    [Field("placeholder")]
    public SceneObject? Placeholder
    {
        get => placeholder;
        set
        {
            placeholder = value;
            ShowText();
        }
    }

    /// <summary>Longest text in UTF-16 units; 0 for any length.</summary>
    [Field("limit")]
    public int Limit { get; set; }

    [Field("content")]
    public InputContent Content { get; set; }

    /// <summary>Enter makes a new line instead of ending.</summary>
    [Field("multiLine")]
    public bool MultiLine { get; set; }

    /// <summary>Can be marked and copied, not changed by the player.</summary>
    [Field("readOnly")]
    public bool ReadOnly { get; set; }

    /// <summary>Setting it cuts it to the limit and tells the listeners of <see cref="Changed"/> as typing does.</summary>
    [Field("text")]
    public string Text
    {
        get => text;
        set
        {
            var old = text;
            SetQuietly(value);
            if (text != old && Object is not null)
                Changed.Invoke(text);
        }
    }

    [Field("change")]
    public UIEvent<string> Changed { get; private set; } = new();

    /// <summary>Enter was pressed or the player went elsewhere.</summary>
    [Field("end")]
    public UIEvent<string> Ended { get; private set; } = new();

    [Field("select")]
    public UIEvent Selected { get; private set; } = new();

    [Field("deselect")]
    public UIEvent Deselected { get; private set; } = new();

    internal override Rect? TextPlace
    {
        get
        {
            if (!isChosen || ReadOnly || !label.Alive())
                return null;
            var place = CaretPlace;
            return Rect.FromCorners(label.Box.ToScreen(place.Min), label.Box.ToScreen(place.Max));
        }
    }

    /// <summary>Tells the player that the end of what was pasted found no room.</summary>
    public static Action? TellCut { get; set; }

    private int ShownCaret => caret + composition.Length;

    /// <summary>In the label's space. Where lines break, blanks may hang out of the field, and the caret waits at its edge.</summary>
    private Rect CaretPlace => label!.CaretAt(ShownCaret) is var place && MultiLine
        ? place with { X = Math.Max(label.Box.Area.X, Math.Min(place.X, label.Box.Area.Right - 3)) } : place;

    private int From => Math.Min(caret, anchor);

    private int To => Math.Max(caret, anchor);

    /// <summary>Without telling the listeners.</summary>
    public void SetQuietly(string? value)
    {
        value ??= "";
        if (!MultiLine)
            value = value.ReplaceLineEndings(" ");
        text = Limit > 0 ? Cut(value, Limit) : value;
        caret = WholeIndex(Math.Min(caret, text.Length));
        anchor = WholeIndex(Math.Min(anchor, text.Length));
        ShowText();
    }

    /// <summary>The keyboard writes here from now on.</summary>
    public void Activate()
    {
        Focus.Set(this);
        MoveCaret(text.Length, keepsAnchor: false);
    }

    public void Deactivate()
    {
        if (isChosen)
            Focus.Set(null);
    }

    public void SelectAll()
    {
        anchor = 0;
        MoveCaret(text.Length, keepsAnchor: true);
    }

    public override void OnPointerDown(PointerEvent pointer)
    {
        base.OnPointerDown(pointer);
        if (isChosen && label.Alive())
            MoveCaret(label.IndexAt(label.Box.FromScreen(pointer.Position)), keepsAnchor: false);
    }

    public void OnPotentialDrag(PointerEvent pointer) => pointer.DragsAtOnce = true;

    public void OnDrag(PointerEvent pointer)
    {
        if (isChosen && label.Alive())
            MoveCaret(label.IndexAt(label.Box.FromScreen(pointer.Position)), keepsAnchor: true);
    }

    protected internal override void OnCreate() => ShowText();

    protected internal override void OnDisable()
    {
        base.OnDisable();
        Deactivate();
    }

    protected internal override void OnUpdate()
    {
        var shows = isChosen && (Input.IsIdle || (Time.RealNow - caretMovedAt) % (2 * BlinkSeconds) < BlinkSeconds);
        if (shows == caretShows)
            return;
        caretShows = shows;
        Redraw.Request();
    }

    internal override void Submit() { }

    internal override void OnChosen(bool isChosen)
    {
        this.isChosen = isChosen;
        composition = "";
        caretMovedAt = Time.RealNow;
        ShowText();
        if (isChosen)
        {
            Selected.Invoke();
            return;
        }
        anchor = caret;
        Ended.Invoke(text);
        Deselected.Invoke();
    }

    internal override bool TakesKey(in InputEvent input)
    {
        // While a composition is open its keys belong to the input method.
        if (composition.Length > 0)
            return true;
        switch (input.Key)
        {
            case Key.Left:
                MoveCaret(anchor != caret && !input.Shift ? From : Before(caret, input.Control), input.Shift);
                return true;
            case Key.Right:
                MoveCaret(anchor != caret && !input.Shift ? To : After(caret, input.Control), input.Shift);
                return true;
            case Key.Up or Key.Down when MultiLine && label.Alive():
                var place = label.CaretAt(caret);
                MoveCaret(label.IndexAt(place.Center + new Vector2(0, input.Key == Key.Up ? place.Height : -place.Height)), input.Shift);
                return true;
            case Key.Home or Key.Up:
                MoveCaret(0, input.Shift);
                return true;
            case Key.End or Key.Down:
                MoveCaret(text.Length, input.Shift);
                return true;
            case Key.Backspace:
                Replace(anchor != caret ? From : Before(caret, input.Control), To, "");
                return true;
            case Key.Delete:
                Replace(From, anchor != caret ? To : After(caret, input.Control), "");
                return true;
            case Key.Enter when MultiLine:
                Insert("\n");
                return true;
            case Key.Enter:
                // The line is written: the key goes on to the button that it was written for.
                Deactivate();
                return false;
            case Key.Escape:
                Deactivate();
                // Who has written nothing means the view around it.
                return hasWritten && text.Length > 0;
            case Key.A when input.Control:
                SelectAll();
                return true;
            case Key.C or Key.X when input.Control:
                if (Content == InputContent.Password || anchor == caret)
                    return true;
                Platform.Current.Clipboard = text[From..To];
                if (input.Key == Key.X)
                    Replace(From, To, "");
                return true;
            case Key.V when input.Control:
                if (Insert(Platform.Current.Clipboard))
                    TellCut?.Invoke();
                return true;
            case Key.Tab:
                return false;
            default:
                return true;
        }
    }

    internal override void TakesText(in InputEvent input)
    {
        if (ReadOnly || !CanInteract)
            return;
        if (input.Kind == InputKind.Composition)
        {
            if (anchor != caret && input.Text.Length > 0)
                Replace(From, To, "");
            composition = input.Text;
            ShowText();
            return;
        }
        composition = "";
        Insert(input.Text);
    }

    /// <summary>In the label's space, under its text.</summary>
    internal void PaintMarks(Painter painter)
    {
        if (!isChosen)
            return;
        if (anchor != caret)
            foreach (var part in label!.AreasOf(From, To))
                painter.Fill(part, SelectionColor, 4);
        if (caretShows && !ReadOnly)
        {
            var place = CaretPlace;
            painter.Fill(place with { X = place.X - 1.5f, Width = 3 }, CaretColor);
        }
    }

    /// <returns>Whether some of it found no room.</returns>
    private bool Insert(string typed)
    {
        var fitting = "";
        foreach (var character in typed.ReplaceLineEndings(MultiLine ? "\n" : " "))
            if (IsAllowed(character, text[..From] + fitting))
                fitting += character;
        var length = fitting.Length;
        if (Limit > 0)
            fitting = Cut(fitting, Math.Max(0, Limit - (text.Length - (To - From))));
        if (fitting.Length > 0)
            Replace(From, To, fitting);
        ShowText();
        return fitting.Length < length;
    }

    private bool IsAllowed(char character, string before) => Content switch
    {
        _ when char.IsControl(character) => character == '\n' && MultiLine,
        // Nothing goes before a minus.
        InputContent.WholeNumber or InputContent.Number when text.AsSpan(To).StartsWith('-') => false,
        InputContent.WholeNumber => char.IsAsciiDigit(character) || (character == '-' && before.Length == 0),
        InputContent.Number => char.IsAsciiDigit(character) || (character == '-' && before.Length == 0)
            || (character == '.' && !before.Contains('.') && !text[To..].Contains('.')),
        InputContent.Email => !char.IsWhiteSpace(character),
        InputContent.LettersAndDigits => char.IsLetterOrDigit(character) || char.IsSurrogate(character),
        _ => true,
    };

    private void Replace(int from, int to, string with)
    {
        if (ReadOnly || !CanInteract || (from == to && with.Length == 0))
            return;
        text = text[..from] + with + text[to..];
        hasWritten = true;
        caret = anchor = from + with.Length;
        caretMovedAt = Time.RealNow;
        ShowText();
        Changed.Invoke(text);
    }

    private void MoveCaret(int index, bool keepsAnchor)
    {
        caret = WholeIndex(Math.Clamp(index, 0, text.Length));
        if (!keepsAnchor)
            anchor = caret;
        caretMovedAt = Time.RealNow;
        ShowCaret();
        Redraw.Request();
    }

    private void ShowText()
    {
        if (placeholder.Alive())
            placeholder.SetActive(text.Length == 0 && composition.Length == 0);
        if (!label.Alive())
            return;
        var shown = Content == InputContent.Password ? new string('•', text.Length) : text;
        label.Editor = this;
        label.IsPlain = true;
        label.Wraps = MultiLine;
        label.Text = composition.Length > 0 ? shown.Insert(caret, composition) : shown;
        ShowCaret();
    }

    /// <summary>Moves the text under its rectangle so that the caret is in sight.</summary>
    private void ShowCaret()
    {
        if (!label.Alive())
            return;
        if (!isChosen)
        {
            label.Scroll = Vector2.Zero;
            return;
        }
        var area = label.Box.Area;
        // A shorter text than the one before must not lie outside.
        var (first, last) = (label.CaretAt(0), label.CaretAt(label.Text.Length));
        // The first character of a text that runs from the right doesn't stand at its left end.
        var (left, top) = (area.X + label.Layout.Lines[0].X, first.Top - label.Scroll.Y);
        var (right, bottom) = (last.X + 3 - label.Scroll.X, last.Y - label.Scroll.Y);
        label.Scroll = new(MultiLine ? 0 : Fill(label.Scroll.X, left, right, area.X, area.Right), Fill(label.Scroll.Y, bottom, top, area.Y, area.Top));

        // The caret comes last: it has to be in sight.
        var place = label.CaretAt(ShownCaret);
        label.Scroll += new Vector2(MultiLine ? 0 : Math.Max(0, area.X - place.X) - Math.Max(0, place.X + 3 - area.Right),
            Math.Max(0, area.Y - place.Y) - Math.Max(0, place.Top - area.Top));
    }

    /// <summary>The nearest place at which a text from <paramref name="start"/> to <paramref name="end"/> leaves no room empty that it could take.</summary>
    private static float Fill(float scroll, float start, float end, float areaStart, float areaEnd) =>
        end - start <= areaEnd - areaStart ? 0 : Math.Max(areaEnd - end, Math.Min(scroll, areaStart - start));

    private int Before(int index, bool byWord)
    {
        if (byWord)
        {
            while (index > 0 && char.IsWhiteSpace(text[index - 1]))
                index--;
            while (index > 0 && !char.IsWhiteSpace(text[index - 1]))
                index--;
            return index;
        }
        return index == 0 ? 0 : WholeIndex(index - 1);
    }

    private int After(int index, bool byWord)
    {
        if (byWord)
        {
            while (index < text.Length && !char.IsWhiteSpace(text[index]))
                index++;
            while (index < text.Length && char.IsWhiteSpace(text[index]))
                index++;
            return index;
        }
        return index == text.Length ? index : index + StringInfo.GetNextTextElementLength(text.AsSpan(index));
    }

    /// <summary>The start of the character that the index stands in.</summary>
    private int WholeIndex(int index)
    {
        var at = 0;
        while (at < index)
        {
            var next = at + StringInfo.GetNextTextElementLength(text.AsSpan(at));
            if (next > index)
                return at;
            at = next;
        }
        return at;
    }

    private static string Cut(string text, int length)
    {
        if (text.Length <= length)
            return text;
        var at = 0;
        while (at < text.Length && at + StringInfo.GetNextTextElementLength(text.AsSpan(at)) is var next && next <= length)
            at = next;
        return text[..at];
    }
}
