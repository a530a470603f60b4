using System.Text.RegularExpressions;
using Quorvel.Config;

namespace Fablet.Content;

/// <summary>What a chapter's statements show by the name of a file: places, effects, clips, things, pictures of a telephone.</summary>
internal static partial class NamedFiles
{
    private const string Calls = "AddPhoneCall|ChangePhoneCallType|AddChat|ChangeChatType|AddVideoCall|ChangeVideoCallType";

    private static readonly Regex Page = Parameter("DisplayModule", "File ");

    /// <summary>Where a name stands, the path that it means in a story, and how its source goes on.</summary>
    private static readonly (Regex Place, Func<string, string, string> PathOf, string Ending)[] Kinds =
    [
        (new(@"^\*(?:AddEffect|RemoveEffect)\s+([\w.-]+)"), EffectPath, ".xml"),
        (Parameter("ChangeFxAnim", "Effect "), EffectPath, ".xml"),
        (new(@"^\*PlayCG\s+([\w.-]+)"), ResourcesRoute.StoryCG, ".xml"),
        (Parameter("AddAnim", "File "), ResourcesRoute.AnimBackground, ".xml"),
        (Parameter("AddTV|ChangeTVScene|ChangeSceneAnim", "Scene "), ResourcesRoute.StoryScene, ".xml"),
        (new(@"^#VideoCall(?:Top|Buttom)\s+([\w.-]+)"), ResourcesRoute.StoryScene, ".xml"),
        (Parameter("SendPicture|SendVideo", "File "), ResourcesRoute.ChatImage, ".xml"),
        (Parameter("AddTweet", "(?:Picture|Video) "), ResourcesRoute.ChatImage, ".xml"),
        (Parameter(Calls, "Type Custom_"), ResourcesRoute.ChatAvatarSprite, ".svg"),
        (Parameter("StartChoices?", "File "), ResourcesRoute.StoryItems, ".svg"),
        (new(@"^[A-N]\..*[(|]\s*ItemFile\s+([\w.-]+)"), ResourcesRoute.StoryItems, ".svg"),
        (Page, ResourcesRoute.ComponentDisplayDisplayModule, ".xml"),
        (Parameter("OperationModule", "Type "), static (_, name) => ResourcesRoute.ComponentDisplayOperationModule("Modern", name), ".xml"),
        (Parameter("AddAttribute|SubAttribute", "ShowIcon "), static (_, name) => ResourcesRoute.AttributeIcon(name, "Common"), ".ref"),
        (new(@"^\*OpenPoster\s+([\w-]+)"), static (code, name) => ResourcesRoute.CharPoster(code, $"{code}_{name}"), "_W.svg"),
    ];

    /// <returns>The names in a statement for which there is nothing.</returns>
    public static IEnumerable<(Capture Place, string Advice)> FaultsOf(string statement, StoryFiles files) =>
        Missing(statement, files).Concat(UnknownStates(statement, files)).Concat(UnknownItems(statement, files)).Concat(LostPages(statement, files));

    private static IEnumerable<(Capture Place, string Advice)> Missing(string statement, StoryFiles files) =>
        from kind in Kinds
        let name = kind.Place.Match(statement).Groups[1]
        where name.Success
        let path = kind.PathOf(files.Code, name.Value)
        where !files.HasAnyOf(path)
        select ((Capture)name, $"There is no {path}{kind.Ending}.");

    /// <returns>A state that a place, an effect or a moving background doesn't have: it would go on as it is.</returns>
    private static IEnumerable<(Capture Place, string Advice)> UnknownStates(string statement, StoryFiles files)
    {
        if (NewState().Match(statement) is not { Success: true } change)
            yield break;
        var (state, owner) = (change.Groups["state"], change.Groups["owner"].Value);
        // Without a name the one that shows is meant.
        var folder = change.Groups["command"].Value == "PlayAnimState" ? ResourcesRoute.AnimBackground(files.Code, "") : ResourcesRoute.StoryScene(files.Code, "");
        var path = change.Groups["command"].Value == "ChangeFxAnim" ? EffectPath(files.Code, owner) : folder + owner;
        if (owner != "" && !files.Has(path))
            yield break;
        var states = (owner != "" ? [path] : files.Below(folder)).SelectMany(other => StatesOf(other, files)).ToHashSet();
        if (!states.Contains(state.Value))
            yield return (state, (owner != "" ? $"{path}.xml has no state {state.Value}." : $"Nothing in {folder} has a state {state.Value}.")
                + Faults.Meant(state.Value, states));
    }

    /// <returns>What no television can have over its picture.</returns>
    private static IEnumerable<(Capture Place, string Advice)> UnknownItems(string statement, StoryFiles files)
    {
        var item = TelevisionItem().Match(statement).Groups[1];
        string[] sets = [ResourcesRoute.UIWidget("Modern", "UIOldTV"), ResourcesRoute.UIWidget("Modern", "UINewTV")];
        if (!item.Success || !sets.All(files.Has))
            yield break;
        var names = sets.SelectMany(set => Named().Matches(files.TextOf(set))).Select(static name => name.Groups[1].Value).ToHashSet();
        if (!names.Contains(item.Value))
            yield return (item, $"No television shows {item.Value}.{Faults.Meant(item.Value, names)}");
    }

    /// <returns>A view that nothing could show.</returns>
    private static IEnumerable<(Capture Place, string Advice)> LostPages(string statement, StoryFiles files)
    {
        var page = Page.Match(statement).Groups[1];
        var path = ResourcesRoute.ComponentDisplayDisplayModule(files.Code, page.Value);
        if (page.Success && files.TextOf(path) is ['<', ..] view && !view.Contains("<UIDisplayModuleBase"))
            yield return (page, $"Readers would pass this by: the first element of {path}.xml lacks a <UIDisplayModuleBase/>.");
    }

    private static IEnumerable<string> StatesOf(string path, StoryFiles files)
    {
        var text = files.TextOf(path);
        return State().Matches(text).Select(static state => state.Groups[1].Value)
            .Concat(Part().Matches(text).Where(part => part.Groups[1].Value != path).SelectMany(part => StatesOf(part.Groups[1].Value, files)));
    }

    /// <param name="start">The parameter and what else stands before the name.</param>
    private static Regex Parameter(string statements, string start) =>
        new($@"^[*#](?:{statements})\b[^:]*[(|]\s*{start.Replace(" ", @"\s+")}([\w.-]+)");

    private static string EffectPath(string code, string name)
    {
        var effect = new LineEffect();
        effect.SetName(name);
        return effect.AssetPath(code);
    }

    [GeneratedRegex(@"^\*(?:(?<command>ChangeSceneAnim|ChangeFxAnim)\b(?=.*[(|]\s*Anim\s+(?<state>[\w.-]+))(?:.*[(|]\s*(?:Scene|Effect)\s+(?<owner>[\w.-]+))?|(?<command>PlayAnimState)\s+(?<state>[\w.-]+))")]
    private static partial Regex NewState();

    [GeneratedRegex(@"^\*(?:AddTV|ChangeTVScene)\b.*[(|]\s*Item\s+([\w.-]+)")]
    private static partial Regex TelevisionItem();

    [GeneratedRegex(@"\bname=""([^""]+)""")]
    private static partial Regex Named();

    [GeneratedRegex(@"<state\b[^>]*\bname=""([^""]+)""")]
    private static partial Regex State();

    /// <summary>Clips of an animator, and views within a view.</summary>
    [GeneratedRegex(@"\b(?:clips|view)=""([^""]+)""")]
    private static partial Regex Part();
}
