/*
 * Asks for the player's mails and declares no members itself.
 */
namespace Server.Models.Request;

[WireRecord]
public sealed class RqGetAllMailsModel : RequestModelBase;
