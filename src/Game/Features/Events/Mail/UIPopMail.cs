namespace Quorvel.UI;

/// <summary>An opened mail. One with a gift counts as unread until the gift is taken.</summary>
public sealed class UIPopMail : UIOrvaneAnimView
{
    /// <summary>Pixels above and below the longest letter.</summary>
    private const float Margin = 120;

    [Field] private UIRect ContentRect = null!;
    [Field] private UIRect RootRect = null!;

    /// <summary>What shows of the text and its signature.</summary>
    [Field] private LayoutElement Letter = null!;

    [Field] private SceneObject ItemRect = null!;
    [Field] private UITextLocalization TitleText = null!;
    [Field] private UITextLocalization ContentText = null!;
    [Field] private UITextLocalization SignatureText = null!;
    [Field] private SceneObject CoinObj = null!, TicketObj = null!, DiamondObj = null!;
    [Field] private SceneObject CoinMask = null!, TicketMask = null!, DiamondMask = null!;
    [Field] private UITextLocalization CoinText = null!, TicketText = null!, DiamondText = null!;
    [Field] private Button CollectBtn = null!;
    [Field] private Button DeleteBtn = null!;
    [Field] private string OfficialTeamSignatureID = "MailSign_OfficialTeam";

    private MailModel _mail = null!;

    /// <summary>In the player's language, else in the first language that the mail has. Null: the mail has no words.</summary>
    public static MailLanguageContent? ContentOf(MailModel mail) =>
        mail.LanguageContentDict?.GetValueOrDefault(DataEntityManager.Instance.LanguageCode.ToString()) ?? mail.LanguageContentDict?.Values.FirstOrDefault();

    public override void Show()
    {
        base.Show();
        CollectBtn.Clicked.RemoveAllListeners();
        CollectBtn.Clicked.AddListener(OnCollectBtn);
        DeleteBtn.Clicked.RemoveAllListeners();
        DeleteBtn.Clicked.AddListener(OnDeleteBtn);
    }

    public void Init(MailModel mail)
    {
        _mail = mail;
        var content = ContentOf(mail);
        TitleText.ShowWords(RichText.Escape(content?.Title ?? ""));
        ContentText.ShowWords(RichText.Escape(content?.Description ?? ""));
        Sign(content?.CustomSignature);
        var (hasReward, isTaken) = (mail.HasReward(), mail.State != MailState.Unread);
        ShowItem(CoinObj, CoinMask, CoinText, mail.Coin, isTaken);
        ShowItem(TicketObj, TicketMask, TicketText, mail.Ticket, isTaken);
        ShowItem(DiamondObj, DiamondMask, DiamondText, mail.Diamond, isTaken);
        ItemRect.SetActive(hasReward);
        CollectBtn.Object.SetActive(hasReward && !isTaken);
        DeleteBtn.Object.SetActive(!hasReward || isTaken);
        if (!hasReward)
            ReadMail();
        Fit();
    }

    public void ReadMail() => MailManager.Instance.ReadMail(_mail.MailId ?? "", Refresh, null);

    public void OnCollectBtn() => MailManager.Instance.CollectMail(_mail.MailId ?? "", _mail.Source, () =>
    {
        Refresh();
        _mail.State = MailState.Read;
        if (this.Alive())
            Init(_mail);
    }, null);

    public void OnDeleteBtn() => MailManager.Instance.DeleteMail(_mail.MailId ?? "", () =>
    {
        Refresh();
        Close();
    }, null);

    protected override void OnEnable() => Screen.Resized += Fit;

    protected override void OnDisable() => Screen.Resized -= Fit;

    /// <summary>A text that is too long for the screen can be drawn up, to its signature. The gift and the buttons stay in reach.</summary>
    private void Fit()
    {
        Layout.RebuildNow(RootRect);
        Letter.PreferredHeight = Layout.PreferredHeight(ContentRect);
        Layout.RebuildNow(RootRect);
        Letter.PreferredHeight -= Math.Max(0, RootRect.Height + 2 * Margin - Object.Box.Height);
        Layout.RebuildNow(RootRect);
    }

    private static void Refresh() => TamberEventManager.Raise(new RefreshMailViewEvent());

    private static void ShowItem(SceneObject item, SceneObject mask, UITextLocalization text, int count, bool isTaken)
    {
        item.SetActive(count != 0);
        mask.SetActive(isTaken);
        text.text = CountText.Of(count);
    }

    private void Sign(string? own)
    {
        (SignatureText.AsItIs, SignatureText.text) = _mail.SignatureType switch
        {
            EMailSignature.Custom when !string.IsNullOrEmpty(own) => (true, RichText.Escape(own)),
            EMailSignature.OfficialTeam or EMailSignature.Custom => (false, OfficialTeamSignatureID),
            _ => (true, ""),
        };
        if (SignatureText.text == "")
            LogUtil.Error("SignatureType illegal: {0}", _mail.SignatureType);
    }
}
