using Quorvel;

/// <summary>The story may go on behind or after a clip.</summary>
public sealed class CGEndEvent : TamberGameEvent;

/// <summary>An option of a choice was picked.</summary>
public sealed class OptionButtonClickEvent : TamberGameEvent
{
    public int OptionIndex = -1;
}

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

/// <summary>The views of the chapter's end open: this is no reading time any more.</summary>
public sealed class StopReadingTimerEvent : TamberGameEvent;

/// <summary>The reward of a purchase has been shown. Choices that wait for it go on.</summary>
public sealed class StoryPaymentSuccessEvent : TamberGameEvent;

/// <summary>The reader left an offer without buying.</summary>
public sealed class StoryPaymentCloseEvent : TamberGameEvent;

/// <summary>The reader paid money for a choice.</summary>
public sealed class ChoicePaymentEvent(double payCount) : TamberGameEvent
{
    /// <summary>In units of the currency.</summary>
    public readonly double PayCount = payCount;
}

/// <summary>A tap took the story on.</summary>
public sealed class ClickScreenEvent : TamberGameEvent;

public sealed class ClickItemChoiceConfirmEvent : TamberGameEvent;

public sealed class OpenItemDisplayViewEvent : TamberGameEvent;

public sealed class CloseItemDisplayViewEvent : TamberGameEvent;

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
