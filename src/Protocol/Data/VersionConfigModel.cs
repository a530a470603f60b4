/*
 * Carries config entries for a version; Config starts empty, while SubConfigs, which nests this
 * same type, starts null.
 */
namespace Server.Models;

[WireRecord]
public sealed class VersionConfigModel
{
    public string? Version;
    public ConfigType Type;
    public List<ConfigBase?> Config = [];
    public long StartTime;
    public long ExpiredTime;
    public int Weight;
    public List<VersionConfigModel>? SubConfigs;
}

public enum ConfigType
{
    NewRecommend = 1,
}
