namespace Server.Models.Data;

/// <summary>How often and by whom a gift code can be redeemed.</summary>
public enum ERedemptionCodeSharingMode
{
    None,
    AnySingleUser,
    Shared,
    AnySingleDeviceOrUser,
    SharedWithTimes,
    SpecifiedUsers,
}
