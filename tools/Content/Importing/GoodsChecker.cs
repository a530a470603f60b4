using System.Globalization;
using Fablet.Engine;

namespace Fablet.Content;

/// <summary>Goods, gifts and events that players would pay for or be promised, and not see.</summary>
internal static class GoodsChecker
{
    private const string Store = "UI/Basic/PopWindow/UIPopStore";

    /// <summary>Where the store has a row of its own for tickets and for diamonds.</summary>
    private static readonly string[] Shelves = ["4", "5"];

    public static void Check(IReadOnlyDictionary<string, List<Asset>> assets, IReadOnlySet<string> stories, Faults faults)
    {
        foreach (var (asset, row) in RowsOf("EntityStoreInfo"))
            if (Shelves.Contains(row["Position"]) && row["Enabled"].Equals("true", StringComparison.OrdinalIgnoreCase)
                && assets.GetValueOrDefault(Store)?[0].Source.Text.Contains($"<Icons Name=\"{row["ProductId"]}\"") == false)
                faults.Add(asset.Source, row.Line, $"{row["ProductId"]} has no picture: it wants a line <Icons Name=\"{row["ProductId"]}\" …/> in {Store}.xml.");
        foreach (var (asset, row) in RowsOf("EntityEventCalendarReward"))
            if (int.TryParse(row["Day"], out var day) && day % 7 != 0 && row["ItemIDs"].Contains(' '))
                faults.Add(asset.Source, row.Line, $"day {day} has room for one gift. Two fit on the last day of a week.");
        foreach (var (asset, row) in RowsOf("EntityActivity"))
        {
            string[] times = [.. new[] { row["StartTime"], row["EndTime"] }.Where(static time => time.Length > 0)];
            if (Array.Find(times, static time => !DateTime.TryParseExact(time, "yyyyMMddHHmmss", CultureInfo.InvariantCulture, DateTimeStyles.None, out _)) is { } wrong)
                faults.Add(asset.Source, row.Line, $"{wrong} is no time. Write year, month, day, hour, minute and second as in 20270105000000.");
            else if (times is [var start, var end] && string.CompareOrdinal(start, end) >= 0)
                faults.Add(asset.Source, row.Line, "this event ends before it begins.");
            foreach (var story in row["Stories"].Split([' ', ';'], StringSplitOptions.RemoveEmptyEntries))
                if (!stories.Contains(story))
                    faults.Add(asset.Source, row.Line, $"there is no story {story}.");
        }

        IEnumerable<(Asset Asset, NamedRow Row)> RowsOf(string table) =>
            from asset in assets.Values.SelectMany(static list => list)
            where asset.Kind == AssetKind.Table && asset.ClassName.StartsWith(table, StringComparison.Ordinal)
            let data = TableData.Read(asset.Bytes)
            let places = data.Columns.Index().DistinctBy(static column => column.Item).ToDictionary(static column => column.Item, static column => column.Index)
            from row in data.Rows
            select (asset, new NamedRow(places, row));
    }

    private readonly record struct NamedRow(IReadOnlyDictionary<string, int> Places, TableData.Row Row)
    {
        public int Line => Row.Line;

        /// <summary>Empty where the table has no such column.</summary>
        public string this[string column] => Places.TryGetValue(column, out var place) ? Row.Cells[place].Trim() : "";
    }
}
