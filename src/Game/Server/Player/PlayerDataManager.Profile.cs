using Quorvel.Login;
using Quorvel.MiniJSON;

namespace Quorvel.UserData;

// Who the player is: to others, to the providers that log him in, and to the friends whom he invited.
public sealed partial class PlayerDataManager
{
    private const string NoAvatar = "0";

    /// <summary>Made up from the player's number until there is another.</summary>
    public string UserName
    {
        get
        {
            if (playerModel is null)
                return "User";
            if (string.IsNullOrEmpty(Profile.Nickname))
                Profile.Nickname = $"User_{UserId}";
            return Profile.Nickname;
        }
    }

    /// <summary>A number as text.</summary>
    public string Avatar
    {
        get
        {
            if (playerModel is null)
                return NoAvatar;
            if (string.IsNullOrEmpty(Profile.Avatar))
                Profile.Avatar = NoAvatar;
            return Profile.Avatar;
        }
        set => Change(() => Profile.Avatar = value);
    }

    /// <summary>A number as text; "0" = no frame.</summary>
    public string AvatarFrame
    {
        get
        {
            if (playerModel is null)
                return NoAvatar;
            if (string.IsNullOrEmpty(Profile.AvatarFrame))
                Profile.AvatarFrame = NoAvatar;
            return Profile.AvatarFrame;
        }
        set => Change(() => Profile.AvatarFrame = value);
    }

    public List<int> OwnedAvatarFrameList => Profile.OwnedAvatarFrames;

    public List<int> OwnedAvatarList => Profile.OwnedAvatars;

    /// <summary>Unix milliseconds; 0 when unknown.</summary>
    public long RegisterTime => playerModel?.RegisterTime ?? 0;

    /// <summary>What the player began with.</summary>
    public Server.Models.Data.Version RegisterAppVersion => Document.RegisterAppVersion;

    /// <summary>The advert tier; null before the first.</summary>
    public int? UserTier => playerModel?.ProfileModule.UserTier;

    public ABTestModule? ABTest => playerModel?.ProfileModule.ABTest;

    /// <summary>Empty when the account can't be reached this way, as with the next three.</summary>
    public string FacebookId => GetFacebookId();

    public string GoogleId => GetGoogleId();

    public string AppleId => GetAppleId();

    public string FixDeviceId => GetFixDeviceId();

    /// <summary>The first way by which this account can be reached.</summary>
    public ELoginType LoginType => playerModel?.SocialModule switch
    {
        { Device: not null } => ELoginType.Device,
        { Facebook: not null } => ELoginType.Facebook,
        { Google: not null } => ELoginType.Google,
        { Apple: not null } => ELoginType.Apple,
        _ => ELoginType.None,
    };

    /// <summary>The player's own, to invite friends with.</summary>
    public string InvitationCode => playerModel?.InvitationModule.Code ?? "";

    /// <summary>The player who invited this one; 0 = nobody.</summary>
    public int Inviter => Document.InvitationModule.Inviter;

    /// <summary>By number of friends; above 0 when that reward is claimed.</summary>
    public Dictionary<int, int> AmountClaimPoints => Document.InvitationModule.AmountClaimPoints ??= [];

    /// <summary>By task, how often its reward is claimed.</summary>
    public Dictionary<int, int> TaskClaimCounts => Document.InvitationModule.TaskClaimCounts ??= [];

    /// <summary>As the server last told them in this run.</summary>
    public List<Invitee> Invitees { get; private set; } = [];

    /// <summary>By how much the player has paid.</summary>
    public UserGrouping Grouping => playerModel?.PaymentModule.Grouping ?? UserGrouping.Free;

    private ProfileModule Profile => Document.ProfileModule;

    public string GetFacebookId() => playerModel?.SocialModule.Facebook?.FacebookId ?? "";

    public string GetGoogleId() => playerModel?.SocialModule.Google?.GoogleId ?? "";

    public string GetAppleId() => playerModel?.SocialModule.Apple?.AppleId ?? "";

    public string GetFixDeviceId() => playerModel?.SocialModule.Device?.DeviceId ?? "";

    /// <summary>There is an address to be linked yet, and the code would arrive.</summary>
    public bool CanBindEmail() => !GameServerAddress.IsShared && !HasBindEmail();

    public bool HasBindEmail() => !string.IsNullOrEmpty(playerModel?.SocialModule.Email?.Email);

    /// <summary>Takes the name over from the provider that the account came by.</summary>
    public void RefreshNameAndAvatar(SocialModule socialModule)
    {
        if (socialModule.Facebook is not null)
        {
            if (!FacebookLoginUtility.IsLoginValid())
            {
                LogUtil.Warning("RefreshNameAndAvatar Facebook - No AccessToken!");
                return;
            }
            AskForName();
        }
        else if (socialModule.Google is { } google)
            Profile.Nickname = google.DisplayName;
        else if (socialModule.Apple is { } apple)
            Profile.Nickname = apple.FullName;
        UpdateDirtyFlag();
        Save();
    }

    /// <summary>A player's first tier stays.</summary>
    public void SetUserTier(int userTier)
    {
        if (playerModel?.ProfileModule is { UserTier: null or 0 } profile)
            Change(() => profile.UserTier = userTier);
    }

    public void SetABTestModule(ABTestModule module) => Change(() => Profile.ABTest = module);

    /// <summary>From the server, which keeps it. Null: no address is bound.</summary>
    public void SetUserEmail(EmailData? emailData) => Document.SocialModule.Email = emailData;

    /// <summary>From the server, which keeps it.</summary>
    public void SetInvitationModel(InvitationModel newInvitationModel)
    {
        Document.InvitationModule.Code = newInvitationModel.Code;
        Document.InvitationModule.Inviter = newInvitationModel.InviterId;
        Invitees = [.. (newInvitationModel.Invitees ?? []).OfType<Invitee>()];
    }

    /// <summary>For an answer that is at hand already.</summary>
    /// <returns>What a reward for friends has brought.</returns>
    public (int Diamonds, int Tickets, int Coins) SetInviteeBonusData(InvitationModule newInvitationModule, AssetModule newAssetModule)
    {
        Document.InvitationModule = newInvitationModule;
        return GainsSince(Take(newAssetModule));
    }

    /// <summary>After a payment.</summary>
    public void UpdateGrouping()
    {
        var group = PlayerGroupingManager.ParseGrouping(TotalPayAmount);
        if (group == Grouping)
        {
            LogUtil.Information("User Grouping Not Change : {0}", TotalPayAmount);
            return;
        }
        Payments.Grouping = group;
        LogUtil.Information("User Grouping Change : {0}", group);
        UpdateDirtyFlag();
    }

    private void AskForName()
    {
        var profile = Profile;
        FacebookWrapper.GetBasicSelfInfo(answer =>
        {
            // Another player may have logged in meanwhile.
            if (profile == playerModel?.ProfileModule && NameIn(answer.RawResult) is { Length: > 0 } name)
                Change(() => profile.Nickname = name);
        });

        static string? NameIn(string answer)
        {
            var (start, end) = (answer.IndexOf('{'), answer.LastIndexOf('}'));
            return start >= 0 && start < end && Json.Deserialize(answer[start..(end + 1)]) is Dictionary<string, object?> person
                ? person.GetValueOrDefault("name")?.ToString() : null;
        }
    }
}
