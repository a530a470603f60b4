/*
 * Notes one redeemed code and its time; RedemptionModule keeps these by code.
 */
namespace Server.Models.Data;

[WireRecord]
public sealed class RedemptionRecord
{
    public string? Code;
    public long RedemptionTime;
}
