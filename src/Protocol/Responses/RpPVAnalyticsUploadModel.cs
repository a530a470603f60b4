using Server.Models.Data;

namespace Server.Models.Response;

[WireRecord]
public sealed class RpPVAnalyticsUploadModel : ResponseModelBase
{
    public PVAnalyticsModel? PVModel;
}
