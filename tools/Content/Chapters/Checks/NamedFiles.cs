using Quorvel.Config;

namespace Fablet.Content;

/// <summary>What statements show by the name of a file: places, effects, clips, things, pictures of a telephone.</summary>
internal sealed class NamedFiles(StoryFiles files) : IChapterCheck
{
    /// <summary>Which statements name it, by which parameter (none: by their first word), the path that it means, and how its source goes on.</summary>
    private static readonly (string[] Statements, string Parameter, Func<string, string, string> PathOf, string Ending)[] Kinds =
    [
        (["*AddEffect", "*RemoveEffect"], "", EffectPath, ".xml"),
        (["*ChangeFxAnim"], "Effect", EffectPath, ".xml"),
        (["*PlayCG"], "", ResourcesRoute.StoryCG, ".xml"),
        (["*AddAnim"], "File", ResourcesRoute.AnimBackground, ".xml"),
        (["*AddTV", "*ChangeTVScene", "*ChangeSceneAnim"], "Scene", ResourcesRoute.StoryScene, ".xml"),
        (["#VideoCallTop", "#VideoCallButtom"], "", ResourcesRoute.StoryScene, ".xml"),
        (["*SendPicture", "*SendVideo"], "File", ResourcesRoute.ChatImage, ".xml"),
        (["*AddTweet"], "Picture", ResourcesRoute.ChatImage, ".xml"),
        (["*AddTweet"], "Video", ResourcesRoute.ChatImage, ".xml"),
        (["*StartChoice", "*StartChoices"], "File", ResourcesRoute.StoryItems, ".svg"),
        ([Statement.Option], "ItemFile", ResourcesRoute.StoryItems, ".svg"),
        (["#DisplayModule"], "File", ResourcesRoute.ComponentDisplayDisplayModule, ".xml"),
        (["#OperationModule"], "Type", static (_, name) => ResourcesRoute.ComponentDisplayOperationModule("Modern", name), ".xml"),
        (["*AddAttribute", "*SubAttribute"], "ShowIcon", static (_, name) => ResourcesRoute.AttributeIcon(name, "Common"), ".ref"),
        (["*OpenPoster"], "", static (code, name) => ResourcesRoute.CharPoster(code, $"{code}_{name}"), "_W.svg"),
    ];

    public static string EffectPath(string code, string name)
    {
        var effect = new LineEffect();
        effect.SetName(name);
        return effect.AssetPath(code);
    }

    public IEnumerable<ScriptFault> Check(Statement statement) =>
        from kind in Kinds
        where kind.Statements.Contains(statement.Command)
        // Of a poster the grammar takes both words for a name.
        let name = kind.Parameter == "" ? statement.Words.FirstOrDefault()?.Split(' ').First() : statement[kind.Parameter]
        where name is not null
        let path = kind.PathOf(files.Code, name.Text)
        where !files.HasAnyOf(path)
        select name.Fault($"There is no {path}{kind.Ending}.");
}
