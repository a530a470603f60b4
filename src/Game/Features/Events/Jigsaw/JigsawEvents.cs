namespace Quorvel.UI;

/// <summary>All pieces of a picture are in their places.</summary>
public sealed class JigsawPuzzlePictureFinish(string curPuzzleName) : TamberGameEvent
{
    public readonly string CurPuzzleName = curPuzzleName;

    /// <summary>Somebody celebrates it, and frees the screen afterwards.</summary>
    public bool IsCelebrated { get; set; }
}

/// <summary>The light over a finished picture has gone.</summary>
public sealed class FinishLightEffectComplete : TamberGameEvent;

/// <summary>Nothing can be played just now.</summary>
public sealed class JigsawPuzzleButtonHide : TamberGameEvent;

/// <summary>A picture may have been unlocked.</summary>
public sealed class PictureLockStateChange : TamberGameEvent;

public sealed class PictureClickEvent(UIMainPuzzleCell picture) : TamberGameEvent
{
    public readonly UIMainPuzzleCell Picture = picture;
}

/// <summary>Only one preview of a gift or the explanation is open at a time, and a press anywhere closes it.</summary>
public sealed class ClosePuzzleRewardPopFrame : TamberGameEvent;

/// <summary>A piece has left those that wait.</summary>
public sealed class PuzzleOutFrameEvent(int siblingIndex) : TamberGameEvent
{
    public readonly int SiblingIndex = siblingIndex;
}

/// <summary>A piece is back among those that wait.</summary>
public sealed class PuzzleInFrameEvent(int siblingIndex) : TamberGameEvent
{
    public readonly int SiblingIndex = siblingIndex;
}
