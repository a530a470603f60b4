using Quorvel.CoreUtil;
using Quorvel.RedpointSystem;

namespace Quorvel.UserData;

// Mails that the game itself writes to the player.
public sealed partial class UserDataManager
{
    public List<MailModel>? FakeMail => Settings.FakeMail;

    public void AddFakeMail(MailModel mail)
    {
        (Settings.FakeMail ??= []).Add(mail);
        Save();
    }

    public void ClearFakeMail()
    {
        Settings.FakeMail = [];
        Save();
    }

    public void ReadFakeMail(IEnumerable<string> mailIds) => SetState(mailIds, MailState.Read);

    public void DeleteFakeMail(IEnumerable<string> mailIds) => SetState(mailIds, MailState.Deleted);

    public void CollectFakeMail(IEnumerable<string> mailIds)
    {
        SetState(mailIds, MailState.Read);
        RedpointManager.Instance.TriggerRedpoint(RedpointEventType.CollectMail);
    }

    /// <param name="title">A text id, as is the description.</param>
    /// <param name="ending">What follows the description in each language.</param>
    public void CreatFakeMail(string title, string description, Func<ELanguageCode, string>? ending = null)
    {
        var mail = WriteMail("FakeMail", FakeMail, title, description);
        foreach (var (language, content) in mail.LanguageContentDict!)
            content.Description += ending?.Invoke(Enum.Parse<ELanguageCode>(language));
        AddFakeMail(mail);
        TamberEventManager.Raise(new RefreshMailListEvent());
    }

    /// <param name="kind">The mail's id begins with this word.</param>
    /// <param name="box">Where the mail will lie. Several can come within a second.</param>
    internal MailModel WriteMail(string kind, List<MailModel>? box, string title, string description, int diamonds = 0)
    {
        var first = $"{kind}_{TimeUtil.Timestamp}";
        var id = first;
        for (var number = 2; box?.Exists(mail => mail.MailId == id) == true; number++)
            id = $"{first}_{number}";
        var now = TimeUtil.MilliTimestamp;
        return new MailModel
        {
            MailId = id,
            ParentSystemMailId = "",
            UserId = PlayerDataManager.Instance.UserId,
            LanguageContentDict = CreateMailContent(title, description),
            IconName = "Default",
            Diamond = diamonds,
            CreateTime = now,
            SendTime = now,
        };
    }

    /// <summary>In every language that the game speaks.</summary>
    public Dictionary<string, MailLanguageContent> CreateMailContent(string title, string description) =>
        Enum.GetValues<ELanguageCode>().Where(language => language != ELanguageCode.Unknown).OrderBy(language => (int)language)
            .ToDictionary(language => language.ToString(), language => new MailLanguageContent
            {
                Title = DataEntityManager.Instance.TranslateText(title, language),
                Description = DataEntityManager.Instance.TranslateText(description, language),
            });

    private void SetState(IEnumerable<string> mailIds, MailState state)
    {
        foreach (var id in mailIds)
            if (Settings.FakeMail?.Find(mail => mail.MailId == id) is { } mail)
                mail.State = state;
        Save();
    }
}
