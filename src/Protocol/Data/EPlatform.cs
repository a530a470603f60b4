namespace Server.Models.Data;

public enum EPlatform
{
    Editor,
    Android,
    iOS,
    WebGL,
    FireOS,
}
