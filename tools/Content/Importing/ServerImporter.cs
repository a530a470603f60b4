/*
 * Builds the settings from Server/Stories, Lobby and Players, gives each story the chapters whose
 * scripts are there, and reports to Faults what doesn't hold together. Import keeps a fixed order:
 * chapters are counted first, the checks then compare the files while stories without chapters are
 * still listed, and LeaveOut removes those stories only at the end. So a reference to a story that
 * has no chapter yet is dropped without a fault, while a code that no entry has is one. If a file
 * can't be read as JSON, the import ends with empty settings.
 */
using System.Text.Json;
using System.Text.Json.Serialization.Metadata;
using System.Text.RegularExpressions;
using Fablet.LocalServer;
using Server.Models.Data;

namespace Fablet.Content;

/// <summary>
/// The game server's settings: what Server/ says, completed by the chapters that exist. A story without a chapter is left out everywhere,
/// so that no tap on a cover leads nowhere.
/// </summary>
internal sealed partial class ServerImporter(Faults faults)
{
    public const string Folder = "Server/";

    /// <summary>The kinds of row that the lobby knows.</summary>
    private static readonly string[] Rows = ["Languages", "Weekly", "Bookvault", "CategoryTypes", "MyFavorite", "WatchAD", "Category", "TopCharts", "VIPCard"];

    /// <param name="languages">Those that players can choose.</param>
    public ServerSettings Import(
        IReadOnlyCollection<SourceFile> sources, IReadOnlyCollection<SourceFile> chapters,
        IReadOnlyCollection<SourceFile> translations, IReadOnlyCollection<string> languages)
    {
        // The three are read before any is tested for null, so a slip in each of them is told in
        // one run. A file that is missing is no slip: it counts as one with default values.
        var stories = Read("Stories", ServerJson.Default.ListStorySettings);
        var lobby = Read("Lobby", ServerJson.Default.LobbySettings);
        var players = Read("Players", ServerJson.Default.PlayerSettings);
        // One slip of the pen is one fault: all that the rest would miss follows from it.
        if (stories is null || lobby is null || players is null)
            return new();
        var settings = new ServerSettings { Stories = stories, Lobby = lobby, Players = players };
        // Chapters come from the scripts alone and replace what the file may say of them. The
        // checks below and LeaveOut go by their count.
        foreach (var story in settings.Stories)
            story.Chapters = Chapters(story.Code, chapters, translations);
        if (Find("Stories") is { } list)
        {
            // "S001.1.3" gives "S001". With no entry to point at, the fault below goes to the
            // first line.
            var codesOfChapters = chapters.Select(static chapter => chapter.Name.Split('.')[0]);
            foreach (var code in codesOfChapters.Except(settings.Stories.Select(static story => story.Code)).Distinct())
                faults.Add(list, 1, $"{code} has chapters, but no entry here: nobody would find it.");
            TellTwins(list, settings.Stories.Select(static story => story.Code));
            // Chapters stops at the first gap. With S001.1 and S001.3 it counts one chapter, so
            // the script numbered 3 lies beyond it and the doubt names S001.2.fablet as the one
            // that is missing.
            foreach (var script in chapters)
                if (script.Name.Split('.') is [var code, var index, ..] && int.TryParse(index, out var number)
                    && settings.Stories.Find(story => story.Code == code) is { } story && number > story.Chapters.Count)
                    faults.AddDoubt(script, 1, $"nobody would come to this chapter: there is no {code}.{story.Chapters.Count + 1}.fablet before it.");
            foreach (var story in settings.Stories)
                foreach (var code in story.Similar.Concat(story.Dissimilar).Where(code => !settings.Stories.Exists(other => other.Code == code)))
                    faults.Add(list, list.LineOf($"\"{story.Code}\""), $"{story.Code} leads to {code}, which is no story of this list.");
        }
        CheckLobby(settings);
        if (Find("Players") is { } gifts)
            CheckGifts(gifts, settings.Players, languages);
        // Has to follow the checks: once these stories are gone from the list, their codes would
        // look unknown in the lobby.
        LeaveOut([.. settings.Stories.Where(static story => story.Chapters.Count == 0).Select(static story => story.Code)], settings);
        return settings;

        // Logical paths have no extension here: "Stories" is looked for as "Server/Stories".
        SourceFile? Find(string name) => sources.FirstOrDefault(source => source.LogicalPath == Folder + name);

        // Null means only that the file was there and didn't parse, which is already told. A
        // missing file, or one that holds just "null", gives a new object instead.
        T? Read<T>(string name, JsonTypeInfo<T> type) where T : class, new()
        {
            if (Find(name) is not { } source)
                return new();
            try
            {
                return JsonSerializer.Deserialize(source.Bytes, type) ?? new();
            }
            catch (JsonException fault)
            {
                // JsonException counts lines from zero and may have no number at all; then the
                // first line is named.
                faults.Add(source, 1 + (int)(fault.LineNumber ?? 0), Worded(fault.Message));
                return null;
            }
        }

        void CheckLobby(ServerSettings settings)
        {
            if (Find("Lobby") is not { } source)
                return;
            // Taken before LeaveOut, so stories that still wait for a chapter count as known.
            var (lobby, known) = (settings.Lobby, settings.Stories.Select(static story => story.Code).ToHashSet());
            foreach (var code in lobby.Lists.Values.Concat(lobby.Newcomers.Values).Append(lobby.Carousel).SelectMany(static codes => codes)
                .Concat(lobby.Weekly.Keys).Where(code => !known.Contains(code)).Distinct())
                faults.Add(source, source.LineOf($"\"{code}\""), $"There is no story {code} in Server/Stories.json.");
            // The row's kind is tested first. Only "CategoryTypes" and "Languages" take their
            // stories from a list named by Category, so for other kinds a missing list doesn't
            // matter.
            foreach (var row in lobby.Rows)
                if (!Rows.Contains(row.Kind))
                    faults.Add(source, source.LineOf($"\"{row.Kind}\""), $"{row.Kind} is no kind of row. There are {string.Join(", ", Rows)}.");
                else if (row.Kind is "CategoryTypes" or "Languages" && !lobby.Lists.ContainsKey(row.Category ?? ""))
                    faults.Add(source, source.LineOf($"\"{row.Category}\""), $"The row has no list {row.Category}.");
        }
    }

