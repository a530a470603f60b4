using Tamberly.Beaconry.ServerClient;

namespace Fablet.PushTests.Json;

public class PushJsonTests
{
    [Theory]
    [InlineData("", "Unexpected end of JSON. Offset 0.")]
    [InlineData("{\"a\":1,}", "A JSON object property name must be a string. Offset 7.")]
    [InlineData("{a:1}", "A JSON object property name must be a string. Offset 1.")]
    [InlineData("{\"a\":1,\"a\":2}", "Duplicate JSON object property names are not allowed. Offset 10.")]
    [InlineData("{\"a\":1,\"\\u0061\":2}", "Duplicate JSON object property names are not allowed. Offset 15.")]
    [InlineData("{\"a\" 1}", "Expected ':'. Offset 5.")]
    [InlineData("{\"a\":1", "Expected ','. Offset 6.")]
    [InlineData("[1,]", "A JSON number is missing required digits. Offset 3.")]
    [InlineData("[1 2]", "Expected ','. Offset 3.")]
    [InlineData("[1] x", "Unexpected trailing JSON data. Offset 4.")]
    [InlineData("\uFEFF1", "A JSON number is missing required digits. Offset 0.")]
    [InlineData("True", "A JSON number is missing required digits. Offset 0.")]
    [InlineData("tru", "An invalid JSON literal was found. Offset 0.")]
    [InlineData("01", "JSON numbers cannot contain leading zeroes. Offset 1.")]
    [InlineData("-", "An incomplete JSON number was found. Offset 1.")]
    [InlineData("+1", "A JSON number is missing required digits. Offset 0.")]
    [InlineData("1.", "A JSON number is missing required digits. Offset 2.")]
    [InlineData("1e+", "A JSON number is missing required digits. Offset 3.")]
    [InlineData("1e400", "An invalid or out-of-range JSON number was found. Offset 5.")]
    [InlineData("\"a", "An unterminated JSON string was found. Offset 2.")]
    [InlineData("\"\\", "An incomplete JSON escape was found. Offset 2.")]
    [InlineData("\"\\x\"", "An invalid JSON escape was found. Offset 3.")]
    [InlineData("\"\\u12", "An incomplete JSON unicode escape was found. Offset 3.")]
    [InlineData("\"\\u00g0\"", "A JSON unicode escape contains a non-hex character. Offset 6.")]
    [InlineData("\"\\ud800\"", "A JSON unicode escape contains an unpaired surrogate. Offset 7.")]
    [InlineData("\"\\udc00\"", "A JSON unicode escape contains an unpaired surrogate. Offset 7.")]
    [InlineData("\"\\ud800\\u0041\"", "A JSON unicode escape contains an invalid surrogate pair. Offset 13.")]
    [InlineData("\"a\tb\"", "JSON strings cannot contain unescaped control characters. Offset 3.")]
    public void WhatIsNotQuiteJsonIsRefused(string json, string message) =>
        Assert.Equal(message, Assert.Throws<FormatException>(() => PushJson.Parse(json)).Message);

    [Fact]
    public void LimitsHoldToTheLastValue()
    {
        static string Nested(int count) => new string('[', count) + new string(']', count);
        static string Values(int count) => "[" + string.Join(',', Enumerable.Repeat("1", count - 1)) + "]";

        PushJson.Parse(Nested(65));
        Assert.StartsWith("JSON nesting exceeds", Assert.Throws<FormatException>(() => PushJson.Parse(Nested(66))).Message);
        PushJson.Parse(Values(PushJson.MaximumNodes));
        Assert.StartsWith("JSON contains too many", Assert.Throws<FormatException>(() => PushJson.Parse(Values(PushJson.MaximumNodes + 1))).Message);
        Assert.Throws<FormatException>(() => PushJson.Parse(new string(' ', PushJson.MaximumDocumentCharacters) + "1"));
        Assert.Throws<ArgumentException>(() => PushJson.Parse("\"\ud800\""));
        Assert.Equal("The JSON root must be an object.", Assert.Throws<FormatException>(() => PushJson.ParseObject("[]")).Message);
        Assert.Throws<ArgumentException>(() => PushJson.Serialize(new string('a', PushJson.MaximumDocumentCharacters - 1)));
        Assert.Throws<ArgumentException>(() => PushJson.Serialize(double.NaN));
        Assert.Throws<ArgumentException>(() => PushJson.Serialize("\udc00"));
    }

    [Fact]
    public void TheSameValueIsAlwaysTheSameText()
    {
        var value = new Dictionary<string, object?>
        {
            ["b"] = new object?[] { null, true, -7L, 1.5, 9.3m, (byte)3 },
            ["a"] = "\"\\/\u0001\u2028é\n",
            ["B"] = new Dictionary<string, string> { ["z"] = "1", ["Z"] = "2" },
            ["c"] = new DateTimeOffset(2026, 12, 23, 8, 5, 1, TimeSpan.FromHours(-3)),
            ["d"] = Guid.Parse("0f8fad5b-d9cb-469f-a165-70867728950e"),
        };
        var text = PushJson.Serialize(value);
        Assert.Equal(
            """{"B":{"Z":"2","z":"1"},"a":"\"\\/\u0001\u2028é\n","b":[null,true,-7,1.5,9.3,3],"c":"2026-12-23T08:05:01.0000000-03:00","""
            + "\"d\":\"0f8fad5b-d9cb-469f-a165-70867728950e\"}",
            text);
        Assert.Equal(text, PushJson.Serialize(PushJson.Parse(text)));
    }

    [Theory]
    [InlineData("-0", 0L)]
    [InlineData("9223372036854775807", long.MaxValue)]
    [InlineData("9223372036854775808", 9223372036854775808d)]
    [InlineData("1.0", 1d)]
    [InlineData("1e2", 100d)]
    [InlineData(" \"\\ud83d\\ude00\\u00E9\\/\" ", "😀é/")]
    public void ValuesAreReadAsWhatTheyAre(string json, object value) => Assert.Equal(value, PushJson.Parse(json));
}
