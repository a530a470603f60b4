/*
 * Adds no fields of its own to the common response base.
 */
namespace Server.Models.Response;

[WireRecord]
public sealed class RpUserEmailSendCodeModel : ResponseModelBase;
