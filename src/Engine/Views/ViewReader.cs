using System.Globalization;
using System.Numerics;
using System.Reflection;
using System.Xml;
using System.Xml.Linq;

namespace Fablet.Engine;

/// <summary>What a view can refer to while it is read.</summary>
public sealed class ViewContext
{
    public ViewStyles Styles { get; init; } = ViewStyles.None;

    public ValueReader.AssetFinder? FindAsset { get; init; }

    /// <summary>Gives a label its text. The game puts a localized text there.</summary>
    public Action<Label, string> SetText { get; init; } = static (label, text) => label.Text = text;
}

/// <summary>
/// Makes a template of a view's XML. Lower-case elements are objects with a built-in widget, capitalised ones are components of the object
/// that they stand in; attributes set fields by name. "#Name" refers to an object (or the component on it that the field wants), looked for
/// below first, then from further and further up; "#" alone is the object itself.
/// </summary>
public sealed class ViewReader
{
    private static readonly HashSet<string> PlacementNames =
        ["width", "height", "left", "right", "top", "bottom", "centerX", "centerY", "stretch", "x", "y", "z", "angle", "scale", "pivot"];

    private static readonly HashSet<Type> ColorTypes = [typeof(Color), typeof(Fill), typeof(Shadow)];

    private const string PointerName = "takesPointer";

    private readonly ViewContext context;
    private readonly string source;
    private readonly List<string> faults = [];
    private readonly List<Action> whenComplete = [];

    private ViewReader(ViewContext context, string source)
    {
        this.context = context;
        this.source = source;
    }

    /// <summary>What can't be read is left out and told in the faults, one line each with file and line.</summary>
    public static SceneObject Read(string xml, string source, ViewContext context, out IReadOnlyList<string> faults)
    {
        var reader = new ViewReader(context, source);
        faults = reader.faults;
        var name = Path.GetFileNameWithoutExtension(source);
        try
        {
            var element = XDocument.Parse(xml, LoadOptions.SetLineInfo).Root!;
            var root = SceneObject.NewTemplate(element.Attribute("name")?.Value ?? name);
            reader.ReadObject(element, root);
            foreach (var action in reader.whenComplete)
                action();
            return root;
        }
        catch (XmlException exception)
        {
            reader.faults.Add($"{source}:{exception.LineNumber}: {exception.Message}");
            return SceneObject.NewTemplate(name);
        }
    }

    internal static int LineOf(XObject element) => ((IXmlLineInfo)element).LineNumber;

    private void ReadObject(XElement element, SceneObject target)
    {
        var kind = ViewElements.Find(element.Name.LocalName);
        if (kind is null)
        {
            Fault(element, $"there is no element <{element.Name}>; objects are {string.Join(", ", ViewElements.Names)} and use");
            return;
        }
        foreach (var type in kind.Always)
            target.Add(type);

        var attributes = new Dictionary<string, XAttribute>();
        var styles = StylesOf(element).ToList();
        foreach (var style in styles)
            foreach (var attribute in style.Attributes())
                if (attribute.Name.LocalName is not ("name" or "base"))
                    attributes[attribute.Name.LocalName] = attribute;
        foreach (var attribute in element.Attributes())
            attributes[attribute.Name.LocalName] = attribute;

        // The place first: widgets look at their size when they get their values.
        Place(target, kind, attributes);
        // Whether it takes the pointer comes last: what shows nothing by then stays invisible.
        foreach (var (name, attribute) in attributes.OrderBy(static entry => entry.Key == PointerName))
            if (!PlacementNames.Contains(name) || !kind.IsUI && name is "width" or "height")
                SetAttribute(target, kind, name, attribute, element);

        foreach (var style in styles)
            ReadChildren(style, target);
        ReadChildren(element, target);
    }

    private IEnumerable<XElement> StylesOf(XElement element)
    {
        if (element.Attribute("style") is not { } names)
            yield break;
        foreach (var name in names.Value.Split(' ', StringSplitOptions.RemoveEmptyEntries))
            if (context.Styles.Chain(name) is { } chain)
                foreach (var style in chain)
                    yield return style;
            else
                Fault(element, $"there is no style \"{name}\"");
    }

