/*
 * Builds a filled value of a given type by reflection, so that tests can work on records without
 * naming them. Of makes plain values itself and calls itself for elements, type arguments and
 * public fields, handing down the enclosing records so that the recursion ends. The shared counter
 * moves on with each text or number, so what a call yields depends on the calls before it.
 */
using System.Reflection;
using System.Runtime.CompilerServices;
using Server.Models;

namespace Fablet.ProtocolTests;

/// <summary>A filled record of any type. Numbers and texts all differ, so that none can stand in for another.</summary>
public static class Sample
{
    private static int made;

    public static IEnumerable<Type> Records =>
        typeof(WireRecordAttribute).Assembly.GetTypes().Where(type => type.IsDefined(typeof(WireRecordAttribute), false));

    /// <summary>A value with something in every member; null for a record inside itself.</summary>
    public static object? Of(Type type, params Type[] outer)
    {
        type = Nullable.GetUnderlyingType(type) ?? type;
        if (type == typeof(string))
            return $"text {++made}";
        if (type == typeof(bool))
            return true;
        if (type.IsEnum)
            return Enum.ToObject(type, 1);
        // The remainder keeps the number between 1 and 255, never zero: a count of 254 gives 255,
        // and 255 gives 1.
        if (type.IsPrimitive)
            return Convert.ChangeType(1 + ++made % byte.MaxValue, type);
        if (type.GetCustomAttributes<WireUnionAttribute>(false).FirstOrDefault() is { } entry)
            return Of(entry.Record, outer);
        if (type.IsArray)
        {
            var array = Array.CreateInstance(type.GetElementType()!, 1);
            array.SetValue(Of(type.GetElementType()!, outer), 0);
            return array;
        }
        if (type.IsGenericType)
        {
            var items = type.GetGenericArguments().Select(item => Of(item, outer)).ToArray();
            if (type.IsAssignableTo(typeof(ITuple)))
                return Activator.CreateInstance(type, items);
            var collection = Activator.CreateInstance(type);
            // Add is looked up by the type arguments, so a list gets one item and a dictionary one
            // pair.
            type.GetMethod("Add", type.GetGenericArguments())!.Invoke(collection, items);
            return collection;
        }
        // A record that holds a list of its own type gets a list with a single null in it.
        if (outer.Contains(type))
            return null;
        var record = Activator.CreateInstance(type);
        foreach (var field in type.GetFields(BindingFlags.Instance | BindingFlags.Public))
            field.SetValue(record, Of(field.FieldType, [.. outer, type]));
        return record;
    }
}
