using Quorvel.Config;

namespace Fablet.Content;

/// <summary>Searches for hidden things: their row, their room, their pictures.</summary>
internal sealed class Searches(StoryFiles files) : IChapterCheck
{
    public IEnumerable<ScriptFault> Check(Statement statement)
    {
        if (statement is { Command: "*StartPlayMiniGame", Words: [var game, ..] } && WrongSearch(game.Text) is { } lacking)
            yield return statement.Start.Fault(lacking);
    }

    private string? WrongSearch(string game)
    {
        var table = files.TableOf("MiniGame/SearchGame");
        var columns = table.Columns.ToList();
        if (table.Rows.FirstOrDefault(row => $"SearchGame_{row.Cells[0]}" == game).Cells is not { } row)
            return $"No search is called {game}: readers would pass by it. SearchGame_2 is row 2 of Config/MiniGame/SearchGame.csv.";
        var room = Cell("PrefabName");
        if (!files.Has($"MiniGame/{files.Code}/{room}"))
            return $"There is no MiniGame/{files.Code}/{room}.xml, the room of row {row[0]} in Config/MiniGame/SearchGame.csv.";
        var pictures = Cell("AnalysisTextures").Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(picture => ResourcesRoute.MiniGameSprite(files.Code, picture));
        return pictures.FirstOrDefault(picture => !files.Has(picture)) is { } missing ? $"There is no {missing}.svg to look at closely." : null;

        string Cell(string column) => columns.IndexOf(column) is >= 0 and var place ? row[place].Trim() : "";
    }
}
