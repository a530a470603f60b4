using Quorvel;
using Quorvel.Config;

/// <summary>The story may go on behind or after a clip.</summary>
public sealed class CGEndEvent : TamberGameEvent;

/// <summary>The reader has taken one of the looks on offer.</summary>
public sealed class ConfirmAppearanceChoiceEvent(int index) : TamberGameEvent
{
    public readonly int _curIndex = index;
}

/// <summary>The menus of the story screen make room.</summary>
public sealed class HideHUDMenuEvent : TamberGameEvent;

public sealed class ShowHUDMenuEvent : TamberGameEvent;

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

/// <summary>The reader has an item of this kind: its menu entry may appear.</summary>
public sealed class TryAddStoryBottomMenuEvent(StoryBottomMenuItem menuItem) : TamberGameEvent
{
    public readonly StoryBottomMenuItem _MenuItem = menuItem;
}