    private void ReadChildren(XElement element, SceneObject target)
    {
        foreach (var child in element.Elements())
        {
            var name = child.Name.LocalName;
            if (char.IsUpper(name[0]))
                ReadComponent(child, target);
            else if (name == "use")
                ReadUse(child, target);
            else
                ReadObject(child, new SceneObject(child.Attribute("name")?.Value ?? name, target, child.Attribute("active")?.Value != "false"));
        }
    }

    /// <summary>Another view in this place; attributes change its root, children are added to it.</summary>
    private void ReadUse(XElement element, SceneObject parent)
    {
        var path = element.Attribute("view")?.Value ?? "";
        if (context.FindAsset?.Invoke(typeof(SceneObject), path) is not SceneObject template)
        {
            Fault(element, $"there is no view \"{path}\"");
            return;
        }
        var copy = template.Instantiate(parent);
        copy.Name = element.Attribute("name")?.Value ?? template.Name;
        copy.SetActive(element.Attribute("active")?.Value != "false");
        var attributes = element.Attributes().Where(attribute => attribute.Name != "view").ToDictionary(attribute => attribute.Name.LocalName);
        var kind = new ViewElements.Kind([], []);
        if (attributes.Keys.Any(PlacementNames.Contains))
            Place(copy, kind, attributes);
        foreach (var (name, attribute) in attributes)
            if (!PlacementNames.Contains(name))
                SetAttribute(copy, kind, name, attribute, element);
        ReadChildren(element, copy);
    }

    private void ReadComponent(XElement element, SceneObject target)
    {
        if (ComponentTypes.Find(element.Name.LocalName) is not { } type)
        {
            Fault(element, $"there is no component class {element.Name}");
            return;
        }
        // A component that a style or a used view has brought is set up further, not added again. A second element means another component.
        var number = element.ElementsBeforeSelf(element.Name).Count();
        var component = target.Components.Where(other => other.GetType() == type).ElementAtOrDefault(number) ?? target.Add(type);
        Fill(component, element, target);
    }

    /// <summary>Sets fields by attributes, and records and lists of records by elements named after the field.</summary>
    private void Fill(object record, XElement element, SceneObject at)
    {
        var plan = FieldPlan.Of(record.GetType());
        foreach (var attribute in element.Attributes())
            if (attribute.Name.LocalName == "enabled" && record is Component component && plan.Find("enabled") is null)
                component.Enabled = attribute.Value != "false";
            else if (plan.Find(attribute.Name.LocalName) is { } member)
                SetField(record, member, attribute, at);
            else
                Fault(attribute, $"{record.GetType().Name} has no field {attribute.Name}{Hint(plan, attribute.Name.LocalName)}");

        foreach (var group in element.Elements().GroupBy(child => child.Name.LocalName))
        {
            if (plan.Find(group.Key) is not { } member)
            {
                Fault(group.First(), $"{record.GetType().Name} has no field {group.Key}{Hint(plan, group.Key)}");
                continue;
            }
            var itemType = ValueReader.ElementType(member.Type);
            var items = group.Select(child =>
            {
                // A record that the class makes itself keeps its defaults.
                var item = itemType is null && member.Get(record) is { } own ? own : FieldPlan.Of(itemType ?? member.Type).New<object>();
                Fill(item, child, at);
                return (object?)item;
            }).ToList();
            // Records are filled in place later on (references), so the list may hold them already.
            member.Set(record, itemType is null ? items[^1] : ValueReader.ToList(member.Type, itemType, items));
        }
    }

