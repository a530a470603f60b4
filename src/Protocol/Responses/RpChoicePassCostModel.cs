using Server.Models.Data;

namespace Server.Models.Response;

[WireRecord]
public sealed class RpChoicePassCostModel : ResponseModelBase, IBalancesReply
{
    public AssetModule? AssetModule;
    public string? StoryCode;
    public int ChapterIndex;
    public string? Extra;
    public uint ScriptVersion;

    void IBalancesReply.Update(SimplePlayerModel account) => AssetModule = account.AssetModule;
}
