namespace Server.Models;

[WireUnion(0, typeof(NewRecommendConfig))]
public abstract class ConfigBase
{
    public string? Code;
}