    /// <param name="element">The object's own; the attribute may be that of its style.</param>
    private void SetAttribute(SceneObject target, ViewElements.Kind kind, string name, XAttribute attribute, XElement element)
    {
        switch (name)
        {
            case "name" or "style" or "active" or "view":
                return;
            case "layer":
                target.Layer = Layers.Number(attribute.Value);
                return;
            case "layers" when target.Get<Camera>() is { } camera:
                camera.LayerMask = Layers.Mask(attribute.Value.Split(' '));
                return;
            case "text" when target.Get<TextInput>() is null:
                context.SetText(LabelOf(target), attribute.Value);
                return;
        }
        if (name.Split('.') is [var childName, var childAttribute])
        {
            var child = childName == "label" ? LabelOf(target).Object : target.Find(childName) ?? target.FindDeep(childName);
            if (child is null)
                Fault(attribute, $"{target.Name} has no {childName}");
            else if (childAttribute == "active")
                child.SetActive(attribute.Value != "false");
            else if (PlacementNames.Contains(childAttribute))
                ChangePlace(child, childAttribute, attribute);
            else
                SetAttribute(child, ViewElements.Find("label")!, childAttribute, attribute, element);
            return;
        }

        foreach (var component in target.Components)
            if (FieldPlan.Of(component.GetType()).Find(name) is { } member)
            {
                SetField(component, member, attribute, target);
                return;
            }
        foreach (var type in kind.OnDemand)
            if (FieldPlan.Of(type).Find(name) is { } member)
            {
                var made = target.Add(type);
                if (name == PointerName && made is Graphic graphic)
                    graphic.Color = Color.Clear;
                SetField(made, member, attribute, target);
                return;
            }
        // A style that suits other elements is right itself.
        if (attribute.Parent != element && ViewElements.Know(name))
            Fault(element, $"<{element.Name}> has no attribute {name}, which its style sets");
        else
            Fault(attribute, $"<{attribute.Parent!.Name}> has no attribute {name}");
    }

    /// <summary>A widget other than a label carries its text in one below, which fills it.</summary>
    private static Label LabelOf(SceneObject target)
    {
        if (target.Get<Label>() is { } own)
            return own;
        if (target.Find("Label")?.Get<Label>() is { } below)
            return below;
        var label = new SceneObject("Label", target).Add<Label>();
        label.TakesPointer = false;
        label.Box.Stretch();
        return label;
    }

    private void SetField(object owner, FieldMember member, XAttribute attribute, SceneObject at)
    {
        var text = ColorTypes.Contains(member.Type) ? context.Styles.WithColorValues(attribute.Value) : attribute.Value;
        if (member.Get(owner) is UIEvent pressed)
            Later(() => Bind(attribute, at, pressed.Bind));
        else if (member.Type.IsGenericType && member.Type.GetGenericTypeDefinition() == typeof(UIEvent<>))
            Later(() => Bind(attribute, at, binding => member.Type.GetMethod("Bind")!.Invoke(member.Get(owner), [binding])));
        else if (text.StartsWith('#') && WantsReference(member.Type))
            Later(() => member.Set(owner, Resolve(text, member.Type, at)));
        else
            Now(() => member.Set(owner, ValueReader.Read(text, member.Type, context.FindAsset)));

        void Later(Action action) => whenComplete.Add(() => Now(action));

        void Now(Action action)
        {
            try { action(); }
            catch (Exception fault) when (fault is FormatException or TargetInvocationException or ArgumentException or InvalidOperationException)
            {
                Fault(attribute, $"{attribute.Name}: {(fault.InnerException ?? fault).Message.TrimEnd('.')}");
            }
        }
    }

    private static bool WantsReference(Type type) =>
        (ValueReader.ElementType(type) ?? type) is var wanted && (wanted.IsAssignableTo(typeof(EngineObject)) || wanted.IsInterface);

    private static void Bind(XAttribute attribute, SceneObject at, Action<MethodBinding> bind)
    {
        foreach (var text in attribute.Value.Split(';', StringSplitOptions.RemoveEmptyEntries))
            bind(MethodCall.Parse(text).Bind(at) ?? throw new FormatException($"no component from here upwards has a method {text.Trim()}"));
    }

    private static object Resolve(string text, Type type, SceneObject at)
    {
        if (ValueReader.ElementType(type) is { } element)
            return ValueReader.ToList(type, element,
                text.Split([' ', ','], StringSplitOptions.RemoveEmptyEntries).Select(name => (object?)Resolve(name, element, at)));

        var name = text.TrimStart('#');
        var found = name.Length == 0 ? at : null;
        for (var from = at; from is not null && found is null; from = from.Parent)
            found = from.Name == name ? from
                : name.Split('/', 2) is [var first, var path] ? from.Find(name) ?? from.FindDeep(first)?.Find(path)
                : from.FindDeep(name);
        if (found is null)
            throw new FormatException($"there is no object {text}");
        if (type == typeof(SceneObject))
            return found;
        if (type == typeof(UIRect))
            return found.Box;
        return found.Components.FirstOrDefault(component => component.GetType().IsAssignableTo(type))
            ?? throw new FormatException($"{text} has no {type.Name}");
    }

