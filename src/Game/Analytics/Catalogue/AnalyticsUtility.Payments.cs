/*
 * Builds and sends the purchase events: channel and server verification, payments, deferred
 * payments, offers, iOS receipt refreshes and the WC order steps. A method starts its fields from
 * Common, which is refreshed as it is read, adds its own values and hands the result to Send. The
 * slots str0, int0 and so on have no fixed meaning across events; str0 is an order in some and a
 * product in others. PayRecharge and PayRechargeSubscription send the same event, and only the
 * subscription form fills int2. Outside a story, PayRecharge passes a null story on as null and
 * turns an empty one into "Default".
 */
using static Quorvel.Analytics.EField;

namespace Quorvel.Analytics;

// What players buy.
public static partial class AnalyticsUtility
{
    /// <summary>
    /// Both limits count UTF-16 characters. The first leaves out the three dots added after a cut,
    /// so the longest fail message sent has 803 characters; an exception text is cut without dots.
    /// </summary>
    private const int LongestFailMessage = 800, LongestException = 128;
    /// <summary>
    /// Compared with ==, so case counts: "sandbox" would set int3 to false in both recharge
    /// methods.
    /// </summary>
    private const string Sandbox = "Sandbox";

    /// <summary>
    /// Uses the same str0 and str1 as ChannelVerifyResult, so that a start can be matched with its
    /// result by order and product.
    /// </summary>
    public static void StartChannelVerify(string orderID, string productId) => Send(EEvent.StartChannelVerify, new(Common)
    {
        { str0, orderID },
        { str1, productId },
    });

    /// <summary>
    /// A null message makes the length test false and falls through to Or, which sends "No Fail
    /// Message" for null and empty alike, even when verifyResult is true. 800 characters go whole;
    /// 801 become the first 800 plus "...".
    /// </summary>
    public static void ChannelVerifyResult(string orderID, string productId, bool verifyResult, int failReason, string? failMessage = "") =>
        Send(EEvent.ChannelVerifyResult, new(Common)
        {
            { str0, orderID },
            { str1, productId },
            { str2, failMessage?.Length > LongestFailMessage ? failMessage[..LongestFailMessage] + "..." : Or(failMessage, "No Fail Message") },
            { int1, verifyResult },
            { int2, failReason },
        });

    /// <summary>
    /// The order and product sit where ServerVerifyResult puts them. That result has no message
    /// slot, only the numeric reason in int2.
    /// </summary>
    public static void StartServerVerify(string orderID, string productId) => Send(EEvent.StartServerVerify, new(Common)
    {
        { str0, orderID },
        { str1, productId },
    });

    /// <param name="failReason">-1 when the order was accepted.</param>
    public static void ServerVerifyResult(string orderID, string productId, bool verifyResult, int failReason) => Send(EEvent.ServerVerifyResult, new(Common)
    {
        { str0, orderID },
        { str1, productId },
        { int1, verifyResult },
        { int2, failReason },
    });

    /// <param name="origin">Name of a <see cref="PayOrigin"/>.</param>
    /// <param name="payMoney">Dollars.</param>
    public static void PayRecharge(string orderID, string purchaseId, string origin, string? story, bool firstPay, double payMoney, string environment) =>
        Send(EEvent.PayRecharge, new(Common)
        {
            { str0, orderID },
            { str1, purchaseId },
            { str2, origin },
            { str3, EmptyIsDefault(IsInStory ? Or(story, Director.StoryCode) : story) },
            { str4, EmptyIsDefault(IsInStory ? Director.CurChoiceID : "") },
            { int1, firstPay },
            { int3, environment == Sandbox },
            { double0, payMoney },
        });

    /// <param name="bFirst">The player's first subscription.</param>
    public static void PayRechargeSubscription(string orderID, string purchaseId, string origin, bool firstPay, double payMoney, bool bFirst, string environment) =>
        Send(EEvent.PayRecharge, new(Common)
        {
            { str0, orderID },
            { str1, purchaseId },
            { str2, origin },
            { str3, EmptyIsDefault(IsInStory ? Director.StoryCode : "") },
            { str4, EmptyIsDefault(IsInStory ? Director.CurChoiceID : "") },
            { int1, firstPay },
            { int2, bFirst },
            { int3, environment == Sandbox },
            { double0, payMoney },
        });

    /// <summary>
    /// The product is in str0 here, where the verification events have the order. A null
    /// transaction is sent as an empty text, not as "Default".
    /// </summary>
    public static void DeferredPayment(string productId, string? transactionId) => Send(EEvent.DeferredPayment, new(Common)
    {
        { str0, productId },
        { str1, transactionId ?? "" },
    });

