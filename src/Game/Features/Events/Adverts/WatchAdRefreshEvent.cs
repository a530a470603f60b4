namespace Quorvel.UI;

/// <summary>There may be an advert to watch now, or none any more.</summary>
public sealed class WatchAdRefreshEvent : TamberGameEvent;