    /// <summary>As if the attribute stood at the object itself, beside those that have placed it.</summary>
    private void ChangePlace(SceneObject target, string name, XAttribute attribute)
    {
        var kept = target.Box.Placement;
        if (name is "centerX" or "x")
            (kept.Left, kept.Right) = (null, null);
        else if (name is "centerY" or "y")
            (kept.Top, kept.Bottom) = (null, null);
        Place(target, new ViewElements.Kind([], []), new() { [name] = attribute }, kept);
    }

    /// <param name="kept">Holds for what the attributes don't say.</param>
    private void Place(SceneObject target, ViewElements.Kind kind, Dictionary<string, XAttribute> attributes, Placement kept = default)
    {
        if (!kind.IsUI)
        {
            target.LocalPosition = new Vector3(Number("x") ?? 0, Number("y") ?? 0, Number("z") ?? 0);
            PlaceRest();
            return;
        }

        var box = target.Box;
        var stretch = Number("stretch");
        var place = new Placement
        {
            Left = Number("left") ?? stretch ?? kept.Left, Right = Number("right") ?? stretch ?? kept.Right,
            Top = Number("top") ?? stretch ?? kept.Top, Bottom = Number("bottom") ?? stretch ?? kept.Bottom,
            Width = Number("width") ?? kept.Width, Height = Number("height") ?? kept.Height,
            CenterX = Number("centerX") ?? Number("x") ?? kept.CenterX, CenterY = Number("centerY") ?? Number("y") ?? kept.CenterY,
        };
        var isLabel = target.Get<Label>() is not null;
        // A text that begins at one edge may run to the other.
        if (isLabel && place is { Width: null, CenterX: null } and ({ Left: not null } or { Right: not null }))
            place = place with { Left = place.Left ?? 0, Right = place.Right ?? 0 };
        if (kind.Stretches && place is { Left: null, Right: null, Width: null, CenterX: null })
            place = place with { Left = 0, Right = 0 };
        // A label is as high as its text and grows away from the edge that it is tied to.
        var growsWithText = isLabel && place.Height is null && (place.Top is null || place.Bottom is null);
        if (kind.Stretches && !isLabel && place is { Top: null, Bottom: null, Height: null, CenterY: null })
            place = place with { Top = 0, Bottom = 0 };
        if (Pair("pivot") is { } pivot)
            box.Pivot = pivot;
        else if (growsWithText)
            box.Pivot = new Vector2(0.5f, place.Top is not null ? 1 : place.Bottom is not null ? 0 : 0.5f);
        box.Place(place);
        if (growsWithText && target.Get<SizeFitter>() is null)
            target.Add<SizeFitter>().Height = FitMode.Preferred;
        PlaceRest();

        void PlaceRest()
        {
            if (Number("angle") is { } angle)
                target.LocalAngle = angle;
            if (Pair("scale") is { } scale)
                target.LocalScale = scale;
        }

        float? Number(string name)
        {
            if (!attributes.TryGetValue(name, out var attribute))
                return null;
            if (float.TryParse(attribute.Value, CultureInfo.InvariantCulture, out var number))
                return number;
            Fault(attribute, $"{name}=\"{attribute.Value}\" is no number");
            return null;
        }

        Vector2? Pair(string name)
        {
            if (!attributes.TryGetValue(name, out var attribute))
                return null;
            try { return (Vector2)ValueReader.Read(attribute.Value, typeof(Vector2))!; }
            catch (FormatException fault)
            {
                Fault(attribute, $"{name}: {fault.Message}");
                return null;
            }
        }
    }

    private static string Hint(FieldPlan plan, string name) =>
        plan.Members.FirstOrDefault(member => member.Name.Trim('_').Equals(name.Trim('_'), StringComparison.OrdinalIgnoreCase)) is { } near
            ? $"; it is called {near.Name}"
            : "";

    private void Fault(XObject at, string what) => faults.Add($"{at.Document?.Annotation<string>() ?? source}:{LineOf(at)}: {what}.");
}
