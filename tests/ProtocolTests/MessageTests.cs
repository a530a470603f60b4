using System.Reflection;
using MessagePack;
using MessagePack.Resolvers;
using Server.Models;
using Server.Models.Request;
using Server.Models.Response;

namespace Fablet.ProtocolTests;

public sealed class MessageTests
{
    public MessageTests() => MessagePackInitialize.Initialize();

    public static TheoryData<RequestModelBase, string> Requests => new()
    {
        { new RqDeleteAccountModel(), "0B 80" },
        { new RqServerBaseInfoModel { SFC = "" }, "0F 81 A3534643 A0" },
        { new RqDeleteInstructionModel { InstructionId = 1L << 40 }, "0E 81 AD496E737472756374696F6E4964 CF0000010000000000" },
        { new RqTopicsWithReactionModel(), "25 81 A85265616374696F6E 00" },
        {
            new Rq1st7DaysRewardsModel { StartDay = 1, EndDay = 1, Rewards = new() { [1] = new RewardsTuple(5, 0, 200) } },
            "2D 83 A85374617274446179 01 A6456E64446179 01 A752657761726473 81 01 83 A74469616D6F6E64 05 A4436F696E 00 A65469636B6574 CCC8"
        },
        {
            new RqPurchasePlayerImageComponents { ModelId = "m", Face = ("f1", 30), Accessories = [] },
            "32 86 A74D6F64656C4964 A16D A446616365 92A266311E A448616972 C0 A64F7574666974 C0 AB4163636573736F72696573 80 AA4261636B67726F756E64 C0"
        },
    };

    [Theory]
    [MemberData(nameof(Requests))]
    public void RequestsHaveTheBytesThatTheServerExpects(RequestModelBase body, string bytes) =>
        Assert.Equal("92D2000000" + bytes.Replace(" ", ""), Convert.ToHexString(MessagePackSerializer.Serialize(body)));

    [Fact]
    public void EveryRequestSharesItsNumberWithItsReply()
    {
        var requests = Numbers<RequestModelBase>();
        Assert.Equal(Enumerable.Range(2, requests.Count), requests.Keys.Order());
        Assert.Equal(requests.ToDictionary(entry => entry.Key, entry => "Rp" + entry.Value[2..]), Numbers<ResponseModelBase>());

        static Dictionary<int, string> Numbers<T>() =>
            typeof(T).GetCustomAttributes<WireUnionAttribute>().ToDictionary(entry => entry.Key, entry => entry.Record.Name);
    }

    /// <summary>Finds members that cannot be sent, that are out of their order, or that come back changed.</summary>
    [Fact]
    public void EveryRecordComesBackAsItWasSent()
    {
        foreach (var type in Sample.Records)
        {
            var sent = MessagePackSerializer.Serialize(type, Sample.Of(type));
            Assert.Equal(
                type.GetFields(BindingFlags.Instance | BindingFlags.Public).Where(member => !member.IsDefined(typeof(OffWireAttribute))).Select(member => member.Name),
                MessagePackSerializer.Deserialize<Dictionary<string, object>>(sent, StandardResolver.Options).Keys);
            Assert.Equal(sent, MessagePackSerializer.Serialize(type, MessagePackSerializer.Deserialize(type, sent)));
        }
    }

    [Fact]
    public void AReplyAnswersItsRequest()
    {
        var request = new RequestModel { RequestId = "r1", CommonData = new() { Token = "t1" }, Data = new RqRedeemModel { Code = "SPRING" } };
        var received = MessagePackSerializer.Deserialize<RequestModel>(request.GetRawBytes());
        Assert.Equal("SPRING", received.GetData<RqRedeemModel>()?.Code);
        Assert.Null(received.GetData<RqLoginModel>());

        var sent = MessagePackSerializer.Serialize(ResponseModel.Create(received, new RpRedeemModel { DeltaCoins = 20 }));
        var reply = MessagePackSerializer.Deserialize<ResponseModel>(sent);
        Assert.Equal(("r1", "t1", ECode.OK), (reply.RequestId, reply.Token, reply.ReturnCode));
        Assert.Equal(20, Assert.IsType<RpRedeemModel>(reply.Data).DeltaCoins);
    }

    [Fact]
    public void AReplyWithAnUnknownBodyIsStillRead()
    {
        // Data is number 999, which no reply has; Error follows it.
        var reply = MessagePackSerializer.Deserialize<ResponseModel>(Convert.FromHexString("82A44461746192CD03E781A14101A54572726F72A16E"));
        Assert.Null(reply.Data);
        Assert.Equal("n", reply.Error);
    }

    [Theory]
    [InlineData(typeof(RpLoginModel), "OverrideByServerData", true)]
    [InlineData(typeof(RpLoginModel), "overrideByServerData", false)]
    [InlineData(typeof(RpLoginWithIDTokenModel), "overrideByServerData", true)]
    [InlineData(typeof(RpLoginWithIDTokenModel), "OverrideByServerData", false)]
    public void EachLoginReplySpellsTheOverrideItsOwnWay(Type reply, string key, bool read)
    {
        var sent = MessagePackSerializer.Serialize(new Dictionary<string, bool> { [key] = true }, StandardResolver.Options);
        Assert.Equal(read, ((IRpLoginModel)MessagePackSerializer.Deserialize(reply, sent)!).GetOverrideByServerData);
    }

    [Theory]
    [InlineData(0, 0, 0, false)]
    [InlineData(0, 0, 1, true)]
    [InlineData(5, -1, 5, false)]
    public void RewardsAreValidWhenSomethingIsGivenAndNothingTaken(int diamond, int coin, int ticket, bool valid) =>
        Assert.Equal(valid, new RewardsTuple(diamond, coin, ticket).HasValidRewards());
}
