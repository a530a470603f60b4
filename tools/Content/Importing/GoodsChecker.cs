using System.Globalization;
using System.Reflection;
using System.Reflection.Metadata;
using System.Reflection.Metadata.Ecma335;
using System.Reflection.PortableExecutable;
using System.Text.RegularExpressions;
using Fablet.Engine;
using Quorvel.Config;
using Quorvel.Scene;
using Quorvel.TaskSystem;
using Quorvel.UserData;

namespace Fablet.Content;

/// <summary>Goods, gifts and events that players would pay for or be promised, and not get.</summary>
internal sealed class GoodsChecker(IReadOnlyDictionary<string, List<Asset>> assets, IReadOnlySet<string> stories, Faults faults)
{
    private const string Store = "UI/Basic/PopWindow/UIPopStore";

    private const int DaysInMonth = 31;

    /// <summary>Where the store has a row of its own for tickets and for diamonds.</summary>
    private static readonly string[] Shelves = ["4", "5"];

    /// <summary>Columns that list items, and the columns with their counts.</summary>
    private static readonly (string Items, string Counts)[] Gifts =
    [
        ("ItemList", "ItemCountList"), ("ItemList", "ItemCount"), ("ItemIDs", "ItemCounts"), ("RewardID", "RewardCount"), ("BasicItemList", "BasicItemCount"),
        ("UpgreadeItemList", "UpgreadeItemCount"), ("ProgressPointRewardId", "ProgessPointRewardCount"), ("RandomRewardId", "RandomRewardCount"),
        .. Enumerable.Range(1, 7).Select(static day => ($"ItemDay{day}", $"CountDay{day}")),
        .. Enumerable.Range(1, 5).Select(static step => ($"Reward{step}", $"RewardCount{step}")),
    ];

    private static readonly Dictionary<string, Type> KindsOfTasks = new()
    {
        ["Task_Daily"] = typeof(DailyTaskType), ["Task_Weekly"] = typeof(WeeklyTaskType), ["Task_Vip"] = typeof(VipTaskType), ["Task_Other"] = typeof(OtherTaskType),
    };

    private readonly List<NamedRow> rows =
    [
        .. from asset in assets.Values.SelectMany(static list => list)
           where asset.Kind == AssetKind.Table && asset.ClassName is not (nameof(EntityLocalization) or nameof(EntityResourceList))
           let data = TableData.Read(asset.Bytes)
           let id = TableImporter.ColumnsOf(asset.Name)[0]
           let places = data.Columns.Index().DistinctBy(static column => column.Item).ToDictionary(static column => column.Item, static column => column.Index)
           from row in data.Rows
           select new NamedRow(asset, id, places, row),
    ];

