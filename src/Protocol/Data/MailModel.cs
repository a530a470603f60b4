namespace Server.Models.Data;

[WireRecord]
public sealed class MailModel
{
    public string? MailId;
    public string? ParentSystemMailId;
    public int UserId;

    /// <summary>By name of <see cref="ELanguageCode"/>.</summary>
    public Dictionary<string, MailLanguageContent> LanguageContentDict = [];

    public string? IconName;
    public MailType Type;
    public MailState State;
    public long CreateTime;

    /// <summary>Unix milliseconds before which the mail stays hidden; 0 = shown at once.</summary>
    public long SendTime;

    public long ExpireTime;
    public int Diamond;
    public int Ticket;
    public int Coin;

    /// <summary>Of mails that the game made; server mails go by <see cref="State"/>.</summary>
    public bool IsRewardCollected;

    public bool IsDraft;
    public MailFilterCondition? FilterCondition;
    public EMailSignature SignatureType;
    public EMailSource Source;
}

public enum MailType
{
    Person,
    System,
}

public enum MailState
{
    Unread,
    Read,
    Deleted,
}

public enum EMailSignature
{
    OfficialTeam,
    Custom,
}

public enum EMailSource
{
    Default,
    DiamondCard,
}
