/// <summary>Where a purchase began. Reported by name.</summary>
public enum PayOrigin
{
    Lobby_Store,
    Lobby_Other,
    Story_Payment,
    Story_Store,
    Story_Detail,
}
