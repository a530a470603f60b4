using System.Text.Json;
using System.Text.Json.Serialization.Metadata;
using Fablet.LocalServer;
using Server.Models.Data;

namespace Fablet.Content;

/// <summary>
/// The game server's settings: what Server/ says, completed by the chapters that exist. A story without a chapter is left out everywhere,
/// so that no tap on a cover leads nowhere.
/// </summary>
internal sealed class ServerImporter(Faults faults)
{
    public const string Folder = "Server/";

    /// <summary>The kinds of row that the lobby knows.</summary>
    private static readonly string[] Rows = ["Languages", "Weekly", "Bookvault", "CategoryTypes", "MyFavorite", "WatchAD", "Category", "TopCharts", "VIPCard"];

    public ServerSettings Import(IReadOnlyCollection<SourceFile> sources, IReadOnlyCollection<SourceFile> chapters, IReadOnlyCollection<SourceFile> translations)
    {
        var (stories, lobby, players) = (Read("Stories", ServerJson.Default.ListStorySettings), Read("Lobby", ServerJson.Default.LobbySettings), Read("Players", ServerJson.Default.PlayerSettings));
        // One slip of the pen is one fault: all that the rest would miss follows from it.
        if (stories is null || lobby is null || players is null)
            return new();
        var settings = new ServerSettings { Stories = stories, Lobby = lobby, Players = players };
        foreach (var story in settings.Stories)
            story.Chapters = Chapters(story.Code, chapters, translations);
        if (Find("Stories") is { } list)
        {
            foreach (var code in chapters.Select(static chapter => chapter.Name.Split('.')[0]).Except(settings.Stories.Select(static story => story.Code)).Distinct())
                faults.Add(list, 1, $"{code} has chapters, but no entry here: nobody would find it.");
            foreach (var story in settings.Stories)
                foreach (var code in story.Similar.Concat(story.Dissimilar).Where(code => !settings.Stories.Exists(other => other.Code == code)))
                    faults.Add(list, list.LineOf($"\"{story.Code}\""), $"{story.Code} leads to {code}, which is no story of this list.");
        }
        CheckLobby(settings);
        LeaveOut([.. settings.Stories.Where(static story => story.Chapters.Count == 0).Select(static story => story.Code)], settings);
        return settings;

        SourceFile? Find(string name) => sources.FirstOrDefault(source => source.LogicalPath == Folder + name);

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
                faults.Add(source, 1 + (int)(fault.LineNumber ?? 0), fault.Message.Split(" Path:")[0]);
                return null;
            }
        }

        void CheckLobby(ServerSettings settings)
        {
            if (Find("Lobby") is not { } source)
                return;
            var (lobby, known) = (settings.Lobby, settings.Stories.Select(static story => story.Code).ToHashSet());
            foreach (var code in lobby.Lists.Values.Concat(lobby.Newcomers.Values).Append(lobby.Carousel).SelectMany(static codes => codes)
                .Concat(lobby.Weekly.Keys).Where(code => !known.Contains(code)).Distinct())
                faults.Add(source, source.LineOf($"\"{code}\""), $"There is no story {code} in Server/Stories.json.");
            foreach (var row in lobby.Rows)
                if (!Rows.Contains(row.Kind))
                    faults.Add(source, source.LineOf($"\"{row.Kind}\""), $"{row.Kind} is no kind of row. There are {string.Join(", ", Rows)}.");
                else if (row.Kind is "CategoryTypes" or "Languages" && !lobby.Lists.ContainsKey(row.Category ?? ""))
                    faults.Add(source, source.LineOf($"\"{row.Category}\""), $"The row has no list {row.Category}.");
        }
    }

    /// <summary>Up to the first one that is missing.</summary>
    private static List<ChapterSettings> Chapters(string code, IReadOnlyCollection<SourceFile> scripts, IReadOnlyCollection<SourceFile> translations)
    {
        var chapters = new List<ChapterSettings>();
        while (true)
        {
            // "S001.1", or "S001.1.3" for the third version of the chapter.
            var name = $"{code}.{chapters.Count + 1}";
            var versions = scripts.Where(script => script.Name == name || script.Name.StartsWith(name + ".")).Select(static script => script.Name.Split('.'))
                .Select(static parts => parts.Length > 2 && int.TryParse(parts[2], out var version) ? version : 0).Order().ToList();
            if (versions.Count == 0)
                return chapters;
            var table = translations.FirstOrDefault(translation => translation.Name == name);
            chapters.Add(new()
            {
                Languages = table is null ? [nameof(ELanguageCode.En)] : [.. table.Text.Split('\n', 2)[0].Trim().Split(',').Where(static column => Enum.TryParse<ELanguageCode>(column, out _))],
                Versions = versions,
            });
        }
    }

    private static void LeaveOut(HashSet<string> codes, ServerSettings settings)
    {
        settings.Stories.RemoveAll(story => codes.Contains(story.Code));
        foreach (var list in settings.Lobby.Lists.Values.Concat(settings.Lobby.Newcomers.Values).Append(settings.Lobby.Carousel)
            .Concat(settings.Stories.SelectMany(static story => (List<string>[])[story.Similar, story.Dissimilar])))
            list.RemoveAll(codes.Contains);
        foreach (var code in codes)
            settings.Lobby.Weekly.Remove(code);
        foreach (var (taste, _) in settings.Lobby.Newcomers.Where(static group => group.Value.Count == 0).ToList())
            settings.Lobby.Newcomers.Remove(taste);
        settings.Lobby.Rows.RemoveAll(row => row.Kind is "CategoryTypes" or "Languages" && settings.Lobby.Lists[row.Category!].Count == 0);
    }
}
