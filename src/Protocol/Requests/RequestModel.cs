using MessagePack;

namespace Server.Models.Request;

/// <summary>The envelope of every request.</summary>
[WireRecord]
public sealed class RequestModel
{
    /// <summary>Stays the same when a call is sent again, so that the server acts on it once.</summary>
    public string? RequestId;

    /// <summary>0 before the login.</summary>
    public int UserId;

    /// <summary>One instance for the whole run.</summary>
    public CommonRequestModel? CommonData;

    public RequestModelBase? Data;

    public byte[] GetRawBytes() => MessagePackSerializer.Serialize(this, MessagePackInitialize.Options);

    /// <summary>Null when the body is another one.</summary>
    public T? GetData<T>() where T : RequestModelBase => Data as T;
}
