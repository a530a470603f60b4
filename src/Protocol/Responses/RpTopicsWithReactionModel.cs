namespace Server.Models.Response;

[WireRecord]
public sealed class RpTopicsWithReactionModel : ResponseModelBase
{
    /// <summary>Story codes.</summary>
    public List<string>? Topics;
}
