namespace Quorvel.MiniGame;

/// <summary>Where games keep their templates. All answers are null when there is none.</summary>
public static class MiniGameLoader
{
    private const string MiniGameFolder = "MiniGame";

    public static SceneObject? Load(string gameType, string name, SceneObject? parent) =>
        ResourcesAssetHelper.LoadGameObject(gameType.Length == 0 ? $"{MiniGameFolder}/{name}" : $"{MiniGameFolder}/{gameType}/{name}", parent);

    public static T? Load<T>(string gameType, string name, SceneObject? parent) where T : Component => Load(gameType, name, parent)?.Get<T>();

    /// <summary>What all stories share.</summary>
    public static T? LoadCommon<T>(string gameType, string name, SceneObject? parent) where T : Component => Load<T>(gameType, "Common/" + name, parent);

    /// <summary>Of the story that is being read.</summary>
    public static T? LoadStory<T>(string name, SceneObject? parent) where T : Component =>
        Load<T>("", $"{StoryDirector.Instance.StoryCode}/{name}", parent);
}
