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
}
