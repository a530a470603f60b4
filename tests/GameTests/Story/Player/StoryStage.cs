using Fablet.Engine;
using Quorvel.Scene;
using Quorvel.UserData;
using Server.Models.Data;

namespace Fablet.GameTests;

/// <summary>A story scene with its layers, played by the real display. Templates are what the test gives.</summary>
internal sealed class StoryStage : IDisposable
{
    public StoryStage()
    {
        ResourcesAsset.Source = (_, path) => Assets.GetValueOrDefault(path);
        var world = new SceneObject("world");
        Make<StoryScene>(("sceneParent", world), ("characterParentNormal", world), ("characterParentAnimBG", world), ("storyParent", world),
            ("cgParent", world), ("sceneCamera", new SceneObject("scene camera").Add<Camera>()),
            ("characterCamera", new SceneObject("character camera").Add<Camera>()), ("frontCharacterCamera", new SceneObject("front camera").Add<Camera>()));
        var canvas = new SceneObject("canvas");
        canvas.Add<Canvas>();
        Make<UIStoryScene>([.. ((string[])["uiBottom", "uiDialogue", "uiScreenBtnParent", "uiInteractable", "uiOverlay", "uiTopMenu", "uiSideMenu"])
            .Select(name => (name, (object)new SceneObject(name, canvas)))]);
        foreach (var scene in (string[])["LoadingScene", "LobbyScene", "StoryScene"])
            Scenes.Register(scene, static () => { });
        (Director.StoryCode, Director.ChapterIndex) = ("D001", 1);
    }

    public GameWorld World { get; } = new();

    public Dictionary<string, EngineObject> Assets { get; } = [];

    public StoryDirector Director => StoryDirector.Instance;

    public StoryDisplayManager Display => StoryDisplayManager.Instance;

    public void Begin(params string[] lines) => Begin($"*Start\n{string.Join('\n', lines)}\n*Finish\n");

    /// <param name="isNew">Forgets where the reader was.</param>
    public void Begin(string script, bool isNew = true)
    {
        if (isNew)
            PlayerDataManager.Instance.Init(new PlayerModel());
        Director.SDM.InitCurStoryChapter("D001", 1);
        Director.RunChapter(script);
    }

    public void Dispose() => World.Dispose();

    public static SceneObject Template<T>(string? clips = null) where T : Component, new()
    {
        var template = SceneObject.NewTemplate(typeof(T).Name);
        template.Add<T>();
        if (clips is not null)
            template.Add<Animator>().Clips = AnimationParser.Parse(clips, "clips.xml");
        return template;
    }

    private static void Make<T>(params (string Name, object Value)[] fields) where T : Component, new()
    {
        var home = new SceneObject(typeof(T).Name, null, active: false);
        var component = home.Add<T>();
        foreach (var (name, value) in fields)
            FieldPlan.Of(typeof(T)).Find(name)?.Set(component, value);
        home.SetActive(true);
    }
}
