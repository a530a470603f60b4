namespace Quorvel.Scene;

/// <summary>What the director needs of a scene.</summary>
public interface IOrvaneScene
{
    Camera? MainCamera { get; }

    ESceneType SceneType { get; }

    void OnEnter();

    void OnExit();
}

/// <summary>The window got or lost the keyboard.</summary>
public sealed class ApplicationFocusEvent(bool isFocus) : TamberGameEvent
{
    public readonly bool isFocus = isFocus;
}

/// <summary>The window was minimised or came back.</summary>
public sealed class ApplicationPauseEvent(bool isPause) : TamberGameEvent
{
    public readonly bool isPause = isPause;
}