    public void Check()
    {
        CheckIds();
        CheckCalendar();
        CheckOrderOfEvents();
        CheckThingsInPacks();
        CheckSettings();
        var packs = ValuesOf("ID", nameof(EntityBonusPack));
        var products = ValuesOf("ProductId", nameof(EntityStoreInfo), nameof(EntityPackage));
        var tasks = ValuesOf("TaskID", nameof(EntityActivityTask));
        foreach (var row in rows.Where(static row => row.IsOn))
        {
            foreach (var (items, counts) in Gifts)
                if (row.Has(items) && row.Has(counts))
                    CheckGifts(row, row[items], row[counts], packs);
            if (row["FirstSwitch"].Equals("true", StringComparison.OrdinalIgnoreCase))
                CheckGifts(row, row["ItemList"], row["FirstItemCountList"], packs);
            // "2:10+1:1 2:25" are the gifts of two steps.
            var gifts = ListIn(row["Rewards"]).SelectMany(static step => step.Split('+')).Select(static gift => gift.Split(':'));
            foreach (var gift in gifts.Where(static gift => gift.Length == 2))
                CheckGifts(row, gift[0], gift[1], packs);
            if (row["Key"].EndsWith("_ItemList", StringComparison.Ordinal))
                CheckGifts(row, row["IntArrayVal"], Setting(row["Key"].Replace("_ItemList", "_ItemCount")), packs);
            if (row["Key"] == "CalendarRewardIDs")
                CheckGifts(row, row["IntArrayVal"], Setting("CalendarRewards"), packs);
            foreach (var price in row.Columns.Where(static column =>
                column.StartsWith("Price", StringComparison.Ordinal) || column.StartsWith("Cost", StringComparison.Ordinal)))
                if (ListIn(row[price]).Any(static number => number.StartsWith('-')))
                    faults.Add(row.Source, row.Line, $"{price} is below zero: nothing can cost {row[price]}.");
            if (row.Has("PriceUSD") && row["PriceUSD"] is "" or "0")
                faults.Add(row.Source, row.Line, $"{row["ProductId"]} has no price: PriceUSD wants its cents.");
            if (KindsOfTasks.TryGetValue(row.Table, out var kinds) && int.TryParse(row["TaskType"], out var kind) && !Enum.IsDefined(kinds, kind))
                faults.Add(row.Source, row.Line, $"there is no TaskType {kind} here, so nobody could do this task. docs/prices-and-gifts.md lists the kinds.");
            if (row.Has("TaskType") && row["Times"] is "" or "0")
                faults.Add(row.Source, row.Line, "Times is how often this is to be done, at least 1.");
            if (row.IsOf(nameof(EntityStoreInfo)) && Shelves.Contains(row["Position"]) && assets.GetValueOrDefault(Store)?[0].Source.Text is { } store
                && !Regex.IsMatch(store, $"<Icons\\b[^>]*\\bName=\"{Regex.Escape(row["ProductId"])}\""))
                faults.Add(row.Source, row.Line, $"{row["ProductId"]} has no picture: it wants a line <Icons Name=\"{row["ProductId"]}\" …/> in {Store}.xml.");
            if (row.IsOf("EntityActivity"))
                CheckEvent(row, products, tasks);
        }
    }

    private void CheckGifts(NamedRow row, string items, string counts, HashSet<string> packs)
    {
        var (ids, amounts) = (ListIn(items), ListIn(counts));
        if (ids.Length != amounts.Length)
            faults.Add(row.Source, row.Line, $"\"{items}\" names {ids.Length} items, \"{counts}\" has {amounts.Length} counts. Each item wants its own: \"2 1\" with \"10 2\" are ten diamonds and two tickets.");
        else
            foreach (var (id, amount) in ids.Zip(amounts))
                if (int.TryParse(id, out var item) && int.TryParse(amount, out var count) && WhyNone((Item)item, count, packs) is { } reason)
                    faults.Add(row.Source, row.Line, reason);
    }

    private string? WhyNone(Item item, int count, HashSet<string> packs) => item switch
    {
        _ when !Enum.IsDefined(item) => $"there is no item {(int)item}, so players would get nothing. There are {AllItems()}.",
        Item.BonusPack when !packs.Contains(count.ToString()) => $"there is no bonus pack {count} in Config/BonusPack/BonusPack.csv.",
        Item.Avatar when !assets.ContainsKey($"UserAvatar/{count}") => $"there is no picture UserAvatar/{count}.svg.",
        Item.AvatarFrame when !assets.ContainsKey($"UserAvatarFrame/{count}") => $"there is no frame UserAvatarFrame/{count}.xml.",
        Item.Ticket or Item.Diamond or Item.Coin or Item.JigsawCoin when count <= 0 => $"{count} of item {(int)item} is no gift.",
        _ => null,
    };

    /// <summary>Of two rows with one id the game knows the last.</summary>
    private void CheckIds()
    {
        var lines = new Dictionary<(SourceFile, string), int>();
        foreach (var row in rows.Where(static row => !row.IsOf(nameof(EntityEventCalendarReward)) && !row.IsOf(nameof(EntityMaskWords))))
        {
            var id = row.IsOf(nameof(EntityUserImage)) ? $"{row["Part"]} {row["ID"]}"
                : row.IsOf(nameof(EntityActivityJigsawPiece)) ? $"{row["PictureFileName"]} {row["PositionIndex"]}" : row[row.IdColumn];
            if (id.Length > 0 && !lines.TryAdd((row.Source, id), row.Line))
                faults.Add(row.Source, row.Line, $"{id} stands in line {lines[(row.Source, id)]} already: the game would know only one of them.");
        }
    }

