using System.Globalization;
using System.Xml;

/// <summary>Single values and lists as elements with a "value". Missing or broken ones read as the caller's default.</summary>
public static class XmlUtility
{
    public static void AppendValue(XmlNode parentNode, string key, object? value)
    {
        var element = DocumentOf(parentNode).CreateElement(key);
        element.SetAttribute("value", Convert.ToString(value, CultureInfo.InvariantCulture));
        parentNode.AppendChild(element);
    }

    public static void AppendList<T>(XmlNode parentNode, string key, IEnumerable<T>? values)
    {
        var element = DocumentOf(parentNode).CreateElement(key);
        foreach (var value in values ?? [])
            AppendValue(element, "Element", value);
        parentNode.AppendChild(element);
    }

    public static T GetValue<T>(XmlNode parentNode, string key, T defaultValue) where T : IParsable<T> =>
        GetAttribute(parentNode.SelectSingleNode(key), "value", defaultValue);

    public static T GetAttribute<T>(XmlNode? node, string key, T defaultValue) where T : IParsable<T> =>
        node is XmlElement element && element.GetAttribute(key) is { Length: > 0 } text
        && T.TryParse(text, CultureInfo.InvariantCulture, out var value) ? value : defaultValue;

    /// <summary>Empty when there is no such list.</summary>
    public static List<T> ReadList<T>(XmlNode parentNode, string key, T defaultValue) where T : IParsable<T> =>
        parentNode.SelectSingleNode(key)?.ChildNodes.Cast<XmlNode>().Select(child => GetAttribute(child, "value", defaultValue)).ToList() ?? [];

    /// <summary>Into a list, whose own elements go, or over the first elements of an array.</summary>
    public static void ReadList<T>(XmlNode parentNode, string key, IList<T>? list, T defaultValue) where T : IParsable<T>
    {
        if (list is null)
            return;
        var values = ReadList(parentNode, key, defaultValue);
        if (list is T[] array)
        {
            values.CopyTo(0, array, 0, Math.Min(values.Count, array.Length));
            return;
        }
        list.Clear();
        ListUtility.AddElementsToList(list, values);
    }

    private static XmlDocument DocumentOf(XmlNode node) => node as XmlDocument ?? node.OwnerDocument!;
}