    private void CheckGifts(SourceFile source, PlayerSettings players, IReadOnlyCollection<string> languages)
    {
        TellTwins(source, players.Mails.Select(static mail => mail.Id));
        TellTwins(source, players.GiftCodes.Select(static code => code.Code));
        // OfType drops the diamond card if there is none; otherwise it needs its texts like any
        // mail. A missing language is a doubt and not a fault.
        foreach (var mail in players.Mails.Append(players.DiamondCard).OfType<MailSettings>())
            foreach (var language in languages.Where(language => !mail.Texts.ContainsKey(language)))
                faults.AddDoubt(source, source.LineOf($"\"{mail.Id}\""), $"The mail \"{mail.Id}\" has no text in {language}: write one beside the others, or its readers get another language.");
        // Mails, codes and the amounts of the player settings themselves pass through one check.
        // The latter go by the name "Diamonds", because the fault looks for a quoted word to find
        // its line.
        var gifts = players.Mails.Select(static mail => (mail.Id, mail.Diamonds, mail.Tickets, mail.Coins))
            .Concat(players.GiftCodes.Select(static code => (code.Code, code.Diamonds, code.Tickets, code.Coins)))
            .Append(("Diamonds", players.Diamonds, players.Tickets, players.Coins));
        foreach (var (name, diamonds, tickets, coins) in gifts)
            if (diamonds < 0 || tickets < 0 || coins < 0)
                faults.Add(source, source.LineOf($"\"{name}\""), "A gift can't be below zero.");
        // Only codes are held to this: a mail may bring nothing but its text.
        foreach (var code in players.GiftCodes.Where(static code => code is { Diamonds: 0, Tickets: 0, Coins: 0 }))
            faults.Add(source, source.LineOf($"\"{code.Code}\""), $"The code {code.Code} gives nothing: it wants \"Diamonds\", \"Tickets\" or \"Coins\".");
    }

    /// <summary>Who has had the first would never get the second.</summary>
    private void TellTwins(SourceFile source, IEnumerable<string> names)
    {
        // Case doesn't count: "Spring" and "SPRING" are twins. Each group gives one fault, with
        // the spelling that came first.
        foreach (var twins in names.GroupBy(static name => name, StringComparer.OrdinalIgnoreCase).Where(static twins => twins.Count() > 1))
            faults.Add(source, source.LineOf($"\"{twins.Key}\""), $"\"{twins.Key}\" stands here {twins.Count()} times. Each wants a name of its own.");
    }

