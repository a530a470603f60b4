using System.Collections.Concurrent;
using System.Globalization;
using System.Reflection;

namespace Fablet.Engine;

/// <summary>
/// A call as templates and clips write it: "PostClose", "OnPicture(2)" or "PlayEnd('key', true)". It goes to the first component with such a
/// method, looking on the object itself and then upwards.
/// </summary>
public sealed record MethodCall(string Method, IReadOnlyList<string> Arguments)
{
    private static readonly ConcurrentDictionary<(Type, string, int), MethodInfo?> Known = new();

    public static MethodCall Parse(string text) => TryParse(text, out var call)
        ? call
        : throw new FormatException($"\"{text}\" is no call such as OnPicture(2).");

    public static bool TryParse(string text, out MethodCall call)
    {
        var trimmed = text.Trim();
        var open = trimmed.IndexOf('(');
        var name = open < 0 ? trimmed : trimmed[..open].TrimEnd();
        var arguments = new List<string>();
        call = new MethodCall(name, arguments);
        if (name.Length == 0 || !name.All(static c => char.IsLetterOrDigit(c) || c == '_'))
            return false;
        if (open < 0)
            return true;
        if (trimmed[^1] != ')')
            return false;
        var rest = trimmed[(open + 1)..^1];
        if (rest.Trim().Length == 0)
            return true;

        // A comma between quotes belongs to the text.
        char quote = default;
        var start = 0;
        for (var i = 0; i <= rest.Length; i++)
            if (i < rest.Length && quote != default)
                quote = rest[i] == quote ? default : quote;
            else if (i < rest.Length && rest[i] is '\'' or '"')
                quote = rest[i];
            else if (i == rest.Length || rest[i] == ',')
            {
                arguments.Add(Unquote(rest[start..i].Trim()));
                start = i + 1;
            }
        return quote == default;
    }

    /// <summary>Null when no component has the method. An argument that doesn't fit its parameter throws.</summary>
    public MethodBinding? Bind(SceneObject from, bool lookAbove = true)
    {
        for (var at = from; at is not null; at = lookAbove ? at.Parent : null)
            foreach (var component in at.Components)
                if (Find(component.GetType()) is { } method)
                    return new MethodBinding(component, Method, Convert(method));
        return null;
    }

    /// <summary>The method that a component of this class would be called by.</summary>
    public MethodInfo? Find(Type component) => Known.GetOrAdd((component, Method, Arguments.Count),
        static key => MethodBinding.Find(key.Item1, key.Item2, key.Item3));

    public object?[] Convert(MethodInfo method) =>
        method.GetParameters().Select((parameter, index) => Convert(Arguments[index], parameter.ParameterType)).ToArray();

    public override string ToString() => $"{Method}({string.Join(", ", Arguments)})";

    private static object Convert(string text, Type type) =>
        type.IsEnum ? Enum.Parse(type, text) : System.Convert.ChangeType(text, type, CultureInfo.InvariantCulture);

    private static string Unquote(string text) =>
        text.Length >= 2 && text[0] is '\'' or '"' && text[^1] == text[0] ? text[1..^1] : text;
}
