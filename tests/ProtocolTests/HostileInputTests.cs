using System.Buffers;
using System.Diagnostics;
using MessagePack;
using Server.Models;
using Server.Models.Data;
using Server.Models.Response;

namespace Fablet.ProtocolTests;

/// <summary>Whatever arrives, the reader gets a document or one kind of error, soon and without filling the memory.</summary>
public sealed class HostileInputTests
{
    public HostileInputTests() => MessagePackInitialize.Initialize();

    [Fact]
    public void ADocumentCutOffAnywhereIsRefused()
    {
        var document = MessagePackSerializer.Serialize(typeof(PlayerModel), Sample.Of(typeof(PlayerModel)));
        for (var length = 0; length < document.Length; length++)
            Assert.Throws<MessagePackSerializationException>(() => MessagePackSerializer.Deserialize<PlayerModel>(document.AsMemory(0, length)));
    }

    [Theory]
    [InlineData("DF7FFFFFFF")] // a record with two billion members
    [InlineData("81AB53746F7279427269656673DF7FFFFFFF")] // a map
    [InlineData("81AE5669736974656453746F72696573DD7FFFFFFF")] // a list
    [InlineData("81A94C61737453746F7279DB7FFFFFFF")] // a text
    [InlineData("81AB53746F7279427269656673DF003D0900", 8_000_000)] // a map as long as what follows, which is none
    public void AnAnnouncedLengthTakesNoMemory(string bytes, int zeros = 0)
    {
        byte[] input = [.. Convert.FromHexString(bytes), .. new byte[zeros]];
        var before = GC.GetAllocatedBytesForCurrentThread();
        Assert.Throws<MessagePackSerializationException>(() => MessagePackSerializer.Deserialize<StoryModule>(input));
        Assert.InRange(GC.GetAllocatedBytesForCurrentThread() - before, 0, 10_000_000);
    }

    [Fact]
    public void NestingEndsBeforeTheStackDoes()
    {
        // Configurations inside configurations, and the same depth under a name that nobody knows.
        byte[] inside = [0x81, 0xaa, .. "SubConfigs"u8, 0x91];
        byte[] nested = [.. Enumerable.Repeat(inside, 100_000).SelectMany(bytes => bytes), 0xc0];
        Assert.Throws<MessagePackSerializationException>(() => MessagePackSerializer.Deserialize<VersionConfigModel>(nested));
        Assert.NotNull(MessagePackSerializer.Deserialize<RpRedeemModel>((byte[])[0x81, 0xa1, (byte)'X', .. nested]));
    }

    [Fact]
    public void KeysChosenToCollideCostNoTime()
    {
        const int count = 62_000;
        var buckets = new HashSet<int>(count).Capacity;
        var buffer = new ArrayBufferWriter<byte>();
        var writer = new MessagePackWriter(buffer);
        writer.WriteMapHeader(count);
        for (var i = 0; i < count; i++)
        {
            writer.Write(unchecked(i * buckets));
            writer.Write(i);
        }
        writer.Flush();

        // Three seconds with the runtime's own table, a few milliseconds when the keys are scattered.
        var start = Stopwatch.StartNew();
        Assert.Equal(count, MessagePackSerializer.Deserialize<Dictionary<int, int>>(buffer.WrittenMemory).Count);
        Assert.InRange(start.ElapsedMilliseconds, 0, 1000);
    }
}
