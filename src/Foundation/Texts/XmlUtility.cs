/*
 * Writes values into XML as child elements whose "value" attribute holds the text, and reads them
 * back, with the invariant culture both ways so that the machine's locale doesn't matter. A list
 * is one element named by its key, with an "Element" child per item. The typed getters lead to
 * GetAttribute, directly or through GetValue, which first finds the child; parsing and the fall
 * back to a default happen there alone. ReadList sends each child of the list's element through
 * the same method.
 */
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
        // Null values still leave an empty element, which reads back as an empty list.
        var element = DocumentOf(parentNode).CreateElement(key);
        foreach (var value in values ?? [])
            AppendValue(element, "Element", value);
        parentNode.AppendChild(element);
    }

    public static string GetStringValue(XmlNode parentNode, string key, string defaultValue) => GetValue(parentNode, key, defaultValue);

    public static float GetFloatValue(XmlNode parentNode, string key, float defaultValue) => GetValue(parentNode, key, defaultValue);

    public static int GetIntValue(XmlNode parentNode, string key, int defaultValue) => GetValue(parentNode, key, defaultValue);

    public static bool GetBoolValue(XmlNode parentNode, string key, bool defaultValue) => GetValue(parentNode, key, defaultValue);

    public static string GetStringAttribute(XmlNode? node, string key, string defaultValue) => GetAttribute(node, key, defaultValue);

    public static float GetFloatAttribute(XmlNode? node, string key, float defaultValue) => GetAttribute(node, key, defaultValue);

    public static int GetIntAttribute(XmlNode? node, string key, int defaultValue) => GetAttribute(node, key, defaultValue);

    public static bool GetBoolAttribute(XmlNode? node, string key, bool defaultValue) => GetAttribute(node, key, defaultValue);

    /// <summary>Into a list, whose own elements go, or over the first elements of an array. What can't be read becomes 0, false or empty.</summary>
    public static void ReadList<T>(XmlNode parentNode, string key, IList<T>? list) where T : IParsable<T>
    {
        if (list is null)
            return;
        // The default of string would be null, so text gets "" instead; the detour over object is
        // needed because the compiler can't convert a string to T.
        var none = typeof(T) == typeof(string) ? (T)(object)"" : default!;
        // An unreadable item keeps its place, so the later ones don't move up: 1, x, 3 read as int
        // gives 1, 0, 3. A missing key gives no values.
        var values = parentNode.SelectSingleNode(key)?.ChildNodes.Cast<XmlNode>().Select(child => GetAttribute(child, "value", none)).ToList() ?? [];
        if (list is T[] array)
        {
            // An array has a fixed size and would throw on Clear, so it is overwritten in place:
            // two values into four slots leave the last two as they were, and surplus values are
            // dropped.
            values.CopyTo(0, array, 0, Math.Min(values.Count, array.Length));
            return;
        }
        list.Clear();
        ListUtility.AddElementsToList(list, values);
    }

    private static T GetValue<T>(XmlNode parentNode, string key, T defaultValue) where T : IParsable<T> =>
        GetAttribute(parentNode.SelectSingleNode(key), "value", defaultValue);

    /// <summary>
    /// An absent attribute reads as "", so an empty one counts as missing too and gives the
    /// default.
    /// </summary>
    private static T GetAttribute<T>(XmlNode? node, string key, T defaultValue) where T : IParsable<T> =>
        node is XmlElement element && element.GetAttribute(key) is { Length: > 0 } text
        && T.TryParse(text, CultureInfo.InvariantCulture, out var value) ? value : defaultValue;

    /// <summary>
    /// A document has no OwnerDocument, so it must stand for itself when the root element is
    /// appended to it.
    /// </summary>
    private static XmlDocument DocumentOf(XmlNode node) => node as XmlDocument ?? node.OwnerDocument!;
}
