using Server.Models.Data;

namespace Server.Models.Response;

/// <summary>A reply that also tells what the player has by now.</summary>
public interface IBalancesReply
{
    /// <summary>Takes over what the server keeps.</summary>
    void Update(SimplePlayerModel account);
}
