namespace Quorvel.UI;

/// <summary>Asks for another page of the lobby. The lobby answers a request with the change itself.</summary>
/// <param name="trySwitch">Only a request so far.</param>
public sealed class SwitchToPageEvent(int pageIndex, bool trySwitch = true, string extra = "") : TamberGameEvent
{
    public readonly bool trySwitch = trySwitch;
    public readonly int pageIndex = pageIndex;
    public readonly string extra = extra;
}

/// <summary>Back from a page that covered the lobby.</summary>
public sealed class BackToMainEvent : TamberGameEvent;

/// <summary>A page is going to cover the lobby.</summary>
/// <param name="bMainOut">The lobby slides out for it.</param>
public sealed class OpenSubViewEvent(bool bMainOut) : TamberGameEvent
{
    public readonly bool _bMainOut = bMainOut;
}

public sealed class CloseAllOverlayViews : TamberGameEvent;

/// <summary>A story is being entered: no more taps on the Discover page.</summary>
public sealed class OpenDiscoverViewMask : TamberGameEvent;

public sealed class RefreshTopBlurStatusEvent : TamberGameEvent
{
    public float scrollOffset;
}

/// <summary>The library shows the stories of this tag.</summary>
public sealed class CategorySwitchToTagEvent(string tag) : TamberGameEvent
{
    public readonly string Tag = tag;
}

public sealed class SwitchToLibraryEvent : TamberGameEvent;

public sealed class OpenVIPIntroductionEvent : TamberGameEvent;

/// <summary>Which stories the lobby lists, or how far the player is in one, may have changed. All of its pages hear it.</summary>
public sealed class RefreshDiscoverPageViewEvent : TamberGameEvent;

public sealed class RefreshPageMeEvent : TamberGameEvent;

public sealed class ShowLobbyRightBarEvent : TamberGameEvent;

public sealed class HideLobbyRightBarEvent : TamberGameEvent;

/// <summary>The offers at the lobby's edge may have changed.</summary>
public sealed class RefreshRightBarEvent : TamberGameEvent;
