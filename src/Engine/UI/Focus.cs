using System.Numerics;
using SkiaSharp;

namespace Fablet.Engine;

/// <summary>
/// The widget that the keyboard works on. A tap on a widget chooses it; Tab goes through those that a tap could reach and shows a ring.
/// Arrows lead from answer to answer, also to those of a list that aren't in sight yet. Where there is none, those up and down first move what
/// lies there, as far as it goes. In a row that scrolls, those left and right lead from thing to thing.
/// </summary>
public static class Focus
{
    private static readonly Color RingColor = Color.Parse("#F4B740");

    /// <summary>What Enter or Space pressed last, and when, in real time. Null when another widget has been looked for since.</summary>
    private static (Selectable Widget, double Moment)? latestPress;

    static Focus() => GameLoop.OnReset(Reset);

    public static Selectable? Current { get; private set; }

    /// <summary>Reached by key: then the player needs to see where it is.</summary>
    public static bool ShowsRing { get; private set; }

    /// <summary>Which one of the widget's places; most have a single one.</summary>
    internal static int Place { get; private set; }

    /// <summary>Where typed text appears, on the screen; null while nothing takes text. A host opens its text input there.</summary>
    public static Rect? TextPlace => Current.Alive() ? Current.TextPlace : null;

    /// <summary>Null also while something lies over the widget.</summary>
    private static Selectable? ChosenByKey => ShowsRing && Current.Alive() && IsReachable(Current) ? Current : null;

    public static void Set(Selectable? target, bool showsRing = false) => Set(target, 0, showsRing);

    private static void Set(Selectable? target, int place, bool showsRing)
    {
        (Place, ShowsRing) = (place, showsRing && target is not null);
        if (ShowsRing)
            latestPress = null;
        Redraw.Request();
        if (Current == target)
            return;
        var old = Current;
        Current = target;
        Tell(old, false);
        Tell(target, true);
    }

    /// <summary>Presses the <see cref="Selectable.IsWayBack">way back</see> that a tap could reach. False where there is none.</summary>
    public static bool TryGoBack()
    {
        if (FindOnTop(static widget => widget.IsWayBack) is not { } way)
            return false;
        way.Submit();
        return true;
    }

    /// <summary>For a key that stands for the button. Like a tap, it does nothing while something lies over it.</summary>
    public static void Press(Button button)
    {
        if (IsReachable(button))
            button.Click();
    }

    /// <summary>It can be used, and a tap on its middle would reach it: nothing lies over it.</summary>
    public static bool IsReachable(Selectable widget) => IsReachable(widget, 0.5f);

    internal static void Run()
    {
        if (Current is not null && (!Current.Alive() || !Current.ActiveAndEnabled))
            Set(null);
        foreach (var input in Input.Events)
        {
            var field = TextPlace is null ? null : Current;
            switch (input.Kind)
            {
                case InputKind.KeyDown when Current?.TakesKey(input) == true:
                    Input.Use(input.Key);
                    break;
                case InputKind.KeyDown when input.Key == Key.Tab:
                    Move(input.Shift ? -1 : 1);
                    break;
                case InputKind.KeyDown when input.Key is Key.Left or Key.Right:
                    var step = input.Key == Key.Left ? -1 : 1;
                    if (!MoveInRow(step) && !MoveInList(step, byRow: false))
                        MoveToAnswer(step, byRow: false);
                    break;
                case InputKind.KeyDown when input.Key is Key.Up or Key.Down:
                    var rows = input.Key == Key.Up ? -1 : 1;
                    if (!MoveInList(rows, byRow: true) && !Scroll(-rows))
                        MoveToAnswer(rows, byRow: true);
                    break;
                case InputKind.KeyDown when input.Key is Key.Enter or Key.Space && TextPlace is null:
                    if ((ChosenByKey ?? FindOnTop(static widget => widget.IsDefault)) is { } meant)
                        Submit(meant);
                    else if (field is TextInput { Text: "" } or TextInput { Ended.IsHeard: false })
                        // Nothing can be sent yet, and nobody has taken the line: the player goes on writing.
                        Set(field);
                    break;
                case InputKind.Text or InputKind.Composition:
                    Current?.TakesText(input);
                    break;
            }
        }
    }

    /// <summary>Who presses everything twice doesn't mean what the first press has brought.</summary>
    private static void Submit(Selectable meant)
    {
        var isMeant = latestPress is not { } latest || latest.Widget == meant || !TapRhythm.IsDouble(latest.Moment, Time.RealNow)
            || (PointerRouter.OnlyGoesOn(latest.Widget.Object) && PointerRouter.OnlyGoesOn(meant.Object));
        latestPress = isMeant ? (meant, Time.RealNow) : null;
        if (isMeant)
            meant.Submit();
    }

