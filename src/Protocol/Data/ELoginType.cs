namespace Server.Models.Data;

public enum ELoginType
{
    None = -1,
    Device,
    Facebook,
    Google,
    Apple,
    Amazon,
    Email,
}