    /// <summary>A day's gift is found by its place, and by its number.</summary>
    private void CheckCalendar()
    {
        foreach (var month in rows.Where(static row => row.IsOf(nameof(EntityEventCalendarReward))).GroupBy(static row => row.Source))
        {
            var days = month.ToList();
            var wrong = days.FindIndex(day => !int.TryParse(day["Day"], out var number) || number != days.IndexOf(day) + 1);
            if (wrong >= 0)
                faults.Add(month.Key, days[wrong].Line, $"here belongs day {wrong + 1}, not {days[wrong]["Day"]}: each day from 1 to {DaysInMonth} has one row.");
            else if (days.Count < DaysInMonth)
                faults.Add(month.Key, days[^1].Line, $"the calendar ends here: on day {days.Count + 1} players would find no gift. Each day from 1 to {DaysInMonth} has one row.");
            foreach (var day in days)
                if (int.TryParse(day["Day"], out var number) && number % 7 != 0 && day["ItemIDs"].Contains(' '))
                    faults.Add(month.Key, day.Line, $"day {number} has room for one gift. Two fit on the last day of a week.");
        }
    }

    /// <summary>Of several events that run the game takes the first, so those that come again and again would hide a single one below them.</summary>
    private void CheckOrderOfEvents()
    {
        foreach (var table in rows.Where(static row => row.IsOn && row.IsOf("EntityActivity") && row.Has("StartTime")).GroupBy(static row => row.Source))
        {
            // "weekend_12b" is one round of many.
            var series = table.GroupBy(static row => Regex.Replace(row[row.IdColumn], @"\d+", "0"));
            var rounds = series.SelectMany(static rows => rows.Select(row => (Row: row, Count: rows.Count()))).ToDictionary();
            foreach (var row in table)
                if (table.FirstOrDefault(other => other.Line < row.Line && rounds[other] > rounds[row] && AreTogether(other, row)) is { } first)
                    faults.AddDoubt(row.Source, row.Line, $"this event rests while {first[first.IdColumn]} runs, which stands above it: of several the first one counts. A row of your own belongs on top.");
        }

        static bool AreTogether(NamedRow one, NamedRow other) =>
            string.CompareOrdinal(one["StartTime"], other["EndTime"]) < 0 && string.CompareOrdinal(other["StartTime"], one["EndTime"]) < 0;
    }

    /// <summary>A setting that the game doesn't find counts as 0. The compiled code has the names of those that it asks for.</summary>
    private void CheckSettings()
    {
        var settings = rows.FindAll(static row => row.IsOf(nameof(EntityKeyValue)) && row["Key"].Length > 0);
        if (settings.Count == 0)
            return;
        var asked = TextsIn(typeof(DataEntityManager).Assembly).Concat(TextsIn(typeof(LauncherScene).Assembly)).ToHashSet();
        foreach (var row in settings.Where(row => !asked.Contains(row["Key"])))
            faults.Add(row.Source, row.Line, $"the game asks for no setting {row["Key"]}.{Faults.Meant(row["Key"], asked)}");
    }

    private static IEnumerable<string> TextsIn(Assembly assembly)
    {
        using var file = new PEReader(File.OpenRead(assembly.Location));
        var code = file.GetMetadataReader();
        for (var text = code.GetNextHandle(default(UserStringHandle)); !text.IsNil; text = code.GetNextHandle(text))
            yield return code.GetUserString(text);
    }

