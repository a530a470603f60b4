using System.Text;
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
        var rows = Rows(source.Text).Where(static row => !row.Cells[0].StartsWith('/') && row.Cells.Any(static cell => cell.Length > 0)).ToList();
        if (rows.Count == 0)
            return new TableData(source.Name, [], []);
        string[] columns = [.. rows[0].Cells.Select(static cell => cell.Trim())];
        foreach (var twice in columns.Where(static column => column.Length > 0).GroupBy(static column => column).Where(static group => group.Count() > 1))
            faults.Add(source, rows[0].Line, $"there are {twice.Count()} columns {twice.Key}.");
        foreach (var row in rows.Where(row => row.Cells.Count > columns.Length))
            faults.Add(source, row.Line, $"this row has {row.Cells.Count} cells, the table {columns.Length} columns.");
        return new TableData(source.Name, columns, rows[1..]);
    }

    /// <summary>A cell in quotes may hold commas, line ends and, written twice, quotes.</summary>
    private static IEnumerable<TableData.Row> Rows(string text)
    {
        var cells = new List<string>();
        var cell = new StringBuilder();
        var (line, start, isQuoted) = (1, 1, false);
        for (var i = 0; i < text.Length; i++)
        {
            var letter = text[i];
            if (letter == '\n')
                line++;
            if (letter == '"' && isQuoted && i + 1 < text.Length && text[i + 1] == '"')
                cell.Append(text[i++]);
            else if (letter == '"')
                isQuoted = !isQuoted;
            else if (isQuoted || letter is not (',' or '\r' or '\n'))
                cell.Append(letter);
            else if (letter != '\r')
            {
                cells.Add(cell.ToString());
                cell.Clear();
                if (letter == ',')
                    continue;
                yield return new TableData.Row(start, cells);
                (cells, start) = ([], line);
            }
        }
        if (cells.Count > 0 || cell.Length > 0)
        {
            cells.Add(cell.ToString());
            yield return new TableData.Row(start, cells);
        }
    }
}
