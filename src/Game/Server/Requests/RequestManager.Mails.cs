/*
 * Lists, reads, deletes and empties the player's mails, each with one request model; failures go
 * through Quiet, except for rewards, which CallForGift handles.
 */
using Server.Models.Request;
using Server.Models.Response;

namespace Server;

// The player's letter box.
public sealed partial class RequestManager
{
    public void GetAllMails(Action<RpGetAllMailsModel>? onSuccess, Action? onFailed) => Call(new RqGetAllMailsModel(), onSuccess, Quiet(onFailed));

    public void ReadMails(List<string> mailIds, Action<RpReadMailsModel>? onSuccess, Action? onFailed) =>
        Call(new RqReadMailsModel { MailIds = mailIds }, onSuccess, Quiet(onFailed));

    /// <summary>
    /// The ids joined by spaces go along as the change: "m1" and "m2" give "m1 m2", and another
    /// order gives another text.
    /// </summary>
    public void DeleteMails(List<string> mailIds, Action<RpDeleteMailsModel>? onSuccess, Action? onFailed) =>
        Call(new RqDeleteMailsModel { MailIds = mailIds }, onSuccess, Quiet(onFailed), change: string.Join(' ', mailIds));

    public void CollectMailRewards(List<string> mailIds, Action<RpCollectMailRewardsModel>? onSuccess, Action? onFailed) =>
        CallForGift(new RqCollectMailRewardsModel { MailIds = mailIds }, onSuccess, onFailed, change: string.Join(' ', mailIds));
}
