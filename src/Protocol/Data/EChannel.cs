namespace Server.Models.Data;

/// <summary>Where the game was got from.</summary>
public enum EChannel
{
    Editor,
    GooglePlay,
    AppStore,
    WebGL,
    AmazonAppStore,
}
