using System.Globalization;
using System.Text.RegularExpressions;
using System.Xml.Linq;

namespace Fablet.Engine;

/// <summary>
/// Sets of attributes by name, so that all views look like one program. A style can build on another one (base="…") and can hold elements,
/// which every object with that style gets. Before the styles stand the names of colours: &lt;color name="gold" value="#F4B740"/&gt;.
/// </summary>
public sealed partial class ViewStyles
{
    private readonly Dictionary<string, string> colors = [];
    private readonly Dictionary<string, XElement> styles = [];

    public static ViewStyles None { get; } = new();

    public IEnumerable<string> Names => styles.Keys;

    public static ViewStyles Parse(string xml, string source)
    {
        var read = new ViewStyles();
        var document = XDocument.Parse(xml, LoadOptions.SetLineInfo);
        // Views tell the mistakes of their styles, too.
        document.AddAnnotation(source);
        foreach (var color in document.Root!.Elements("color"))
            read.AddColor(color, source);
        foreach (var style in document.Root.Elements("style"))
        {
            var name = style.Attribute("name")?.Value ?? throw new FormatException($"{source}:{ViewReader.LineOf(style)}: a style wants a name.");
            if (!read.styles.TryAdd(name, style))
                throw new FormatException($"{source}:{ViewReader.LineOf(style)}: there is a style \"{name}\" already.");
        }
        return read;
    }

    /// <summary>Puts values in place of colours' names: "night/55%>dusk" becomes "#1B1A338C>#2C2A4F". What is no name stays as it is.</summary>
    internal string WithColorValues(string text) => ColorName().Replace(text, found =>
    {
        if (!colors.TryGetValue(found.Groups["name"].Value, out var value))
            return found.Value;
        if (!found.Groups["percent"].Success)
            return value;
        // Two colours that run into each other have no alpha together.
        return Color.TryParse(value, out var color) && float.TryParse(found.Groups["percent"].ValueSpan, CultureInfo.InvariantCulture, out var percent)
            ? color.WithAlpha(color.A * percent / 100).ToString()
            : found.Value;
    });

    private void AddColor(XElement element, string source)
    {
        var (name, value) = (element.Attribute("name")?.Value ?? "", WithColorValues(element.Attribute("value")?.Value ?? ""));
        if (name.Length == 0 || ColorName().Match(name).Value != name || !Fill.TryParse(value, out _))
            throw new FormatException($"{source}:{ViewReader.LineOf(element)}: a colour wants a name such as light-gold and a value such as #FFD377.");
        if (!colors.TryAdd(name, value))
            throw new FormatException($"{source}:{ViewReader.LineOf(element)}: there is a colour \"{name}\" already.");
    }

    /// <summary>From the style that all others build on to the named one; null when one is missing or they build on each other in a circle.</summary>
    internal List<XElement>? Chain(string name)
    {
        var chain = new List<XElement>();
        for (var at = name; at is not null; at = chain[0].Attribute("base")?.Value)
        {
            if (!styles.TryGetValue(at, out var style) || chain.Contains(style))
                return null;
            chain.Insert(0, style);
        }
        return chain;
    }

    [GeneratedRegex(@"(?<![#\w])(?<name>[a-z][a-z-]*)(/(?<percent>[\d.]+)%)?")]
    private static partial Regex ColorName();
}
