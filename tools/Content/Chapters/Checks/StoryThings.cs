using System.Text.RegularExpressions;
using Quorvel.Config;

namespace Fablet.Content;

/// <summary>Things of the inventory and the idea board, and attributes beside options: the story's settings describe them.</summary>
internal sealed partial class StoryThings(StoryFiles files) : IChapterCheck
{
    public IEnumerable<ScriptFault> Check(Statement statement)
    {
        var asked = statement.Questions.Where(static question => question.About is "HasInventory" or "HasIdeaBoard").Select(static question => question.Name);
        foreach (var thing in asked.Prepend(NamedIn(statement)).OfType<Word>())
            if (!HasThing(thing.Text))
                yield return thing.Fault($"Stories/StoryConfig/{files.Code}.config.json has no thing called {thing.Text}.");
            else if (statement.Command is "*AddIdeaBoardItem" or "*OpenIdeaBoard" && !IsOnBoard(thing.Text))
                yield return thing.Doubt($"Readers won't find it on their board: nothing in Stories/Prefab/{files.Code}/ has a cell with Id=\"{thing.Text}\".");
        if (statement.Command is "*AddInventoryItem" or "*AddIdeaBoardItem" && statement.Part("progress") is { } step && HasThing(statement.Words[0].Text))
            foreach (var lacking in LacksOf(statement.Words[0].Text, step.Text))
                yield return statement.Words[0].Doubt(lacking);
        if (statement.Command.Contains("TutorialStep") && !BottomMenu().IsMatch(files.Settings))
            yield return statement.Start.Doubt("Readers pass this by: it explains the bottom menu, and the story has none. "
                + $"\"_ShowBottomMenu\": true in Stories/StoryConfig/{files.Code}.config.json gives it one.");
    }

    private static Word? NamedIn(Statement statement) => statement.Command switch
    {
        "*AddInventoryItem" or "*RemoveInventoryItem" or "*AddIdeaBoardItem" or "*OpenInventory" => statement.Words.FirstOrDefault(),
        "*StartChoice" => statement["Item"],
        Statement.Option => statement["ShowIcon"],
        // "photo_PlayEnd": the thing, and the moment.
        "*OpenIdeaBoard" => statement["UnlockWhen"] is { } when && when.Text.LastIndexOf('_') is > 0 and var end ? when.Piece(0, end) : null,
        _ => null,
    };

    private bool IsOnBoard(string clue) => files.Below(ResourcesRoute.IdeaBoard(files.Code, "")).Any(board => files.TextOf(board).Contains($"Id=\"{clue}\""));

    /// <summary>The texts and pictures that readers would miss.</summary>
    private IEnumerable<string> LacksOf(string thing, string step)
    {
        var table = $"Localization{files.Code}/Localization_{files.Code}0";
        var texts = files.TableOf(table).Rows.Select(static row => row.Cells[0]).ToHashSet();
        foreach (var text in (string[])[$"{thing}_{step}", $"{thing}_Des_{step}"])
            if (!texts.Contains(text))
                yield return $"Config/{table}.csv has no text {text}: readers would see that.";
        // One for each step.
        var pictures = PictureList().Match(SettingsOf(thing)).Groups["name"].Captures.Select(static name => name.Value).ToList();
        if (pictures.Count == 0)
            yield return $"It has no picture: \"_iconList\": [\"{thing}\"] in Stories/StoryConfig/{files.Code}.config.json names one of Stories/Sprites/{files.Code}/InventoryItem/.";
        foreach (var picture in pictures.Select(picture => ResourcesRoute.InventoryItemSprite(files.Code, picture)).Where(picture => !files.Has(picture)).Distinct())
            yield return $"There is no {picture}.svg.";
    }

    private bool HasThing(string name) => SettingsOf(name).Length > 0;

    /// <summary>Empty when there is no such thing, nor an attribute beside options.</summary>
    private string SettingsOf(string thing) => Regex.Match(files.Settings, $$"""\{[^{}]*"_(?:id|Type)"\s*:\s*"{{Regex.Escape(thing)}}"[^{}]*""").Value;

    [GeneratedRegex(@"""_iconList""\s*:\s*\[(?:\s*""(?<name>[^""]*)""\s*,?)*")]
    private static partial Regex PictureList();

    [GeneratedRegex(@"""_ShowBottomMenu""\s*:\s*true")]
    private static partial Regex BottomMenu();
}
