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
    public void CreatFakeMail(string title, string description)
    {
        var now = TimeUtil.MilliTimestamp;
        AddFakeMail(new MailModel
        {
            MailId = NewMailId(),
            ParentSystemMailId = "",
            UserId = PlayerDataManager.Instance.UserId,
            LanguageContentDict = CreateMailContent(title, description),
            IconName = "Default",
            CreateTime = now,
            SendTime = now,
        });
        TamberEventManager.Raise(new RefreshMailListEvent());
    }

    /// <summary>In every language that the game speaks.</summary>
    public Dictionary<string, MailLanguageContent> CreateMailContent(string title, string description) =>
        Enum.GetValues<ELanguageCode>().Where(language => language != ELanguageCode.Unknown).OrderBy(language => (int)language)
            .ToDictionary(language => language.ToString(), language => new MailLanguageContent
            {
                Title = DataEntityManager.Instance.TranslateText(title, language),
                Description = DataEntityManager.Instance.TranslateText(description, language),
            });

    /// <summary>Several mails can come within a second.</summary>
    private string NewMailId()
    {
        var first = $"FakeMail_{TimeUtil.Timestamp}";
        var id = first;
        for (var number = 2; Settings.FakeMail?.Exists(mail => mail.MailId == id) == true; number++)
            id = $"{first}_{number}";
        return id;
    }

    private void SetState(IEnumerable<string> mailIds, MailState state)
    {
        foreach (var id in mailIds)
            if (Settings.FakeMail?.Find(mail => mail.MailId == id) is { } mail)
                mail.State = state;
        Save();
    }
}
