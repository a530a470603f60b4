namespace Quorvel.UI;

/// <summary>A day of the calendar was taken.</summary>
public sealed class CalendarRewardCollectEvent : TamberGameEvent;

/// <summary>Today's gift has shown: a missed day can be made up for.</summary>
public sealed class RefreshRecoverViewEvent : TamberGameEvent;
