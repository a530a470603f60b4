using System.Collections;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using System.Text.Json;

namespace Fablet.Engine;

/// <summary>
/// Fills records of [Field] members from JSON objects and from the named cells of a table's row. What can't be read is left out and told in
/// the faults.
/// </summary>
public static class RecordReader
{
    /// <param name="source">The file, for the messages. About a document that was parsed from bytes in memory they tell the line, too.</param>
    public static void Fill(object record, JsonElement json, string source, ValueReader.AssetFinder? findAsset, ICollection<string> faults) =>
        new JsonFiller(json, source, findAsset, faults).Fill(record, json);

    /// <summary>Cells in the order of the columns; a column without a field of its name is a fault.</summary>
    public static void Fill(object record, IReadOnlyList<string> columns, IReadOnlyList<string> cells, string source,
        ValueReader.AssetFinder? findAsset, ICollection<string> faults)
    {
        var plan = FieldPlan.Of(record.GetType());
        for (var i = 0; i < columns.Count && i < cells.Count; i++)
            if (columns[i].Length == 0 || columns[i][0] == '/')
                continue;
            else if (plan.Find(columns[i]) is { } member)
                try { member.Set(record, ValueReader.Read(cells[i], member.Type, findAsset)); }
                catch (FormatException fault) { faults.Add($"{source}: {columns[i]}: {fault.Message}."); }
            else
                faults.Add($"{source}: {record.GetType().Name} has no field {columns[i]}.");
    }

    private sealed class JsonFiller(JsonElement root, string source, ValueReader.AssetFinder? findAsset, ICollection<string> faults)
    {
        public void Fill(object record, JsonElement json)
        {
            if (json.ValueKind != JsonValueKind.Object)
            {
                Fault(json, $"{record.GetType().Name} wants an object {{ … }}");
                return;
            }
            var plan = FieldPlan.Of(record.GetType());
            foreach (var entry in json.EnumerateObject())
                if (entry.Name == "class" || entry.Name.StartsWith("//"))
                    continue;
                else if (plan.Find(entry.Name) is { } member)
                    try { member.Set(record, Read(entry.Value, member.Type)); }
                    catch (FormatException fault) { Fault(entry.Value, $"{entry.Name}: {fault.Message}"); }
                else
                    Fault(entry.Value, $"{record.GetType().Name} has no field {entry.Name}");
        }

        private object? Read(JsonElement json, Type type)
        {
            switch (json.ValueKind)
            {
                case JsonValueKind.Null:
                    return null;
                case JsonValueKind.String:
                    return ValueReader.Read(json.GetString()!, type, findAsset);
                case JsonValueKind.Array when ValueReader.ElementType(type) is { } element:
                    return ValueReader.ToList(type, element, json.EnumerateArray().Select(item => Read(item, element)));
                case JsonValueKind.Array:
                    // Vectors and the like.
                    return ValueReader.Read(string.Join(' ', json.EnumerateArray()), type, findAsset);
                case JsonValueKind.Object when type.IsAssignableTo(typeof(IDictionary)):
                    var map = (IDictionary)Activator.CreateInstance(type)!;
                    var (keyType, valueType) = (type.GetGenericArguments()[0], type.GetGenericArguments()[1]);
                    foreach (var entry in json.EnumerateObject())
                        map[ValueReader.Read(entry.Name, keyType)!] = Read(entry.Value, valueType);
                    return map;
                case JsonValueKind.Object:
                    var record = FieldPlan.Of(type).New<object>();
                    Fill(record, json);
                    return record;
                default:
                    return ValueReader.Read(json.GetRawText(), type, findAsset);
            }
        }

        private void Fault(JsonElement at, string what) => faults.Add($"{source}:{LineOf(at)}: {what}.");

        private int LineOf(JsonElement at)
        {
            // Values of one document are views of the same bytes.
            var all = JsonMarshal.GetRawUtf8Value(root);
            var value = JsonMarshal.GetRawUtf8Value(at);
            var distance = (long)Unsafe.ByteOffset(ref MemoryMarshal.GetReference(all), ref MemoryMarshal.GetReference(value));
            return 1 + (distance >= 0 && distance <= all.Length ? all[..(int)distance].Count((byte)'\n') : 0);
        }
    }
}
