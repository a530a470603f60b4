using System.Text.RegularExpressions;
using Fablet.Engine;
using Quorvel.Config;
using Quorvel.UI;

namespace Fablet.Content;

/// <summary>The texts of the interface and of all chapters.</summary>
internal sealed partial class TextTables(IEnumerable<Asset> assets)
{
    private readonly List<(Asset Asset, TableData Table)> tables =
        [.. assets.Where(static asset => asset.ClassName == nameof(EntityLocalization)).Select(static asset => (asset, TableData.Read(asset.Bytes)))];

    private readonly HashSet<string> known = [];

    /// <summary>After <see cref="Check"/>.</summary>
    public bool Has(string id) => known.Contains(id);

    /// <summary>Tags without a name, after <see cref="Check"/>.</summary>
    /// <param name="source">Names them; null: nothing does.</param>
    public void CheckTags(SourceFile? source, string prefix, IEnumerable<string> tags, Faults faults)
    {
        foreach (var tag in tags.Distinct().Where(tag => !known.Contains(prefix + tag)))
            faults.Add(source!, source!.LineOf($"\"{tag}\""), $"no table in Config has the text {prefix}{tag}, so players would see that.{Faults.Meant(prefix + tag, known)}");
    }

    /// <summary>Ids that mean two texts, and ids in views and tables that mean none.</summary>
    public void Check(IEnumerable<SourceFile> views, IEnumerable<Asset> assets, Faults faults)
    {
        var paths = assets.Select(static asset => asset.Path).ToHashSet();
        foreach (var (asset, table) in tables)
        {
            var lines = new Dictionary<string, int>();
            foreach (var row in table.Rows)
            {
                if (IsWrittenByHand(asset))
                {
                    CheckValues(asset.Source, row, row.Cells.Skip(1), faults);
                    TextTags.Check(asset.Source, row, row.Cells.Skip(1), paths.Contains, faults);
                }
                if (!lines.TryAdd(row.Cells[0], row.Line) && IsWrittenByHand(asset))
                    faults.Add(asset.Source, row.Line, $"{row.Cells[0]} has a text in line {lines[row.Cells[0]]} already; the game would show this one for both.");
            }
            known.UnionWith(lines.Keys);
        }
        foreach (var view in views)
            foreach (Match text in Written().Matches(view.Text))
                if (UITextLocalization.IsId(text.Groups[1].Value) && !known.Contains(text.Groups[1].Value))
                    faults.Add(view, view.LineOf(text.Value), $"no table in Config has the text {text.Groups[1].Value}.");
        foreach (var asset in assets.Where(static asset => asset.Kind == AssetKind.Table && asset.ClassName != nameof(EntityLocalization)))
            foreach (var row in TableData.Read(asset.Bytes).Rows)
                foreach (var id in row.Cells.Where(cell => Named().IsMatch(cell) && !known.Contains(cell)))
                    faults.Add(asset.Source, row.Line, $"no table in Config has the text {id}.");
    }

    /// <summary>What shows in English to readers of another language that the game speaks, and translations of what a chapter no longer says; a line each.</summary>
    public IEnumerable<string> Untranslated() => Missing().Concat(Unused());

    /// <summary>A translation may do without a value such as "${DAY}". It can't call it by another name.</summary>
    /// <param name="texts">The original first.</param>
    public static void CheckValues(SourceFile source, TableData.Row row, IEnumerable<string> texts, Faults faults)
    {
        var all = texts.Select(static text => text.Contains("${") ? Value().Matches(text).Select(static value => value.Value).ToHashSet() : []).ToList();
        foreach (var translated in all.Skip(1))
            if (translated.Except(all[0]).FirstOrDefault() is { } foreign && all[0].Except(translated).FirstOrDefault() is { } meant)
                faults.Add(source, row.Line, $"a translation has {foreign} where the text has {meant}: such names are never translated.");
    }

    private IEnumerable<string> Unused() =>
        from entry in tables
        where entry.Asset.Source.Extension == ".csv" && !IsWrittenByHand(entry.Asset)
        let said = entry.Table.Rows.Select(static row => LineFullLine.AsShown(row.Cells[1])).ToHashSet()
        from row in TableImporter.Read(entry.Asset.Source, new Faults()).Rows
        where !said.Contains(LineFullLine.AsShown(row.Cells[0]))
        select $"{entry.Asset.Source.Shown}:{row.Line}: nobody says \"{row.Cells[0]}\" any more.";

    private IEnumerable<string> Missing()
    {
        var languages = tables.SelectMany(static entry => entry.Table.Columns.Skip(2)
            .Where((_, i) => entry.Table.Rows.Any(row => row.Cells[i + 2].Length > 0))).Distinct().ToList();
        return from entry in tables
               let columns = entry.Table.Columns.ToList()
               from row in entry.Table.Rows
               where row.Cells[1].Any(char.IsLetter)
               from language in languages
               let column = columns.IndexOf(language)
               where column < 0 || row.Cells[column].Length == 0
               select $"{entry.Asset.Source.Shown}{(IsWrittenByHand(entry.Asset) ? $":{row.Line}" : "")}: {language}: {row.Cells[1]}";
    }

    /// <summary>Those of chapters are made of scripts.</summary>
    private static bool IsWrittenByHand(Asset table) => table.Path == table.Source.LogicalPath;

    /// <summary>Each language has words of its own for him and her.</summary>
    [GeneratedRegex(@"\$\{(?!GenderKey)[^}]*\}")]
    private static partial Regex Value();

    [GeneratedRegex(@"\btext\s*=\s*""([^""]*)""")]
    private static partial Regex Written();

    /// <summary>In tables capitals tell a text from other names.</summary>
    [GeneratedRegex("^[A-Z]{2}[A-Z0-9]*(_[A-Z0-9]+)+$")]
    private static partial Regex Named();
}