    private static void Reset()
    {
        (Current, latestPress) = (null, null);
        (Place, ShowsRing) = (0, false);
    }

    internal static void PaintRing(Painter painter)
    {
        const float width = 4, gap = 4;
        var paint = painter.PaintOf(RingColor);
        paint.Style = SKPaintStyle.Stroke;
        paint.StrokeWidth = width;
        var shape = ShapeOf(Current!).Inset(-gap - width / 2);
        var edges = EdgesAround(Current!);
        foreach (var place in Current!.AreasOf(Place))
        {
            var area = place.FlippedY();
            area.Inflate(gap + width / 2, gap + width / 2);
            // Where the screen ends or a mask would cut it, the ring runs along the inside.
            foreach (var edge in edges)
            {
                var inside = edge.FlippedY();
                inside.Inflate(-width / 2, -width / 2);
                area.Intersect(inside);
            }
            shape.Draw(painter.Canvas, area, paint);
        }
        paint.Style = SKPaintStyle.Fill;
    }

    /// <summary>Of the screen and of all masks, in the widget's own space.</summary>
    private static List<Rect> EdgesAround(Selectable widget)
    {
        List<Rect> edges = [Rect.FromCorners(widget.Box.FromScreen(Vector2.Zero), widget.Box.FromScreen(new(Screen.Width, Screen.Height)))];
        for (var at = widget.Object; at is not null; at = at.Parent)
            if (at.Get<RectMask>() is { Enabled: true } mask)
                edges.Add(mask.Box.AreaIn(widget.Box));
        return edges;
    }

    /// <summary>The shape of the picture that fills the widget: the widget's own picture may only take taps.</summary>
    private static Corners ShapeOf(Selectable widget) =>
        widget.Object.GetAllInChildren<Image>().Find(image => image.Color.A > 0 && image.Box.Size == widget.Box.Size)?.Radius ?? 16;

    /// <summary>What lies at the chosen widget. A bar beside the page doesn't move: then it is the page that is meant.</summary>
    private static bool Scroll(int direction)
    {
        var chosen = ChosenByKey;
        return (chosen is not null && PointerRouter.Scroll(CenterOf(chosen), direction))
            || (chosen is not { IsAnswer: true } && PointerRouter.Scroll(new Vector2(Screen.Width, Screen.Height) / 2, direction));
    }

    /// <summary>To the next place that a tap could reach.</summary>
    private static void Move(int step)
    {
        var places = FindReachable(static widget => !FillsScreen(widget))
            .SelectMany(static widget => Enumerable.Range(0, widget.PlaceCount).Select(place => (Widget: widget, Place: place))).ToList();
        if (places.Count == 0)
            return;
        var at = places.FindIndex(static place => place == (Current, Place));
        var (target, place) = places[at >= 0 ? (at + step + places.Count) % places.Count : step > 0 ? 0 : places.Count - 1];
        Set(target, place, showsRing: true);
    }

    /// <summary>As one reads, or to what lies above or below, and round again.</summary>
    private static void MoveToAnswer(int step, bool byRow)
    {
        var rows = RowsOf(FindReachable(static widget => widget.IsAnswer));
        var answers = rows.SelectMany(static row => row).ToList();
        if (answers.Count == 0)
            return;
        // As long as no key has chosen anything, Enter means the gold answer: the way begins there.
        var gold = answers.Find(static widget => widget.IsDefault);
        var at = answers.IndexOf((ChosenByKey is { IsAnswer: true } chosen ? chosen : gold ?? Current)!);
        var next = at < 0 ? answers[0]
            // A single row has two ends: who presses the arrow towards "Keep" once too often doesn't come to "Delete".
            : rows.Count == 1 ? answers[byRow && gold is not null ? at : Math.Clamp(at + step, 0, answers.Count - 1)]
            : byRow ? NearestIn(rows[(rows.FindIndex(row => row.Contains(answers[at])) + step + rows.Count) % rows.Count], answers[at])
            : answers[(at + step + answers.Count) % answers.Count];
        Set(next, showsRing: true);
    }

