using Quorvel;

/// <summary>The story may go on behind or after a clip.</summary>
public sealed class CGEndEvent : TamberGameEvent;

/// <summary>The reader has taken one of the looks on offer.</summary>
public sealed class ConfirmAppearanceChoiceEvent(int index) : TamberGameEvent
{
    public readonly int _curIndex = index;
}

public sealed class AutoPlaySwitchEvent(bool isAutoPlay) : TamberGameEvent
{
    public readonly bool isAutoPlay = isAutoPlay;
}

public sealed class VideoCallChangeUnknownEvent(bool unknown) : TamberGameEvent
{
    public readonly bool _unknown = unknown;
}

public sealed class VideoCallChangeCustomEvent(bool custom) : TamberGameEvent
{
    public readonly bool _custom = custom;
}