    /// <summary>The library that reads these files speaks to programmers.</summary>
    private static string Worded(string fault)
    {
        // Works on the English wording of System.Text.Json. If that changes, or the type isn't in
        // the assembly of ServerSettings, the message falls through to the plainer answers below.
        if (Unknown().Match(fault) is { Success: true } unknown && typeof(ServerSettings).Assembly.GetType(unknown.Groups[2].Value) is { } owner)
        {
            // The class that the library names supplies the fields that would have been possible,
            // for a near match or else the whole list.
            string[] names = [.. owner.GetProperties().Select(static property => property.Name)];
            var advice = Spelling.Closest(unknown.Groups[1].Value, names) is { } name ? $"Did you mean \"{name}\"?" : $"There are {string.Join(", ", names)}.";
            return $"Nothing is called \"{unknown.Groups[1].Value}\" here. {advice}";
        }
        if (Unfitting().Match(fault) is { Success: true } unfitting)
        {
            // The field is empty if the path ends in a bracket, as in "$.Rows[2]", or is just "$".
            var place = unfitting.Groups[2].Value is { Length: > 0 } field ? field : "The file";
            var wanted = unfitting.Groups[1].Value switch
            {
                "System.Int32" => "a whole number",
                "System.Boolean" => "true or false",
                "System.String" => "a text in quotes",
                "System.DateOnly" => "a day such as \"2027-01-14\"",
                var type when typeof(ELanguageCode).Assembly.GetType(type) is { IsEnum: true } names => "one of " + string.Join(", ", Enum.GetNames(names)),
                var type when type.StartsWith("System.Collections.Generic.List", StringComparison.Ordinal) => "a list in brackets: [ … ]",
                _ => "something else",
            };
            return $"{place} can't have this value. It wants {wanted}.";
        }
        // Cuts off the path and position that the library appends, since the fault has its own
        // line. A message without them stays whole.
        return fault.Split(" Path:")[0];
    }

    /// <summary>
    /// The first group is the unknown property, the second the full name of the class that lacks
    /// it.
    /// </summary>
    [GeneratedRegex(@"property '([^']*)' could not be mapped to any \.NET member contained in type '([^']*)'")]
    private static partial Regex Unknown();

    /// <summary>
    /// "…converted to System.Nullable`1[System.Int32]. Path: $.Mails[0].Coins | …" gives
    /// "System.Int32" and "Coins": the wrapper of optional values is skipped, and only the last
    /// word of the path is kept.
    /// </summary>
    [GeneratedRegex(@"could not be converted to (?:System\.Nullable`1\[)?(\S+?)\]?\. Path: \S*?(\w*) \|")]
    private static partial Regex Unfitting();

    /// <summary>Up to the first one that is missing.</summary>
    private static List<ChapterSettings> Chapters(string code, IReadOnlyCollection<SourceFile> scripts, IReadOnlyCollection<SourceFile> translations)
    {
        var chapters = new List<ChapterSettings>();
        while (true)
        {
            // "S001.1", or "S001.1.3" for the third version of the chapter.
            var name = $"{code}.{chapters.Count + 1}";
            // The dot after the name keeps S001.10 out of chapter S001.1. A script without a
            // version number counts as version 0, so S001.1 and S001.1.3 together give 0 and 3, in
            // rising order.
            var versions = scripts.Where(script => script.Name == name || script.Name.StartsWith(name + ".")).Select(static script => script.Name.Split('.'))
                .Select(static parts => parts.Length > 2 && int.TryParse(parts[2], out var version) ? version : 0).Order().ToList();
            if (versions.Count == 0)
                return chapters;
            // Looked up by the chapter's name without a version, so all its versions share one
            // table.
            var table = translations.FirstOrDefault(translation => translation.Name == name);
            // Only the heading of the table is needed; Trim also takes the carriage return off its
            // last column.
            var columns = table?.Text.Split('\n', 2)[0].Trim().Split(',');
            // Without a table the chapter is in English only. With one, columns that aren't named
            // like a language code are passed over.
            chapters.Add(new()
            {
                Languages = columns is null ? [nameof(ELanguageCode.En)] : [.. columns.Where(static column => Enum.TryParse<ELanguageCode>(column, out _))],
                Versions = versions,
            });
        }
    }

    private static void LeaveOut(HashSet<string> codes, ServerSettings settings)
    {
        settings.Stories.RemoveAll(story => codes.Contains(story.Code));
        // The lists are changed in place, so they stay the same objects within the settings.
        // Stories went first, so just the remaining ones have their recommendations cleaned.
        foreach (var list in settings.Lobby.Lists.Values.Concat(settings.Lobby.Newcomers.Values).Append(settings.Lobby.Carousel)
            .Concat(settings.Stories.SelectMany(static story => (List<string>[])[story.Similar, story.Dissimilar])))
            list.RemoveAll(codes.Contains);
        foreach (var code in codes)
            settings.Lobby.Weekly.Remove(code);
        // Groups left with no story go, too. ToList makes a copy, as the loop removes from the
        // dictionary that it reads.
        foreach (var (taste, _) in settings.Lobby.Newcomers.Where(static group => group.Value.Count == 0).ToList())
            settings.Lobby.Newcomers.Remove(taste);
        // Comes after the lists were thinned out: a row goes if its list is missing or now empty.
        // Rows of other kinds stay.
        settings.Lobby.Rows.RemoveAll(row =>
            row.Kind is "CategoryTypes" or "Languages" && settings.Lobby.Lists.GetValueOrDefault(row.Category ?? "") is null or { Count: 0 });
    }
}