    /// <summary>To the next answer in the list around the chosen one, also where it isn't in sight yet. False: there is none.</summary>
    private static bool MoveInList(int step, bool byRow)
    {
        if (ChosenByKey is not { IsAnswer: true } chosen || chosen.Object.GetInParents<ScrollView>() is not { Vertical: true, Content: { } content } list)
            return false;
        var rows = RowsOf(content.Object.GetAllInChildren<Selectable>().FindAll(static widget => widget.IsAnswer && widget.CanInteract));
        if (!byRow)
            rows = [.. rows.SelectMany(static row => row).Select(static answer => new List<Selectable> { answer })];
        if (rows.ElementAtOrDefault(rows.FindIndex(row => row.Contains(chosen)) + step) is not { } row)
            return false;
        var next = NearestIn(row, chosen);
        list.Reveal(next.Box);
        Set(next, showsRing: true);
        return true;
    }

    /// <summary>As one reads, whatever lies on top: a picked card comes to the front of the others.</summary>
    private static List<List<Selectable>> RowsOf(List<Selectable> widgets)
    {
        var rows = new List<List<Selectable>>();
        foreach (var widget in widgets.OrderByDescending(static widget => CenterOf(widget).Y))
            if (rows is [.., var row] && widget.Box.ToScreen(widget.Box.Area.Max).Y > CenterOf(row[0]).Y)
                row.Add(widget);
            else
                rows.Add([widget]);
        return rows.ConvertAll(static row => row.OrderBy(static widget => CenterOf(widget).X).ToList());
    }

    /// <summary>Whoever comes into a row with a gold answer comes to that.</summary>
    private static Selectable NearestIn(List<Selectable> row, Selectable from) =>
        row.Find(static widget => widget.IsDefault) ?? row.MinBy(widget => Math.Abs(CenterOf(widget).X - CenterOf(from).X))!;

    /// <summary>To the next thing in the row around the chosen one, also where it isn't in sight yet. False: there is no such row.</summary>
    private static bool MoveInRow(int step)
    {
        if (ChosenByKey is not { IsAnswer: false } chosen || chosen.Object.GetInParents<ScrollView>() is not { Horizontal: true, Vertical: false, Content: { } content } row)
            return false;
        // A bar that only shows something lets taps through.
        var things = content.Object.GetAllInChildren<Selectable>().FindAll(static widget =>
            widget.CanInteract && widget.Object.GetAllInChildren<Graphic>().Exists(static graphic => graphic.TakesPointer));
        var at = things.IndexOf(chosen);
        if (at < 0)
            return false;
        var next = things[Math.Clamp(at + step, 0, things.Count - 1)];
        row.Reveal(next.Box);
        Set(next, showsRing: true);
        return true;
    }

    /// <summary>The widget's ring would be out of sight.</summary>
    private static bool FillsScreen(Selectable widget)
    {
        var (min, max) = (widget.Box.ToScreen(widget.Box.Area.Min), widget.Box.ToScreen(widget.Box.Area.Max));
        return min is { X: < 1, Y: < 1 } && max.X > Screen.Width - 1 && max.Y > Screen.Height - 1;
    }

    private static List<Selectable> FindReachable(Predicate<Selectable> isMeant) => Scenes.FindAll<Selectable>().FindAll(widget => isMeant(widget) && IsReachable(widget));

    /// <summary>Later widgets lie on top.</summary>
    private static Selectable? FindOnTop(Predicate<Selectable> isMeant) => Scenes.FindAll<Selectable>().FindLast(widget => isMeant(widget) && IsPartlyReachable(widget));

    /// <summary>What covers most of the screen may have something in its middle.</summary>
    private static bool IsPartlyReachable(Selectable widget) => IsReachable(widget) || IsReachable(widget, 0.1f) || IsReachable(widget, 0.9f);

    /// <param name="height">Of the place that counts, as a share of the widget's.</param>
    private static bool IsReachable(Selectable widget, float height)
    {
        var area = widget.Box.Area;
        var place = widget.Box.ToScreen(new(area.Center.X, float.Lerp(area.Y, area.Top, height)));
        if (!widget.CanInteract || !new Rect(0, 0, Screen.Width, Screen.Height).Contains(place))
            return false;
        for (var hit = PointerRouter.HitTest(place); hit is not null; hit = hit.Parent)
            if (hit == widget.Object)
                return true;
        return false;
    }

    private static Vector2 CenterOf(Selectable widget) => widget.Box.ToScreen(widget.Box.Area.Center);

    private static void Tell(Selectable? widget, bool isChosen)
    {
        if (!widget.Alive())
            return;
        try { widget.OnChosen(isChosen); }
        catch (Exception exception) { Log.Exception(exception, widget); }
    }
}
