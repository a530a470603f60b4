using Quorvel;

/// <summary>How far the download of a story has come, in megabytes.</summary>
public sealed class SceneLoadingProcessUpdateEvent(float process, float total) : TamberGameEvent
{
    public float Process = process;
    public float Total = total;
}

/// <summary>The story that is being opened doesn't exist yet, or does now.</summary>
public sealed class StoryIsMadeEvent(bool isReady) : TamberGameEvent
{
    public bool IsReady = isReady;
}

/// <summary>How far the download at the start of the program has come, in megabytes.</summary>
public sealed class LoadingSceneProcessUpdateEvent(float process, float total) : TamberGameEvent
{
    public float Process = process;
    public float Total = total;
}

namespace Quorvel.UI
{
    /// <summary>The loading screen of a story has come up.</summary>
    public sealed class OnSceneLoadingEvent : TamberGameEvent;
}