    private void CheckThingsInPacks()
    {
        foreach (var thing in rows.Where(static row => row.IsOf(nameof(EntityUserImage))))
            if (!Enum.TryParse<UserImagePart>(thing["Part"], out _) || (thing["ActivityType"].Length > 0 && !Enum.TryParse<ActivityType>(thing["ActivityType"], out _)))
                faults.Add(thing.Source, thing.Line, $"nobody could wear {thing["ID"]}. Part is one of {NamesOf<UserImagePart>()}; ActivityType is empty or one of {NamesOf<ActivityType>()}.");
        var things = rows.Where(static row => row.IsOf(nameof(EntityUserImage))).Select(static row => $"{row["Part"]} {row["ID"]}").ToHashSet();
        foreach (var pack in rows.Where(static row => row.IsOf(nameof(EntityBonusPack))))
        {
            var (kinds, names, counts) = (ListIn(pack["ArticleType"]), ListIn(pack["ArticleDetail"]), ListIn(pack["Count"]));
            if (kinds.Length != names.Length || kinds.Length != counts.Length)
                faults.Add(pack.Source, pack.Line, $"ArticleType, ArticleDetail and Count want an entry each for everything in the pack; they have {kinds.Length}, {names.Length} and {counts.Length}.");
            foreach (var (kind, name) in kinds.Zip(names))
                if (kind != nameof(BonusType.DayPass) && !things.Contains($"{kind} {name}"))
                    faults.Add(pack.Source, pack.Line, $"Config/UserImage has no {kind} called {name}.");
        }
    }

    private void CheckEvent(NamedRow row, HashSet<string> products, HashSet<string> tasks)
    {
        string[] times = [.. new[] { row["StartTime"], row["EndTime"] }.Where(static time => time.Length > 0)];
        if (Array.Find(times, static time => !DateTime.TryParseExact(time, "yyyyMMddHHmmss", CultureInfo.InvariantCulture, DateTimeStyles.None, out _)) is { } wrong)
            faults.Add(row.Source, row.Line, $"{wrong} is no time. Write year, month, day, hour, minute and second as in 20270105000000.");
        else if (times is [var start, var end] && string.CompareOrdinal(start, end) >= 0)
            faults.Add(row.Source, row.Line, "this event ends before it begins.");
        foreach (var story in ListIn(row["Stories"]).Where(story => !stories.Contains(story)))
            faults.Add(row.Source, row.Line, $"there is no story {story}.");
        foreach (var product in new[] { row["ProductId"], row["BoxProductId"] }.Where(product => product.Length > 0 && !products.Contains(product)))
            faults.Add(row.Source, row.Line, $"neither Config/Store nor Config/Package sells {product}.");
        foreach (var task in ListIn(row["TaskID"]).Where(task => !tasks.Contains(task)))
            faults.Add(row.Source, row.Line, $"Config/Activities/ActivityTask.csv has no task {task}.");
    }

    private string Setting(string key) => rows.Find(row => row["Key"] == key)?["IntArrayVal"] ?? "";

    private HashSet<string> ValuesOf(string column, params ReadOnlySpan<string> tables)
    {
        var values = new HashSet<string>();
        foreach (var table in tables)
            values.UnionWith(rows.Where(row => row.IsOf(table)).Select(row => row[column]));
        return values;
    }

    private static string[] ListIn(string cell) => cell.Split([' ', ',', ';'], StringSplitOptions.RemoveEmptyEntries);

    private static string AllItems() => string.Join(", ", Enum.GetValues<Item>().Select(static item => $"{(int)item} {item}"));

    private static string NamesOf<T>() where T : struct, Enum => string.Join(", ", Enum.GetNames<T>());

    private sealed class NamedRow(Asset asset, string idColumn, IReadOnlyDictionary<string, int> places, TableData.Row row)
    {
        public SourceFile Source => asset.Source;

        public string Table => asset.Name;

        public int Line => row.Line;

        public IEnumerable<string> Columns => places.Keys;

        /// <summary>The first column of this kind of table, wherever the file has it.</summary>
        public string IdColumn => idColumn;

        /// <summary>Rows that can be switched off are on only when they say so.</summary>
        public bool IsOn => !Has("Enabled") || this["Enabled"].Equals("true", StringComparison.OrdinalIgnoreCase);

        /// <summary>Empty where the table has no such column.</summary>
        public string this[string column] => places.TryGetValue(column, out var place) ? row.Cells[place].Trim() : "";

        public bool Has(string column) => places.ContainsKey(column);

        /// <param name="table">The beginning of a class's name.</param>
        public bool IsOf(string table) => asset.ClassName.StartsWith(table, StringComparison.Ordinal);
    }
}
