using System.Globalization;
using CsvHelper;
using CsvHelper.Configuration;
using Fablet.Engine;
using Quorvel.Config;

namespace Fablet.Content;

/// <summary>Tables are CSV: the first line names the columns, a column or line that begins with "/" is a remark.</summary>
internal static class TableImporter
{
    private const string Comma = ",", Tab = "\t";

    /// <summary>"Task_Daily" fills EntityTask, "JigsawShop" EntityActivityJigsawShop.</summary>
    public static string? ClassOf(string name)
    {
        var stem = name.Split('_')[0];
        return ((string[])["Entity" + stem, "EntityActivity" + stem]).FirstOrDefault(candidate => ComponentTypes.FindAsset(candidate) is not null);
    }

    /// <summary>Those that a table of this name can have. Translations of chapters have no class of their own.</summary>
    public static IReadOnlyList<string> ColumnsOf(string name)
    {
        var table = FieldPlan.Of(ComponentTypes.FindAsset(ClassOf(name) ?? nameof(EntityLocalization))!);
        return [.. FieldPlan.Of(ValueReader.ElementType(table.Find("DataList")!.Type)!).Members.Select(static member => member.Name)];
    }

    public static TableData Read(SourceFile source, Faults faults)
    {
        var separator = SeparatorOf(source.Text);
        var rows = Rows(source, separator, faults).Where(static row => !row.Cells[0].StartsWith('/') && row.Cells.Any(static cell => cell.Length > 0)).ToList();
        if (rows.Count == 0)
            return new TableData(source.Name, [], []);
        if (separator != Comma)
            faults.Add(source, rows[0].Line, $"the cells are separated by {(separator == Tab ? "tabs" : "semicolons")}. Save the table with commas between them.");
        string[] columns = [.. rows[0].Cells.Select(static cell => cell.Trim())];
        var known = ColumnsOf(source.Name);
        if (columns.Length > 1 && !columns.Intersect(known).Any())
        {
            faults.Add(source, rows[0].Line, $"the first line names the columns. There are {string.Join(", ", known)}.");
            return new TableData(source.Name, [], []);
        }
        foreach (ref var column in columns.AsSpan())
            if (column.Length > 0 && column[0] != '/' && !known.Contains(column))
            {
                var advice = Spelling.Closest(column, known) is { } name ? $"Did you mean {name}?" : $"There are {string.Join(", ", known)}.";
                faults.Add(source, rows[0].Line, $"no table of this kind has a column {column}. {advice}");
                // Told once, not at each row.
                column = "";
            }
        foreach (var twice in columns.Where(static column => column.Length > 0).GroupBy(static column => column).Where(static group => group.Count() > 1))
            faults.Add(source, rows[0].Line, $"there are {twice.Count()} columns {twice.Key}.");
        foreach (var row in rows.Where(row => row.Cells.Count > columns.Length))
            faults.Add(source, row.Line, $"this row has {row.Cells.Count} cells, the table {columns.Length} columns.");
        foreach (var row in rows)
            if (row.Cells.FirstOrDefault(static cell => cell.StartsWith(' ') && cell.Trim().Length > 0) is { } rest)
                faults.Add(source, row.Line, $"\"{rest.Trim()}\" stands in a cell of its own: a text with commas needs quotes around it. Between cells no blank follows the comma.");
        return new TableData(source.Name, columns, rows[1..]);
    }

    /// <summary>Spreadsheets of some countries save semicolons.</summary>
    private static string SeparatorOf(string text)
    {
        foreach (var line in text.AsSpan().EnumerateLines())
            if (!line.IsWhiteSpace() && !line.TrimStart('"').StartsWith('/'))
                return line.Contains(Comma, StringComparison.Ordinal) ? Comma
                    : line.Contains(';') ? ";"
                    : line.Contains(Tab, StringComparison.Ordinal) ? Tab
                    : Comma;
        return Comma;
    }

    /// <summary>A cell that begins with a quote may hold commas, line ends and, written twice, quotes. Elsewhere a quote is a letter.</summary>
    private static IEnumerable<TableData.Row> Rows(SourceFile source, string separator, Faults faults)
    {
        var line = 1;
        using var parser = new CsvParser(new StringReader(source.Text), new CsvConfiguration(CultureInfo.InvariantCulture)
        {
            Delimiter = separator,
            IgnoreBlankLines = false,
            BadDataFound = cell =>
            {
                if (cell.Field.StartsWith('"'))
                    faults.Add(source, line, "a cell that begins with a quote must end with one; quotes within it are written twice.");
            },
        });
        while (parser.Read())
        {
            yield return new TableData.Row(line, [.. parser.Record!]);
            line += parser.RawRecord.Count('\n');
        }
    }
}
