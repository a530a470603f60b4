namespace Quorvel.UI;

// The top bar hears of everything by these; nobody calls it.

/// <summary>A balance has changed: its counters read it anew.</summary>
public sealed class UpdateStatusCount(Item type) : TamberGameEvent
{
    public readonly Item Type = type;
}

/// <summary>Something won has reached its counter.</summary>
public sealed class ShowStatusFxEvent(Item type) : TamberGameEvent
{
    public readonly Item Type = type;
}

/// <summary>Something won sets off for its counter, which is in sight until it has arrived, whatever view is there.</summary>
public sealed class AwaitRewardEvent(Item type, float seconds) : TamberGameEvent
{
    public readonly Item Type = type;

    /// <summary>Of its way.</summary>
    public readonly float Seconds = seconds;
}

/// <summary>The wait for the next ticket may show again.</summary>
public sealed class ShowCountDownEvent(Item type) : TamberGameEvent
{
    public readonly Item Type = type;
}

public sealed class HideCountDownEvent(Item type) : TamberGameEvent
{
    public readonly Item Type = type;
}

public sealed class ShowTopBarEvent : TamberGameEvent;

public sealed class HideTopBarEvent(bool isInStoryLauncher = false) : TamberGameEvent
{
    public readonly bool IsInStoryLauncher = isInStoryLauncher;
}

public sealed class ShowLogoEvent : TamberGameEvent;

public sealed class HideLogoEvent : TamberGameEvent;

public sealed class ShowStatusEvent : TamberGameEvent;

public sealed class HideStatusEvent : TamberGameEvent;

/// <summary>The counters of a kind are there at all.</summary>
public sealed class ActiveStateTypeEvent(Item type) : TamberGameEvent
{
    public readonly Item Type = type;
}

public sealed class DisactiveStateTypeEvent(Item type) : TamberGameEvent
{
    public readonly Item Type = type;
}

public sealed class ActiveLogoEvent : TamberGameEvent;

public sealed class DisactiveLogoEvent : TamberGameEvent;

/// <summary>The coin exchange lies over the store or the tasks: they hide their close buttons.</summary>
public sealed class HideCloseBtnEvent : TamberGameEvent;

public sealed class ShowCloseBtnEvent : TamberGameEvent;
