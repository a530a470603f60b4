namespace Fablet.Engine;

/// <summary>The lower-case elements of views: which widget classes each stands for.</summary>
internal static class ViewElements
{
    private static readonly Dictionary<string, Kind> Kinds = new()
    {
        ["node"] = new Kind([], [typeof(SpriteRenderer)], IsUI: false),
        ["sprite"] = new Kind([typeof(SpriteRenderer)], [], IsUI: false),
        ["camera"] = new Kind([typeof(Camera)], [], IsUI: false),
        ["canvas"] = new Kind([typeof(Canvas)], [], Stretches: true),
        ["box"] = new Kind([], [typeof(CanvasGroup), typeof(Image)], Stretches: true),
        ["image"] = new Kind([typeof(Image)], [typeof(CanvasGroup)]),
        ["picture"] = new Kind([typeof(RawImage)], []),
        ["label"] = new Kind([typeof(Label)], [], Stretches: true),
        ["button"] = new Kind([typeof(Button)], [typeof(Image), typeof(CanvasGroup)]),
        ["tap"] = new Kind([typeof(TapArea)], [], Stretches: true),
        ["toggle"] = new Kind([typeof(Toggle)], [typeof(Image)]),
        ["slider"] = new Kind([typeof(Slider)], [typeof(Image)]),
        ["scroll"] = new Kind([typeof(ScrollView)], [typeof(Image), typeof(RectMask)], Stretches: true),
        ["input"] = new Kind([typeof(TextInput)], [typeof(Image)]),
        ["dropdown"] = new Kind([typeof(Dropdown)], [typeof(Image)]),
        ["row"] = new Kind([typeof(HorizontalLayout)], [typeof(CanvasGroup), typeof(Image)], Stretches: true),
        ["column"] = new Kind([typeof(VerticalLayout)], [typeof(CanvasGroup), typeof(Image)], Stretches: true),
        ["grid"] = new Kind([typeof(GridLayout)], [typeof(Image)], Stretches: true),
    };

    public static IEnumerable<string> Names => Kinds.Keys;

    public static Kind? Find(string name) => Kinds.GetValueOrDefault(name);

    /// <summary>Whether some kind of element has such an attribute.</summary>
    public static bool Know(string attribute) =>
        Kinds.Values.SelectMany(static kind => kind.Always.Concat(kind.OnDemand)).Any(type => FieldPlan.Of(type).Find(attribute) is not null);

    /// <param name="Always">Made with the object.</param>
    /// <param name="OnDemand">Made when an attribute or a style sets one of their fields.</param>
    /// <param name="Stretches">Covers its parent in the directions that are not given.</param>
    public sealed record Kind(Type[] Always, Type[] OnDemand, bool IsUI = true, bool Stretches = false);
}
