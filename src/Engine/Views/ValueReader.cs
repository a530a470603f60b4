using System.Collections;
using System.Diagnostics.CodeAnalysis;
using System.Globalization;
using System.Numerics;
using System.Reflection;

namespace Fablet.Engine;

/// <summary>Turns authored texts into values of the type that a field wants. Invariant culture.</summary>
public static class ValueReader
{
    /// <summary>Loads what a text names by its path; null when it is missing.</summary>
    public delegate EngineObject? AssetFinder(Type type, string path);

    /// <summary>Numbers, texts, flags, enumerations by name or number, vectors, colours, curves and all that has a static Parse; lists of them; assets by path.</summary>
    /// <exception cref="FormatException">With what was expected.</exception>
    public static object? Read(string text, Type type, AssetFinder? findAsset = null)
    {
        if (Nullable.GetUnderlyingType(type) is { } inner)
            return text.Length == 0 ? null : Read(text, inner, findAsset);
        if (type == typeof(string) || type == typeof(object))
            return text;
        if (type == typeof(bool))
            return text switch
            {
                "true" or "True" or "TRUE" or "1" => true,
                "false" or "False" or "FALSE" or "0" or "" => false,
                _ => throw new FormatException($"\"{text}\" is neither true nor false"),
            };
        if (type.IsEnum)
            return ReadEnum(text, type);
        if (type.IsPrimitive)
            return ReadNumber(text, type);
        if (type == typeof(Vector2))
            return Numbers(text, 2) is var v2 ? new Vector2(v2[0], v2[1]) : default;
        if (type == typeof(Vector3))
            return Numbers(text, 3) is var v3 ? new Vector3(v3[0], v3[1], v3[2]) : default;
        if (type == typeof(Vector4))
            return Numbers(text, 4) is var v4 ? new Vector4(v4[0], v4[1], v4[2], v4[3]) : default;
        if (type.IsAssignableTo(typeof(EngineObject)))
            return text.Length == 0 ? null : findAsset?.Invoke(type, text) ?? throw new FormatException($"there is no {type.Name} \"{text}\"");
        if (ElementType(type) is { } element)
            return ToList(type, element, Words(text).Select(word => Read(word, element, findAsset)));
        if (type.GetMethod("Parse", BindingFlags.Static | BindingFlags.Public, [typeof(string)]) is { } parse)
            try { return parse.Invoke(null, [text]); }
            catch (TargetInvocationException fault) when (fault.InnerException is FormatException) { throw fault.InnerException; }
        throw new FormatException($"a {type.Name} can't be written as a text");
    }

    /// <summary>The kind of things in a list, array or set; null for everything else.</summary>
    public static Type? ElementType(Type type) =>
        type.IsArray ? type.GetElementType()
        : type.IsGenericType && type != typeof(string) && type.GetGenericArguments().Length == 1 && type.IsAssignableTo(typeof(IEnumerable))
            ? type.GetGenericArguments()[0]
            : null;

    public static object ToList(Type type, Type element, IEnumerable<object?> items)
    {
        // The game that players start has the machine code of the lists that its fields name, and of no others.
        if (type is { IsArray: false, IsInterface: false } && type.IsAssignableTo(typeof(IList)))
        {
            var list = (IList)Activator.CreateInstance(type)!;
            foreach (var item in items)
                list.Add(item);
            return list;
        }
        object?[] found = [.. items];
        var array = type.IsArray ? Array.CreateInstanceFromArrayType(type, found.Length) : ArrayOf(element, found.Length);
        Array.Copy(found, array, found.Length);
        return type.IsInstanceOfType(array) ? array : Activator.CreateInstance(type, array)!;
    }

    [UnconditionalSuppressMessage("AOT", "IL3050", Justification = "Arrays of objects are always there, those of numbers wherever a list of them is.")]
    private static Array ArrayOf(Type element, int length) => Array.CreateInstance(element, length);

    /// <summary>Lists are written with commas, semicolons or blanks between their items; with a semicolon, the items may hold the others.</summary>
    private static string[] Words(string text) => text.Contains(';')
        ? text.Split(';', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries)
        : text.Split([' ', ',', '\n', '\t'], StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries);

    private static object ReadEnum(string text, Type type)
    {
        // An absent value reads as 0, as in a new object.
        if (text.Length == 0)
            return Enum.ToObject(type, 0);
        if (Enum.TryParse(type, text, ignoreCase: false, out var value) && (Enum.IsDefined(type, value) || type.IsDefined(typeof(FlagsAttribute))))
            return value;
        throw new FormatException($"\"{text}\" is no {type.Name}: {string.Join(", ", Enum.GetNames(type).Take(12))}");
    }

    private static object ReadNumber(string text, Type type)
    {
        if (text.Length == 0)
            return Convert.ChangeType(0, type, CultureInfo.InvariantCulture);
        try { return Convert.ChangeType(text, type, CultureInfo.InvariantCulture); }
        catch (FormatException) { throw new FormatException($"\"{text}\" is no {(type == typeof(float) || type == typeof(double) ? "number" : "whole number")}"); }
        catch (OverflowException) { throw new FormatException($"\"{text}\" is too large or too small a number"); }
    }

    private static float[] Numbers(string text, int count)
    {
        var words = text.Trim('(', ')', ' ').Split([' ', ','], StringSplitOptions.RemoveEmptyEntries);
        var numbers = new float[count];
        // One number stands for all.
        if (words.Length != count && words.Length != 1)
            throw new FormatException($"\"{text}\" wants {count} numbers");
        for (var i = 0; i < count; i++)
            if (!float.TryParse(words[words.Length == 1 ? 0 : i], CultureInfo.InvariantCulture, out numbers[i]))
                throw new FormatException($"\"{text}\" wants {count} numbers");
        return numbers;
    }
}
