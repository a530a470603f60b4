/*
 * Checks how a push message and the JSON envelope in its bcn_payload entry become one normalized
 * payload. The first test passes messages to TryNormalize, which either merges both sources into a
 * delivery id, title and data or refuses the message as a whole. The nesting test goes straight to
 * the JSON parser, and the last one derives event ids from normalized messages.
 */
using Tamberly.Beaconry.FirebaseOrvane;

namespace Fablet.PushTests.Messaging;

public class PayloadTests
{
    /// <summary>
    /// The second value is the expected id, title and sorted data joined by bars; null means that
    /// the message must be refused.
    /// </summary>
    [Theory]
    [InlineData("""{"deliveryId":"d","title":"T","data":{"a":"1"},"other":[1,2.5,true]}""", "d|T|a=1 b=2")]
    [InlineData("""{"deliveryId":" ","providerId":7}""", "fallback|title|b=2")]
    [InlineData(null, "fallback|title|b=2")]
    [InlineData("""{"data":{"b":"own"}}""", "fallback|title|b=2")] // a plain pair goes before the envelope's
    [InlineData("""{"title":"\u00e9"}""", "fallback|é|b=2")]
    [InlineData("""{"data":null}""", null)]
    [InlineData("""{"data":{"a":1}}""", null)]
    [InlineData("""{"title":1}""", null)]
    [InlineData("""{"providerId":"FCM"}""", null)]
    [InlineData("""{"a":1,}""", null)]
    [InlineData("""{"a":1} x""", null)]
    [InlineData("""{"a":1,"a":2}""", null)]
    [InlineData("""{"a":01}""", null)]
    [InlineData("""{"a":1e400}""", null)]
    [InlineData("{\"a\":\"\t\"}", null)]
    public void AMessageIsReadWholeOrRefused(string? envelope, string? read)
    {
        // The fallback id counts when the envelope has none or a blank one. No expected result
        // shows bcn_new, so that key has to be kept out of the normalized data.
        var data = new Dictionary<string, string> { ["b"] = "2", ["bcn_delivery_id"] = "fallback", ["bcn_new"] = "x" };
        if (envelope is not null)
            data["bcn_payload"] = envelope;
        var message = new FirebaseOrvaneMessage("m", "title", null, data, false, false);
        var isRead = FirebaseOrvanePayload.TryNormalize(message, out var normalized);
        Assert.Equal(read is not null, isRead);
        if (isRead)
            Assert.Equal(read, $"{normalized!.DeliveryId}|{normalized.Title}|{string.Join(' ', normalized.Data.OrderBy(one => one.Key).Select(one => $"{one.Key}={one.Value}"))}");
    }

    /// <summary>
    /// The innermost {} counts too: depth 3 gives {"a":{"a":{}}}.
    /// </summary>
    [Theory]
    [InlineData(34, true)]
    [InlineData(35, false)]
    public void NestingHasAnEnd(int depth, bool isRead) => Assert.Equal(
        isRead,
        FirebaseOrvaneJson.TryParseObject(string.Concat(Enumerable.Repeat("{\"a\":", depth - 1)) + "{}" + new string('}', depth - 1), out _));

    [Fact]
    public void TheSameDeliveryIsTheSameEvent()
    {
        string Id(bool opened, string messageId)
        {
            var message = new FirebaseOrvaneMessage(messageId, null, null, new Dictionary<string, string> { ["bcn_delivery_id"] = "d" }, opened, false);
            Assert.True(FirebaseOrvanePayload.TryNormalize(message, out var normalized));
            return FirebaseOrvanePayload.EventId(message, normalized);
        }

        // Another message id with the same delivery id gives the same event, while opening the
        // message is an event of its own.
        Assert.Equal(Id(false, "1"), Id(false, "2"));
        Assert.NotEqual(Id(false, "1"), Id(true, "1"));
    }
}
