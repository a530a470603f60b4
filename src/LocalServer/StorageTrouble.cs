namespace Fablet.LocalServer;

/// <summary>What keeps the game server from its own files.</summary>
public enum StorageTrouble
{
    None,

    /// <summary>The disk has no room left.</summary>
    Full,

    /// <summary>They may not be opened or written.</summary>
    Closed,
}
