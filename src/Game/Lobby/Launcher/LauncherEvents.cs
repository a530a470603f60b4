namespace Quorvel.UI;

/// <summary>The player's place in the story may have changed.</summary>
public sealed class RefreshStoryLauncherViewEvent : TamberGameEvent;

/// <summary>The upper corner of a story's page is free again.</summary>
public sealed class ShowLauncherTopRightBarEvent : TamberGameEvent;

/// <summary>Something else takes the upper corner of a story's page.</summary>
public sealed class HideLauncherTopRightBarEvent : TamberGameEvent;

public sealed class UpdateStoryLaunchCommentEvent : TamberGameEvent;

/// <summary>The story's page turns to another story.</summary>
public sealed class JumpStoryLauncherViewEvent(string code) : TamberGameEvent
{
    public readonly string Code = code;
}

public sealed class CloseSearchBookEvent : TamberGameEvent;
