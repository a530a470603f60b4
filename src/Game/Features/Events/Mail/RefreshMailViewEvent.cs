namespace Quorvel.UI;

/// <summary>A mail was read, collected or deleted.</summary>
public sealed class RefreshMailViewEvent : TamberGameEvent;
