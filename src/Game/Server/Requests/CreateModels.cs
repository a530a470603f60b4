using Quorvel.CoreUtil;

namespace Quorvel;

/// <summary>Makes records of the player's document.</summary>
public static class CreateModels
{
    /// <param name="time">In ticks of the local time; below 1 for now.</param>
    /// <param name="extra">Kept, not copied.</param>
    public static IAPData CreateIAPData(string orderID, string id, IAPState state, long time, Dictionary<string, string>? extra) => new()
    {
        OrderID = orderID,
        ProductId = id,
        Status = state,
        UpdateTime = time < 1 ? TimeUtil.Now.Ticks : time,
        Tokens = extra ?? [],
    };

    public static AttributeData CreateAttributeData(AttributeData data) => new(data);

    /// <summary>Without the held item, which stays in its chapter.</summary>
    public static CurClosetData CreateCurClosetData(CurClosetData data) => ChapterClosetLogic.Clone(data);
}
