using System.Xml.Linq;

namespace Fablet.Engine;

/// <summary>
/// Sets of attributes by name, so that all views look like one program. A style can build on another one (base="…") and can hold elements,
/// which every object with that style gets.
/// </summary>
public sealed class ViewStyles
{
    private readonly Dictionary<string, XElement> styles = [];

    public static ViewStyles None { get; } = new();

    public IEnumerable<string> Names => styles.Keys;

    public static ViewStyles Parse(string xml, string source)
    {
        var read = new ViewStyles();
        var document = XDocument.Parse(xml, LoadOptions.SetLineInfo);
        // Views tell the mistakes of their styles, too.
        document.AddAnnotation(source);
        foreach (var style in document.Root!.Elements("style"))
        {
            var name = style.Attribute("name")?.Value ?? throw new FormatException($"{source}:{ViewReader.LineOf(style)}: a style wants a name.");
            if (!read.styles.TryAdd(name, style))
                throw new FormatException($"{source}:{ViewReader.LineOf(style)}: there is a style \"{name}\" already.");
        }
        return read;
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
}
