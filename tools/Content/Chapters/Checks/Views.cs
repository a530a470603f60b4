using System.Text.RegularExpressions;
using Quorvel.Config;

namespace Fablet.Content;

/// <summary>States and things that a view doesn't have: it would go on as it is.</summary>
internal sealed partial class Views(StoryFiles files) : IChapterCheck
{
    private static readonly string[] Televisions = [ResourcesRoute.UIWidget("Modern", "UIOldTV"), ResourcesRoute.UIWidget("Modern", "UINewTV")];

    private readonly string scenes = ResourcesRoute.StoryScene(files.Code, "");

    public IEnumerable<ScriptFault> Check(Statement statement) => statement.Command switch
    {
        "*ChangeSceneAnim" => WrongState(statement["Anim"], scenes, statement["Scene"] is { } scene ? scenes + scene.Text : null),
        "*ChangeFxAnim" => WrongState(statement["Anim"], scenes, statement["Effect"] is { } effect ? NamedFiles.EffectPath(files.Code, effect.Text) : null),
        "*PlayAnimState" => WrongState(statement.Words.FirstOrDefault(), ResourcesRoute.AnimBackground(files.Code, ""), null),
        "*AddTV" or "*ChangeTVScene" => WrongItem(statement["Item"]),
        "#DisplayModule" => WrongPage(statement["File"]),
        _ => [],
    };

    /// <param name="path">Null: the one that shows is meant.</param>
    private IEnumerable<ScriptFault> WrongState(Word? state, string folder, string? path)
    {
        var states = (path is null ? files.Below(folder) : [path]).SelectMany(StatesOf).ToHashSet();
        if (state is not null && !states.Contains(state.Text) && (path is null || files.Has(path)))
            yield return state.Fault((path is null ? $"Nothing in {folder} has a state {state.Text}." : $"{path}.xml has no state {state.Text}.") + Faults.Meant(state.Text, states));
    }

    private IEnumerable<string> StatesOf(string path)
    {
        var text = files.TextOf(path);
        return State().Matches(text).Select(static state => state.Groups[1].Value)
            .Concat(Part().Matches(text).Where(part => part.Groups[1].Value != path).SelectMany(part => StatesOf(part.Groups[1].Value)));
    }

    private IEnumerable<ScriptFault> WrongItem(Word? item)
    {
        var items = Televisions.SelectMany(set => Named().Matches(files.TextOf(set))).Select(static name => name.Groups[1].Value).ToHashSet();
        if (item is not null && Televisions.All(files.Has) && !items.Contains(item.Text))
            yield return item.Fault($"No television shows {item.Text}.{Faults.Meant(item.Text, items)}");
    }

    private IEnumerable<ScriptFault> WrongPage(Word? page)
    {
        var path = ResourcesRoute.ComponentDisplayDisplayModule(files.Code, page?.Text ?? "");
        if (page is not null && files.TextOf(path) is ['<', ..] view && !view.Contains("<UIDisplayModuleBase"))
            yield return page.Fault($"Readers would pass this by: the first element of {path}.xml lacks a <UIDisplayModuleBase/>.");
    }

    [GeneratedRegex(@"\bname=""([^""]+)""")]
    private static partial Regex Named();

    [GeneratedRegex(@"<state\b[^>]*\bname=""([^""]+)""")]
    private static partial Regex State();

    /// <summary>Clips of an animator, and views within a view.</summary>
    [GeneratedRegex(@"\b(?:clips|view)=""([^""]+)""")]
    private static partial Regex Part();
}
