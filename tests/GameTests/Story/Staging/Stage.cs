using System.Numerics;
using Fablet.Engine;
using Quorvel;
using Quorvel.Config;
using Quorvel.Scene;
using Quorvel.UserData;
using Server.Models.Data;
using SkiaSharp;

namespace Fablet.GameTests;

/// <summary>The stage of a story with small figures: Anna, who has all there is to put on, and whoever else is asked for.</summary>
internal sealed class Stage : IDisposable
{
    public Stage()
    {
        ResourcesAsset.Source = Find;
        Assets["Stories/CharacterTemplate"] = FigureTemplate();
        Assets["Settings/GlobalSettings"] = new GlobalSettings { screenSize = 16.8f, screenHeight = 20.48f, characterDisplayOffsetY = -1, emotionSwitchDuration = 0.2f };
        Assets["Settings/ShotSizeSettings"] = new ShotSizeSettings { ModelZoomFullStandingPosCoefficient = 0.5f };
        Assets["Settings/CharacterDialogSettings"] = new CharacterDialogSettings
        {
            SwitchCharMoveInDelay = 0.1f,
            MoveInData = { Duration = 0.4f, Distance = 5 },
            MoveOutData = { Duration = 0.2f, Distance = 4 },
            CameraMoveLeftToCenterDuration = 0.5f,
        };
        MakeScene();
        var director = StoryDirector.Instance;
        (director.StoryCode, director.ChapterIndex, director.StoryConfig) = ("D001", 1, Config);
        PlayerDataManager.Instance.Init(new PlayerModel());
        director.SDM.InitCurStoryChapter("D001", 1);
        Context = Display.Object.Add<CharacterDisplayContextDefault>();
        Characters.OnInstantEnterContext(Context, new LineDialogue());
        Cameras.Init();
    }

    public GameWorld World { get; } = new();

    public Dictionary<string, EngineObject> Assets { get; } = [];

    public StoryConfig Config { get; } = new();

    public CharacterDisplayContextDefault Context { get; }

    public StoryDisplayManager Display => StoryDisplayManager.Instance;

    public CharacterDisplayManager Characters => Display.CharManager;

    public CameraManager Cameras => Display.CamManager;

    /// <summary>A statement as scripts have it.</summary>
    public static T Line<T>(string text) where T : LineComponent =>
        ((LineGroup)ANTLRManager.GetParsedRoot($"*Start\n{text}\n*Finish").LineChildren[0]).LineChildren.OfType<T>().Single();

    /// <summary>Stages a dialogue line; the clock stands.</summary>
    public void Say(string line) => Characters.DOInitDialogue(Line<LineDialogue>(line), Cameras.CurrentCharacterModelZoom);

    public CharacterBase Figure(string name) => Characters.CharacterStorage.GetCharacterByAppearanceName(name, initIfNotExists: true)!;

    /// <summary>The pieces that show, from back to front.</summary>
    public string Pieces(string name)
    {
        World.Host.Step();
        return string.Join(' ', Figure(name).Object.GetAllInChildren<SpriteRenderer>().OrderByDescending(static piece => piece.Object.WorldZ).Select(static piece => piece.Name));
    }

    public void Dispose() => World.Dispose();

    private static SceneObject FigureTemplate()
    {
        var template = SceneObject.NewTemplate("CharacterTemplate");
        FieldPlan.Of(typeof(CharacterStatic)).Find("group")!.Set(template.Add<CharacterStatic>(), template.Add<SortingGroup>());
        return template;
    }

    private static void MakeScene()
    {
        var template = SceneObject.NewTemplate("StoryScene");
        var plan = FieldPlan.Of(typeof(StoryScene));
        var scene = template.Add<StoryScene>();
        plan.Find("characterParentNormal")!.Set(scene, new SceneObject("Characters", template));
        plan.Find("sceneCamera")!.Set(scene, new SceneObject("SceneCamera", template).Add<Camera>());
        plan.Find("characterCamera")!.Set(scene, new SceneObject("CharacterCamera", template).Add<Camera>());
        template.Instantiate();
    }

    private EngineObject? Find(Type type, string path)
    {
        if (Assets.TryGetValue(path, out var known))
            return known;
        if (type == typeof(StoryConfig))
            return Config;
        if (type == typeof(Sprite))
            return Assets[path] = new Sprite(new Texture(SKImage.FromBitmap(new SKBitmap(4, 4)))) { Name = path };
        return type == typeof(CharacterComponents) && !path.Contains("Nobody") ? Assets[path] = Catalogue() : null;
    }

    private static CharacterComponents Catalogue()
    {
        string[] pieces = ["W_body_default", "W_body_arms", "B_body_default", "B_body_arms", "dress_red", "coat_red", "W_face_default", "W_face_smile", "B_face_default", "hair_short", "hair_long", "acc_ear_gold", "acc_earring_tin"];
        return new CharacterComponents
        {
            atlasName = "TA_figure",
            spriteNames = [.. pieces],
            localPositions = [.. pieces.Select(static _ => Vector3.Zero)],
            sortingOrders = [.. Enumerable.Range(0, pieces.Length)],
            raceArray = ["W", "B"],
            defaultRace = "W",
            defaultEmotion = "default",
            defaultPosture = "default",
            defaultHair = "short",
            defaultOutfit = "home",
            outfits = [new OutfitComposite { Outfit = "home", Dress = "red" }, new OutfitComposite { Outfit = "walk", Coat = "red", Posture = "arms" }],
        };
    }
}
