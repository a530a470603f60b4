using Server.Models.Request;

namespace Server.Models.Response;

/// <summary>The envelope of every reply.</summary>
[WireRecord]
public sealed class ResponseModel
{
    public string? RequestId;

    /// <summary>Replaces the session's token; null or empty to keep it.</summary>
    public string? Token;

    public ECode ReturnCode;

    /// <summary>For logs, not for players.</summary>
    public string? Error;

    public ResponseModelBase? Data;

    public static ResponseModel Create(RequestModel req, ResponseModelBase? responseData) =>
        Create(req, ECode.OK, null, responseData);

    public static ResponseModel Create(RequestModel req, ECode code, string? error, ResponseModelBase? responseData) => new()
    {
        RequestId = req.RequestId,
        Token = req.CommonData?.Token,
        ReturnCode = code,
        Error = error,
        Data = responseData,
    };
}
