using System.Globalization;
using CsvHelper;
using CsvHelper.Configuration;
using Fablet.Engine;

namespace Fablet.Content;

/// <summary>Tables are CSV: the first line names the columns, a column or line that begins with "/" is a remark.</summary>
internal static class TableImporter
{
    /// <summary>"Task_Daily" fills EntityTask, "JigsawShop" EntityActivityJigsawShop.</summary>
    public static string? ClassOf(string name)
    {
        var stem = name.Split('_')[0];
        return ((string[])["Entity" + stem, "EntityActivity" + stem]).FirstOrDefault(candidate => ComponentTypes.FindAsset(candidate) is not null);
    }

    public static TableData Read(SourceFile source, Faults faults)
    {
        var rows = Rows(source, faults).Where(static row => !row.Cells[0].StartsWith('/') && row.Cells.Any(static cell => cell.Length > 0)).ToList();
        if (rows.Count == 0)
            return new TableData(source.Name, [], []);
        string[] columns = [.. rows[0].Cells.Select(static cell => cell.Trim())];
        foreach (var twice in columns.Where(static column => column.Length > 0).GroupBy(static column => column).Where(static group => group.Count() > 1))
            faults.Add(source, rows[0].Line, $"there are {twice.Count()} columns {twice.Key}.");
        foreach (var row in rows.Where(row => row.Cells.Count > columns.Length))
            faults.Add(source, row.Line, $"this row has {row.Cells.Count} cells, the table {columns.Length} columns.");
        foreach (var row in rows)
            if (row.Cells.FirstOrDefault(static cell => cell.StartsWith(' ') && cell.Trim().Length > 0) is { } rest)
                faults.Add(source, row.Line, $"\"{rest.Trim()}\" stands in a cell of its own: a text with commas needs quotes around it.");
        return new TableData(source.Name, columns, rows[1..]);
    }

    /// <summary>A cell that begins with a quote may hold commas, line ends and, written twice, quotes. Elsewhere a quote is a letter.</summary>
    private static IEnumerable<TableData.Row> Rows(SourceFile source, Faults faults)
    {
        var line = 1;
        using var parser = new CsvParser(new StringReader(source.Text), new CsvConfiguration(CultureInfo.InvariantCulture)
        {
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
