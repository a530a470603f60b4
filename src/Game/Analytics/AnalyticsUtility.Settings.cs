// What players do on the settings pages.
public static partial class AnalyticsUtility
{
    public static void GiftCodeConfirm(string redemptionCode) { }

    /// <param name="failedReason">1 no connection, 2 unknown code, 3 too late, 4 used already, 5 anything else, 6 all gifts taken.</param>
    public static void GiftCodeVerify(string redemptionCode, string? redemptionType, bool isSuccess, int failedReason) { }
}
