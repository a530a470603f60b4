/*
 * Carries email data in a response; the data may be null.
 */
using Server.Models.Data;

namespace Server.Models.Response;

[WireRecord]
public sealed class RpUserEmailBindModel : ResponseModelBase
{
    public EmailData? EmailData;
}