    /// <summary>An offer is on screen.</summary>
    public static void TimeLimitPack(string productId) => Send(EEvent.TimeLimitPack, new(Common)
    {
        { str1, productId },
    });

    /// <summary>
    /// Begin, End and Exception take their fields from ReceiptRefresh, so a slot means the same in
    /// all three and they can be compared attempt by attempt.
    /// </summary>
    public static void IosReceiptRefreshBegin(
        string? productId, string? transactionId, string? receiptPayloadTruncated, DateTime? receiptCreationDateUtc, int attempt, bool containsCurrentProduct) =>
        Send(EEvent.IosReceiptRefreshBegin, ReceiptRefresh(productId, transactionId, receiptPayloadTruncated, receiptCreationDateUtc, attempt, containsCurrentProduct));

    /// <summary>
    /// Nothing is remembered from the begin event; the caller passes the values again, as they
    /// stand at the end.
    /// </summary>
    public static void IosReceiptRefreshEnd(
        string? productId, string? transactionId, string? receiptPayloadTruncated, DateTime? receiptCreationDateUtc, int attempt, bool containsCurrentProduct) =>
        Send(EEvent.IosReceiptRefreshEnd, ReceiptRefresh(productId, transactionId, receiptPayloadTruncated, receiptCreationDateUtc, attempt, containsCurrentProduct));

    /// <summary>
    /// Sends the common receipt fields plus the exception text in str4, a slot that ReceiptRefresh
    /// leaves free.
    /// </summary>
    public static void IosReceiptRefreshException(
        string? productId, string? transactionId, string? receiptPayloadTruncated, DateTime? receiptCreationDateUtc, int attempt, bool containsCurrentProduct, string? exceptionMessage)
    {
        var fields = ReceiptRefresh(productId, transactionId, receiptPayloadTruncated, receiptCreationDateUtc, attempt, containsCurrentProduct);
        // 129 characters are cut to 128. Null fails the length test and, like an empty text, ends
        // as "Default".
        fields.Add(str4, MissingIsDefault(exceptionMessage?.Length > LongestException ? exceptionMessage[..LongestException] : exceptionMessage));
        Send(EEvent.IosReceiptRefreshException, fields);
    }

    /// <summary>
    /// The price is in whole cents in int0, so 499 means 4.99 dollars, while the recharge events
    /// send dollars in double0.
    /// </summary>
    public static void WCClick(string? channelProductId, string? payOrigin, string? storyCode, int priceUsdCents, bool isStoreCommodity) => Send(EEvent.WCClick, new(Common)
    {
        { str0, MissingIsDefault(channelProductId) },
        { str1, MissingIsDefault(payOrigin) },
        { str2, MissingIsDefault(storyCode) },
        { int0, priceUsdCents },
        { int1, isStoreCommodity },
    });

    /// <summary>
    /// The order takes str0, so the product moves to str1, one slot further than in WCClick.
    /// </summary>
    public static void WCPreorderResponse(string? orderId, string? channelProductId, string? storeFrontCountry, int priceUsdCents) =>
        Send(EEvent.WCPreorderResponse, new(Common)
        {
            { str0, MissingIsDefault(orderId) },
            { str1, MissingIsDefault(channelProductId) },
            { str2, MissingIsDefault(storeFrontCountry) },
            { int0, priceUsdCents },
        });

    /// <summary>
    /// The count is sent as the caller gives it; whether it includes the order just saved depends
    /// on when the caller counts.
    /// </summary>
    public static void WCPendingOrderSaved(string? orderId, string? channelProductId, int pendingOrderCount) => Send(EEvent.WCPendingOrderSaved, new(Common)
    {
        { str0, MissingIsDefault(orderId) },
        { str1, MissingIsDefault(channelProductId) },
        { int0, pendingOrderCount },
    });

    /// <summary>
    /// Changing a slot here changes three events at once. Missing texts become "Default", and so
    /// does a null creation date, through FormatUtcSensors.
    /// </summary>
    private static EventFields ReceiptRefresh(
        string? productId, string? transactionId, string? receiptPayloadTruncated, DateTime? receiptCreationDateUtc, int attempt, bool containsCurrentProduct) => new(Common)
    {
        { str0, MissingIsDefault(productId) },
        { str1, MissingIsDefault(transactionId) },
        { str2, MissingIsDefault(receiptPayloadTruncated) },
        { str3, FormatUtcSensors(receiptCreationDateUtc) },
        { int0, attempt },
        { int1, containsCurrentProduct },
    };
}
