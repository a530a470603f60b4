using System.Globalization;

namespace Fablet.LocalServer;

/// <summary>The players' letter boxes.</summary>
internal sealed class Mails(Database database, Money money, PlayerSettings settings, TimeProvider clock)
{
    public RpGetAllMailsModel GetAll(Caller caller)
    {
        foreach (var mail in settings.Mails)
            if (money.IsFirst(caller.Player, $"mail {mail.Id}"))
                Send(caller.Player, mail);
        return new() { Mails = database.List(static row => Read(row.GetInt64(0), row.GetInt32(1), row.GetFieldValue<byte[]>(2)),
            "SELECT id, state, record FROM mails WHERE player = $1 AND state <> $2 ORDER BY id DESC", caller.Player, (int)MailState.Deleted) };
    }

    public RpReadMailsModel MarkRead(Caller caller, RqReadMailsModel request) =>
        new() { MailIds = [.. Own(caller, request.MailIds).Where(id => Mark(id, MailState.Read)).Select(Name)] };

    public RpDeleteMailsModel Delete(Caller caller, RqDeleteMailsModel request) =>
        new() { MailIds = [.. Own(caller, request.MailIds).Where(id => Mark(id, MailState.Deleted)).Select(Name)] };

    /// <summary>A mail pays once. All of them count as read afterwards.</summary>
    public RpCollectMailRewardsModel Collect(Caller caller, RqCollectMailRewardsModel request)
    {
        var reply = new RpCollectMailRewardsModel { MailIds = [] };
        foreach (var id in Own(caller, request.MailIds))
        {
            var mail = Find(id);
            if (money.IsFirst(caller.Player, RewardKey(id)))
            {
                money.Change(caller.Player, mail.Diamond, mail.Coin, mail.Ticket);
                reply.DeltaDiamond += mail.Diamond;
                reply.DeltaCoin += mail.Coin;
                reply.DeltaTicket += mail.Ticket;
            }
            Mark(id, MailState.Read);
            reply.MailIds.Add(Name(id));
        }
        reply.AssetModule = money.Change(caller.Player);
        return reply;
    }

    /// <summary>To be shown at once: a time would hide it from games whose clock is a moment late.</summary>
    public void Send(int player, MailSettings mail) => Add(player, Write(player, mail));

    /// <summary>Takes the place of the player's earlier mails from the same source. What was not collected from them comes along.</summary>
    /// <param name="times">How many times the mail holds what it brings.</param>
    public void SendTogether(int player, MailSettings mail, int times, EMailSource source)
    {
        var together = Write(player, mail, times, source);
        foreach (var id in database.List(static row => row.GetInt64(0), "SELECT id FROM mails WHERE player = $1 AND state <> $2", player, (int)MailState.Deleted))
            if (Find(id) is var earlier && earlier.Source == source)
            {
                Mark(id, MailState.Deleted);
                if (!money.IsFirst(player, RewardKey(id)))
                    continue;
                together.Diamond += earlier.Diamond;
                together.Ticket += earlier.Ticket;
                together.Coin += earlier.Coin;
            }
        Add(player, together);
    }

    private void Add(int player, MailModel mail) =>
        database.Run("INSERT INTO mails (player, state, record) VALUES ($1, $2, $3)", player, (int)MailState.Unread, Database.Encode(mail));

    private MailModel Write(int player, MailSettings mail, int times = 1, EMailSource source = EMailSource.Default) => new()
    {
        UserId = player,
        LanguageContentDict = mail.Texts.ToDictionary(static text => text.Key,
            static text => new MailLanguageContent { Title = text.Value.Title, SubTitle = text.Value.SubTitle, Description = text.Value.Text }),
        Type = MailType.System,
        CreateTime = clock.GetUtcNow().ToUnixTimeMilliseconds(),
        Diamond = mail.Diamonds * times,
        Ticket = mail.Tickets * times,
        Coin = mail.Coins * times,
        Source = source,
    };

    /// <summary>Other players' mails, and ids that are none, are passed over.</summary>
    private List<long> Own(Caller caller, List<string>? ids) =>
    [
        .. (ids ?? []).Distinct().Select(static id => long.TryParse(id, NumberStyles.None, CultureInfo.InvariantCulture, out var number) ? number : 0)
            .Where(id => database.Find<int>("SELECT count(*) FROM mails WHERE id = $1 AND player = $2 AND state <> $3", id, caller.Player, (int)MailState.Deleted) > 0),
    ];

    private MailModel Find(long id) => Database.Decode<MailModel>(database.Find<byte[]>("SELECT record FROM mails WHERE id = $1", id)!);

    /// <summary>What is in a mail comes once.</summary>
    private static string RewardKey(long id) => $"mail {id} reward";

    private bool Mark(long id, MailState state) => database.Run("UPDATE mails SET state = $2 WHERE id = $1", id, (int)state) > 0;

    private static MailModel Read(long id, int state, byte[] record)
    {
        var mail = Database.Decode<MailModel>(record);
        mail.MailId = Name(id);
        mail.State = (MailState)state;
        return mail;
    }

    private static string Name(long id) => id.ToString(CultureInfo.InvariantCulture);
}
