namespace Quorvel;

/// <summary>The way to the game server. Until it is connected every call ends with "no connection".</summary>
public sealed class RequestManager : Singleton<RequestManager>
{
    /// <summary>The session was lost and the player is being asked to log in again: the screen must stay free for that.</summary>
    public static bool InSessionFailedProcessing { get; private set; }
}
