using Tamberly.Beaconry.ServerClient;

namespace Fablet.PushTests.Json;

public class PushJsonTests
{
    [Theory]
    [InlineData("")]
    [InlineData("{\"a\":1,}")]
    [InlineData("{\"a\":1,\"a\":2}")]
    [InlineData("{\"a\":1,\"\\u0061\":2}")]
    [InlineData("[1] x")]
    [InlineData("[1] // x")]
    [InlineData("\uFEFF1")]
    [InlineData("01")]
    [InlineData("1e400")]
    [InlineData("\"\\ud800\"")]
    [InlineData("\"\\udc00\"")]
    [InlineData("\"\\ud800\\u0041\"")]
    public void WhatIsNotQuiteJsonIsRefused(string json) => Assert.Throws<FormatException>(() => PushJson.Parse(json));

    [Fact]
    public void LimitsHoldToTheLastValue()
    {
        static string Nested(int count) => new string('[', count) + new string(']', count);
        static string Values(int count) => "[" + string.Join(',', Enumerable.Repeat("1", count - 1)) + "]";

        PushJson.Parse(Nested(65));
        Assert.Throws<FormatException>(() => PushJson.Parse(Nested(66)));
        PushJson.Parse(Values(PushJson.MaximumNodes));
        Assert.Throws<FormatException>(() => PushJson.Parse(Values(PushJson.MaximumNodes + 1)));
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
