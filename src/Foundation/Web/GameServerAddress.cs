namespace Quorvel;

/// <summary>Where a run's first call goes; later ones go where that server says.</summary>
public static class GameServerAddress
{
    /// <summary>The server that runs alone on this machine.</summary>
    public const string Usual = "http://127.0.0.1:5080";

    /// <summary>Nobody answers there.</summary>
    public const string Nowhere = "http://127.0.0.1:1";

    /// <summary>Null while the game's own server starts: the first call waits for it.</summary>
    public static string? Current { get; set; } = Usual;

    /// <summary>
    /// A server that runs alone, for many games: no store sells there, no provider's account is known, and no mail arrives. All three stand on
    /// the player's own machine, beside the game's own server.
    /// </summary>
    public static bool IsShared { get; set; }

    /// <summary>Says what keeps the game's own server from its files, as text ids of a notice. Null when nothing does, and for other servers.</summary>
    public static Func<(string Content, string Title)?>? FindTrouble { get; set; }

    /// <summary>Then the server can be reached without any network.</summary>
    public static bool IsOnThisMachine => Current is null || (Uri.TryCreate(Current, UriKind.Absolute, out var address) && address.IsLoopback);
}
