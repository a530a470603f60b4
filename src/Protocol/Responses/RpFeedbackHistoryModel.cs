using Server.Models.Data;

namespace Server.Models.Response;

[WireRecord]
public sealed class RpFeedbackHistoryModel : ResponseModelBase
{
    public List<FeedbackModel>? FeedbackHistory;
}
