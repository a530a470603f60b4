using Quorvel;

/// <summary>Mails came, went or changed: lists load anew.</summary>
public sealed class RefreshMailListEvent : TamberGameEvent;
