using Fablet.ProtocolTests;
using MessagePack;
using Server.Models;
using Server.Models.Request;
using Server.Models.Response;

namespace Fablet.Fuzz;

/// <summary>Every record that game and server send each other.</summary>
internal static class ProtocolTargets
{
    static ProtocolTargets() => MessagePackInitialize.Initialize();

    public static IEnumerable<Target> All => Sample.Records.Select(type => Of(type, MessagePackSerializer.Serialize(type, Sample.Of(type))))
        .Concat(Sample.Records.Where(type => type.IsSubclassOf(typeof(RequestModelBase))).Select(type => Of(
            typeof(RequestModel), new RequestModel { CommonData = new(), Data = (RequestModelBase)Sample.Of(type)! }.GetRawBytes())))
        .Concat(Sample.Records.Where(type => type.IsSubclassOf(typeof(ResponseModelBase))).Select(type => Of(
            typeof(ResponseModel), MessagePackSerializer.Serialize(new ResponseModel { Data = (ResponseModelBase)Sample.Of(type)! }))));

    private static Target Of(Type type, byte[] sample) => new(type.Name, sample, input =>
    {
        try
        {
            // What was once read must be read the same way again.
            var sent = MessagePackSerializer.Serialize(type, MessagePackSerializer.Deserialize(type, input));
            return sent.AsSpan().SequenceEqual(MessagePackSerializer.Serialize(type, MessagePackSerializer.Deserialize(type, sent)))
                ? true
                : throw new FindingException("changes when it is sent on");
        }
        catch (MessagePackSerializationException)
        {
            return false;
        }
    });
}
