/// <summary>What players own. The numbers stand in tables and saved documents.</summary>
public enum Item
{
    Ticket = 1,
    Diamond = 2,
    Coin = 3,
    BonusPack = 4,
    JigsawCoin = 6,
    AvatarFrame = 7,
    Avatar = 8,
}
