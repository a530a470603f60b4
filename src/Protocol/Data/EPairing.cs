namespace Server.Models.Data;

/// <summary>The romance of a story, or the one that a player prefers.</summary>
public enum EPairing
{
    /// <summary>Not known yet.</summary>
    Undefined,

    /// <summary>None.</summary>
    Empty,
    FF,
    MF,
    MM,
}
