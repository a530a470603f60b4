namespace Fablet.LocalServer;

/// <summary>Who sent a call.</summary>
/// <param name="Player">0 before the login.</param>
/// <param name="Device">Empty when the sender has no id.</param>
internal readonly record struct Caller(int Player, string Device);
