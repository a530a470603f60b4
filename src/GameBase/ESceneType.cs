namespace Quorvel.Scene;

public enum ESceneType
{
    Loading,
    Lobby,
    Story,
}
