/*
 * Turns a table into bytes and back, and fills objects from it. ToBytes and Read must keep the
 * same order: sheet name, columns, then rows, each with its line and one cell per column. Fill
 * finds the members SheetName and DataList by name in the given type and makes a record for each
 * row; what goes wrong is added to the faults.
 */
namespace Fablet.Engine;

/// <summary>A table as bundles keep it: the columns' names and the cells of each row, all as texts.</summary>
public sealed record TableData(string SheetName, IReadOnlyList<string> Columns, IReadOnlyList<TableData.Row> Rows)
{
    public readonly record struct Row(int Line, IReadOnlyList<string> Cells);

    public byte[] ToBytes()
    {
        using var stream = new MemoryStream();
        using var writer = new BinaryWriter(stream);
        writer.Write(SheetName);
        writer.Write7BitEncodedInt(Columns.Count);
        foreach (var column in Columns)
            writer.Write(column);
        writer.Write7BitEncodedInt(Rows.Count);
        foreach (var row in Rows)
        {
            writer.Write7BitEncodedInt(row.Line);
            // Rows carry no cell count, so each must have as many cells as there are columns. With
            // three columns, a row of one cell gets two empty ones; cells beyond the third are
            // dropped.
            for (var i = 0; i < Columns.Count; i++)
                writer.Write(i < row.Cells.Count ? row.Cells[i] : "");
        }
        return stream.ToArray();
    }

    /// <exception cref="EndOfStreamException">Cut off.</exception>
    public static TableData Read(byte[] bytes)
    {
        using var reader = new BinaryReader(new MemoryStream(bytes));
        var name = reader.ReadString();
        // The count is checked before the array is made, so a damaged one can't claim more entries
        // than there are bytes.
        var columns = new string[ReadCount()];
        for (var i = 0; i < columns.Length; i++)
            columns[i] = reader.ReadString();
        var rows = new Row[ReadCount()];
        for (var i = 0; i < rows.Length; i++)
        {
            var line = reader.Read7BitEncodedInt();
            var cells = new string[columns.Length];
            for (var j = 0; j < cells.Length; j++)
                cells[j] = reader.ReadString();
            rows[i] = new Row(line, cells);
        }
        return new TableData(name, columns, rows);

        // Each takes a byte at least.
        int ReadCount() => reader.Read7BitEncodedInt() is var count && count >= 0 && count <= bytes.Length ? count : throw new EndOfStreamException();
    }

    /// <summary>Makes an object of the class and fills its DataList, a record for each row.</summary>
    public EngineObject Fill(Type type, string source, ValueReader.AssetFinder? findAsset, ICollection<string> faults)
    {
        var plan = FieldPlan.Of(type);
        var table = plan.New<EngineObject>();
        // A type may lack SheetName; without a DataList the table comes back with no rows, and a
        // fault is noted.
        plan.Find("SheetName")?.Set(table, SheetName);
        if (plan.Find("DataList") is not { } member || ValueReader.ElementType(member.Type) is not { } rowType)
        {
            faults.Add($"{source}:1: {type.Name} is no table: it has no list DataList.");
            return table;
        }
        var rowPlan = FieldPlan.Of(rowType);
        member.Set(table, ValueReader.ToList(member.Type, rowType, Rows.Select(row =>
        {
            var record = rowPlan.New<object>();
            // Row 12 of "source" passes on "source:12", so that a fault can be traced to its line.
            RecordReader.Fill(record, Columns, row.Cells, $"{source}:{row.Line}", findAsset, faults);
            return record;
        })));
        return table;
    }
}
