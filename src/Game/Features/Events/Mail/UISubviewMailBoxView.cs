using System.Collections;

namespace Quorvel.UI;

public enum MailBoxIconType
{
    Default = 1,
}

/// <summary>The picture beside a mail.</summary>
public sealed class MailBoxIcon
{
    [Field] public MailBoxIconType Type = MailBoxIconType.Default;
    [Field] public Sprite? Icon;
}

/// <summary>The player's mails, the newest first.</summary>
public sealed class UISubviewMailBoxView : UIListSubview
{
    /// <summary>Times up to here are seconds, later ones milliseconds: mails have both.</summary>
    private const long MostSeconds = 100_000_000_000;

    /// <summary>Rows that are there at once and come in one after the other. The rest lies below the screen and is made a few rows a frame.</summary>
    private const int OnScreen = 12, PerFrame = 4;

    [Field] private UIMailBoxListCell List = null!;
    [Field] private List<MailBoxIcon> IconList = [];
    [Field] private SceneObject LoadingGroup = null!;
    [Field] private SceneObject MailListGroup = null!;
    [Field] private SceneObject NoMailsGroup = null!;
    [Field] private float MailAnimDelay;
    [Field] private float MailAnimInterval = 0.1f;

    private readonly List<UIMailBoxListCell> MailList = [];
    private List<MailModel> Mails = [];
    private int count;
    private bool isInited;
    private Routine? filling;

    protected override void OnStart()
    {
        FitScreen();
        // Mails that are known already need not wait for the others.
        if (!MailManager.Instance.RequestMails() || MailManager.Instance.Mails.Exists(static mail => mail.State != MailState.Deleted))
        {
            RefreshView();
            return;
        }
        TamberEventManager.Raise(new HideTopBarEvent());
        LoadingGroup.SetActive(true);
        MailListGroup.SetActive(false);
        NoMailsGroup.SetActive(false);
    }

    protected override void OnEnable()
    {
        this.Listen<RefreshMailViewEvent>(OnRefreshMailView);
        this.Listen<RefreshMailListEvent>(OnRefreshMailList);
    }

    public override void Close()
    {
        base.Close();
        TamberEventManager.Raise(new ShowTopBarEvent());
    }

    public void RefreshView()
    {
        TamberEventManager.Raise(new HideTopBarEvent());
        Mails = MailManager.Instance.Mails;
        RefreshMailBox();
    }

    public void RefreshMailBox()
    {
        ClearAllMail();
        var shown = Mails.Where(static mail => mail.State != MailState.Deleted).OrderByDescending(static mail => Milliseconds(mail.CreateTime)).ToList();
        count = shown.Count;
        filling?.Stop();
        filling = StartRoutine(Fill(shown));
        LoadingGroup.SetActive(false);
        MailListGroup.SetActive(count > 0);
        NoMailsGroup.SetActive(count == 0);
        SetBottomUnsafeArea();
        if (!isInited)
            ShowInAnim();
    }

    public void ClearAllMail()
    {
        List.Object.SetActive(false);
        foreach (var cell in MailList)
            cell.Object.SetActive(false);
    }

    public void ShowInAnim()
    {
        for (var i = 0; i < Math.Min(count, OnScreen); i++)
            MailList[i].ShowInAnim(MailAnimDelay + MailAnimInterval * i);
        isInited = true;
    }

    public void ShowIdle2Anim()
    {
        for (var i = 0; i < Math.Min(count, MailList.Count); i++)
            MailList[i].ShowIdle2Anim();
    }

    public void OnMailButton(MailModel mail)
    {
        if (WindowManager.Instance?.LoadPanel<UIPopMail>(nameof(UIPopMail)) is not { } view)
            return;
        view.Init(mail);
        view.Open();
    }

    /// <summary>The next mail takes the place of the one that goes.</summary>
    public void OnDeleteButton(string mailId)
    {
        ShieldWhatChanges();
        MailManager.Instance.DeleteMail(mailId, static () => TamberEventManager.Raise(new RefreshMailViewEvent()), null);
    }

    private static long Milliseconds(long time) => time < MostSeconds ? time * 1000 : time;

    private IEnumerator Fill(List<MailModel> mails)
    {
        for (var i = 0; i < mails.Count; i++)
        {
            if (i >= OnScreen && i == MailList.Count && i % PerFrame == 0)
                yield return Wait.NextFrame;
            Show(CellList.At(MailList, List, i), mails[i]);
        }
    }

    private void Show(UIMailBoxListCell cell, MailModel mail)
    {
        cell.Button.Clicked.RemoveAllListeners();
        cell.Button.Clicked.AddListener(() => OnMailButton(mail));
        cell.DeleteButton.Clicked.RemoveAllListeners();
        cell.DeleteButton.Clicked.AddListener(() => OnDeleteButton(mail.MailId ?? ""));
        var kind = Enum.TryParse<MailBoxIconType>(mail.IconName, out var named) ? named : MailBoxIconType.Default;
        if (IconList.Find(icon => icon.Type == kind)?.Icon is { } sprite)
            cell.Icon.Sprite = sprite;
        cell.Gift.SetActive(mail.HasReward());
        cell.GiftTaken.SetActive(mail.State == MailState.Read);
        // A mail without words shows none: the cell may have been another mail's.
        var content = UIPopMail.ContentOf(mail);
        cell.Title.ShowWords(RichText.Escape(content?.Title ?? ""));
        cell.Content.ShowWords(RichText.Escape(content?.SubTitle ?? ""));
        cell.Content.Object.SetActive(content?.SubTitle is { Length: > 0 });
        cell.RedPoint.SetActive(mail.State == MailState.Unread);
        cell.DeleteButton.Object.SetActive(mail.State == MailState.Read);
    }

    private void OnRefreshMailView(RefreshMailViewEvent _)
    {
        RefreshView();
        ShowIdle2Anim();
    }

    private void OnRefreshMailList(RefreshMailListEvent _)
    {
        RefreshView();
        ShowInAnim();
    }
}
