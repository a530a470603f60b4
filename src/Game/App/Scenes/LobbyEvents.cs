namespace Quorvel;

/// <summary>The lobby's views are loaded, or the recommended-reading popup was closed: the lobby's popups may come.</summary>
public sealed class ReturnMainViewEvent : TamberGameEvent;

/// <summary>The player is on the way straight into a story, past the lobby.</summary>
public sealed class DirectEnterStoryViewEvent : TamberGameEvent;

/// <summary>A new day has begun and the player's data has been moved to it.</summary>
public sealed class NewDayEvent : TamberGameEvent;

/// <summary>The story scene has ended its loading.</summary>
public sealed class InStoryEvent : TamberGameEvent;

/// <summary>The activities looked at the theme anew: views whose template folder changed reload.</summary>
public sealed class RefreshUIStyleThemeEvent : TamberGameEvent;
