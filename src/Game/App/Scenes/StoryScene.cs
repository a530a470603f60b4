using Quorvel.Loading;
using Quorvel.UI;

namespace Quorvel.Scene;

/// <summary>The scene in which chapters are read. Its cameras and parents are there for everybody as long as it lives.</summary>
public sealed class StoryScene : BaseOrvaneScene
{
    [Field] private SceneObject? sceneParent, characterParentNormal, characterParentAnimBG, storyParent, cgParent;
    [Field] private Camera? sceneCamera, characterCamera, frontCharacterCamera;

    /// <summary>The root of the story's interface.</summary>
    private SceneObject? storyScene;

    private SceneObject? storyTopBar;

    /// <summary>Of the background and the effects on it. Null without a story scene, like the others.</summary>
    public static SceneObject? SceneParent { get; private set; }

    public static SceneObject? CharacterParentNormal { get; private set; }

    /// <summary>Of animated backgrounds.</summary>
    public static SceneObject? CharacterParentAnimBG { get; private set; }

    public static SceneObject? StoryParent { get; private set; }

    /// <summary>Of clips that fill the screen.</summary>
    public static SceneObject? CGParent { get; private set; }

    public static Camera? SceneCamera { get; private set; }

    public static Camera? CharacterCamera { get; private set; }

    /// <summary>For effects in front of the characters.</summary>
    public static Camera? FrontCharacterCamera { get; private set; }

    public override void OnEnter()
    {
        base.OnEnter();
        InitSDKOrManager();
        LoadChiefDirector();
        GameLoading.Instance.Run();
        MainCamera?.Object.SetActive(false);
        storyParent?.SetActive(true);
        PostGameLoadingEnd();
    }

    public override void OnExit()
    {
        base.OnExit();
        storyScene?.Destroy();
        storyTopBar?.Destroy();
        storyScene = storyTopBar = null;
        LobbyScene.IsFromStory = true;
        // The story's sounds go.
        AurivoxAudioManager.Instance.StopAll();
        AurivoxAudioManager.Instance.LoadBaseAssets();
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        (SceneParent, CharacterParentNormal, CharacterParentAnimBG) = (sceneParent, characterParentNormal, characterParentAnimBG);
        (StoryParent, CGParent) = (storyParent, cgParent);
        (SceneCamera, CharacterCamera, FrontCharacterCamera) = (sceneCamera, characterCamera, frontCharacterCamera);
        // The story player switches it on when the first picture stands.
        sceneCamera?.Object.SetActive(false);
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        // The next story's scene may be there already.
        if (SceneCamera != sceneCamera)
            return;
        SceneParent = CharacterParentNormal = CharacterParentAnimBG = StoryParent = CGParent = null;
        SceneCamera = CharacterCamera = FrontCharacterCamera = null;
    }

    private void PostGameLoadingEnd()
    {
        storyScene = UIChiefDirector.Instance?.LoadStoryScene();
        storyTopBar = UIChiefDirector.Instance?.LoadStoryTopBar();
        StoryDirector.Instance.InitStory();
    }
}
