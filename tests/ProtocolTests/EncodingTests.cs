using MessagePack;
using Server.Models;
using Server.Models.Data;

namespace Fablet.ProtocolTests;

public sealed class EncodingTests
{
    public EncodingTests() => MessagePackInitialize.Initialize();

    [Fact]
    public void RecordsAndUnionsHaveTheBytesThatPeersExpect()
    {
        Assert.Equal("83A74469616D6F6E6405A4436F696E00A65469636B6574CCC8", Hex(new Purse { Diamond = 5, Ticket = 200 }));
        Assert.Equal("84A74469616D6F6E6405A4436F696E00A65469636B657407A44E6F7465A26869", Hex(new Purse { Diamond = 5, Note = "hi" }));
        Assert.Equal("92D20000000B80", Hex<Message>(new Farewell()));
        Assert.IsType<Farewell>(Read<Message>("920B80"));
        // Fifteen members, as ever, until something is laid aside.
        Assert.StartsWith("8F", Hex(new EventModule { EarlierRounds = new() }));
        Assert.StartsWith("DE0010", Hex(new EventModule { EarlierRounds = new() { PuzzleCoins = { ["mail"] = new() } } }));
        Assert.Equal("92D20000000281A4546578 74A26869".Replace(" ", ""), Hex<Message>(new Greeting { Text = "hi" }));
    }

    [Fact]
    public void ReadersForgiveWhatSendersLeaveOutOrAdd()
    {
        Assert.Equal(7, Read<Purse>("80")!.Ticket);
        Assert.Null(Read<Purse>("C0"));
        // An unknown member with a nested map, a nil key, one member twice.
        var purse = Read<Purse>("84A15881A15901C001A4436F696E01A4436F696E02")!;
        Assert.Equal((2, 7), (purse.Coin, purse.Ticket));
        Assert.Null(Read<Message>("9263A3616263"));
        Assert.NotNull(Read<Farewell>("A3616263"));
    }

    [Theory]
    [InlineData("81A4436F696EC0")] // nil for a number
    [InlineData("81A4436F696ECE80000000")] // too large
    [InlineData("90")] // an array for a record
    [InlineData("83A4436F696E01")] // ends too early
    public void DamagedInputFailsInOneWay(string bytes) => Assert.Throws<MessagePackSerializationException>(() => Read<Purse>(bytes));

    [Fact]
    public void AUnionOfAnotherLengthNamesItsType()
    {
        var failure = Assert.Throws<MessagePackSerializationException>(() => Read<Message>("93020102"));
        Assert.Contains($"Invalid Union data was detected. Type:global::{typeof(Message).FullName}", failure.ToString());
    }

    private static string Hex<T>(T value) => Convert.ToHexString(MessagePackSerializer.Serialize(value));

    private static T? Read<T>(string bytes) => MessagePackSerializer.Deserialize<T?>(Convert.FromHexString(bytes));

    [WireRecord]
    public sealed class Purse
    {
        public int Diamond;
        public int Coin;
        public int Ticket = 7;
        [OffWire] public int Shown;
        [OnlyIfSet] public string? Note;
    }

    [WireUnion(2, typeof(Greeting))]
    [WireUnion(11, typeof(Farewell))]
    public abstract class Message;

    [WireRecord]
    public sealed class Greeting : Message
    {
        public string? Text;
    }

    [WireRecord]
    public sealed class Farewell : Message;
}
