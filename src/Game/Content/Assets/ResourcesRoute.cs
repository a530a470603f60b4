namespace Quorvel.Config;

/// <summary>Where assets stand.</summary>
public static class ResourcesRoute
{
    public static string StoryConfig(string storyCode) => $"Stories/StoryConfig/{storyCode}.config";
}
