namespace Fablet.LocalServer;

/// <summary>Who brought whom, and what that earns.</summary>
internal sealed class Invitations(Database database, Accounts accounts, Money money, TimeProvider clock)
{
    public RpInvitationDetailModel Get(Caller caller)
    {
        var module = accounts.Read(caller.Player).InvitationModule;
        return new() { Detail = new() { Code = module.Code, InviterId = module.Inviter, Invitees = Invitees(caller.Player) } };
    }

    /// <summary>For the player who was invited.</summary>
    public RpInviteeBonusModel Claim(RequestModel call, Caller caller, RqInviteeBonusModel request)
    {
        RefuseNegative(request.DiamondAmount, request.CoinAmount, request.TicketAmount);
        var inviter = database.Find<int>("SELECT id FROM players WHERE invitation = $1", request.InvitationCode?.Trim().ToUpperInvariant());
        if (inviter == 0)
            throw new Refusal(ECode.InvitationCodeInvalid);
        if (inviter == caller.Player)
            throw new Refusal(ECode.SelfInvitationError);
        var account = accounts.Read(caller.Player);
        if (account.InvitationModule.Inviter != 0)
            throw new Refusal(ECode.InviteeBonusClaimed);
        account.InvitationModule.Inviter = inviter;
        accounts.Write(caller.Player, account);
        Add(inviter, new()
        {
            UserId = caller.Player,
            UserName = Accounts.Shown(request.UserName),
            Avatar = Accounts.Shown(request.Avatar),
            AvatarFrame = Accounts.Shown(request.AvatarFrame),
            IsVIP = request.IsVIP,
            JoinTime = clock.GetUtcNow().ToUnixTimeMilliseconds(),
            JoinDevice = Accounts.Shown(call.CommonData?.Device?.Model),
        });
        var balances = money.Change(caller.Player, request.DiamondAmount, request.CoinAmount, request.TicketAmount);
        return new() { AssetModule = balances, InvitationModule = account.InvitationModule };
    }

    /// <summary>For a number of invited friends.</summary>
    public RpInviteeAmountBonusModel Claim(Caller caller, RqInviteeAmountBonusModel request)
    {
        var account = Check(caller, request.InvitationCode, request.DiamondAmount, request.CoinAmount, request.TicketAmount);
        if (request.InviteeAmount < 1)
            throw new Refusal(ECode.InviterBonusInvalidParameter);
        if (Invitees(caller.Player).Count < request.InviteeAmount)
            throw new Refusal(ECode.NoEnoughInvitees);
        if (!account.InvitationModule.AmountClaimPoints.TryAdd(request.InviteeAmount, 1))
            throw new Refusal(ECode.InviterBonusClaimed);
        accounts.Write(caller.Player, account);
        var balances = money.Change(caller.Player, request.DiamondAmount, request.CoinAmount, request.TicketAmount);
        return new() { AssetModule = balances, InvitationModule = account.InvitationModule };
    }

    /// <summary>For something that a friend did. Each friend can count once for a task.</summary>
    public RpInviteeTaskBonusModel Claim(Caller caller, RqInviteeTaskBonusModel request)
    {
        var account = Check(caller, request.InvitationCode, request.DiamondAmount, request.CoinAmount, request.TicketAmount);
        var claims = account.InvitationModule.TaskClaimCounts;
        if (request.ToClaimCount != claims.GetValueOrDefault(request.TaskId) + 1)
            throw new Refusal(ECode.InviterBonusClaimed);
        if (Invitees(caller.Player).Count(friend => HasPaid(friend, LeastPayment(request.TaskId))) < request.ToClaimCount)
            throw new Refusal(ECode.NoEnoughInvitees);
        claims[request.TaskId] = request.ToClaimCount;
        accounts.Write(caller.Player, account);
        var balances = money.Change(caller.Player, request.DiamondAmount, request.CoinAmount, request.TicketAmount);
        return new() { AssetModule = balances, InvitationModule = account.InvitationModule };
    }

    /// <summary>For developers: friends who don't exist. Whatever a task asks for, they have done it.</summary>
    public void AddMadeUp(int player, int count)
    {
        for (var i = 0; i < Math.Clamp(count, 0, 100); i++)
        {
            var id = -Math.Max(1, database.Find<int>("SELECT count(*) + 1 FROM invitees"));
            Add(player, new() { UserId = id, UserName = $"Friend {i + 1}", JoinTime = clock.GetUtcNow().ToUnixTimeMilliseconds() });
        }
    }

    public void Clear(int player) => database.Run("DELETE FROM invitees WHERE inviter = $1", player);

    private void Add(int inviter, Invitee friend) =>
        database.Run("INSERT OR REPLACE INTO invitees VALUES ($1, $2, $3)", friend.UserId, inviter, Database.Encode(friend));

    private List<Invitee> Invitees(int player)
    {
        var friends = database.List(static row => Database.Decode<Invitee>(row.GetFieldValue<byte[]>(0)),
            "SELECT record FROM invitees WHERE inviter = $1 ORDER BY player", player);
        foreach (var friend in friends)
        {
            friend.PaymentAmount = accounts.ReadModule<PaymentModule>(friend.UserId, static player => player.PaymentModule)?.TotalPayAmount ?? 0;
            // As friends are called now, not when they came.
            if (accounts.ReadModule<ProfileModule>(friend.UserId, static player => player.ProfileModule) is { } profile)
            {
                friend.UserName = Accounts.Shown(profile.Nickname) ?? friend.UserName;
                friend.Avatar = Accounts.Shown(profile.Avatar) ?? friend.Avatar;
                friend.AvatarFrame = Accounts.Shown(profile.AvatarFrame) ?? friend.AvatarFrame;
            }
        }
        return friends;
    }

    /// <summary>The sum is what the friend's game says. It counts only if the store has sold him something.</summary>
    private bool HasPaid(Invitee friend, int cents) => cents == 0 || friend.UserId < 0
        || (friend.PaymentAmount >= cents && database.Find<int>("SELECT count(*) FROM orders WHERE player = $1", friend.UserId) > 0);

    /// <summary>What a friend must have paid for the task to count, in cents. The game numbers its tasks: 1 is to come at all.</summary>
    private static int LeastPayment(int task) => task switch { 2 => 1, 3 => 500, 4 => 3000, _ => 0 };

    private SimplePlayerModel Check(Caller caller, string? code, params ReadOnlySpan<long> amounts)
    {
        RefuseNegative(amounts);
        var account = accounts.Read(caller.Player);
        return code == account.InvitationModule.Code ? account : throw new Refusal(ECode.InviterBonusInvalidParameter);
    }

    private static void RefuseNegative(params ReadOnlySpan<long> amounts)
    {
        foreach (var amount in amounts)
            if (amount < 0)
                throw new Refusal(ECode.InvitationBonusAmountInvalid);
    }
}
