using Quorvel;
using Quorvel.UI;

/// <summary>A page that the reader gets: a letter or an article. It is laid out unseen, shown whole, and put away with a tap.</summary>
public abstract class UIWrittenPage : UIDeviceView
{
    /// <summary>In the order of <see cref="LetterPart"/>. On a line of their own they say where the next lines go, in all languages.</summary>
    public static readonly string[] Markers = ["Title:", "Content:", "Signature:"];

    [Field] private UITextLocalization TitleText = null!;

    /// <summary>Models of the labels: a paragraph each.</summary>
    [Field] private UITextLocalization ContentText = null!, SignatureText = null!;

    [Field] private CanvasGroup content = null!;

    /// <summary>The hint to tap.</summary>
    [Field] private SceneObject bottomTextObj = null!;

    [Field] private Button button = null!;
    [Field] private float OUT_TIME = 0.17f, SHOW_DELAY = 2;

    private LetterPart part;
    private Action? onTapped;

    public float OutTime => OUT_TIME;

    protected abstract bool BeginsWithTitle { get; }

    /// <summary>Of the tap that puts it away; letters go silently.</summary>
    protected virtual string? TapSound => null;

    public override void Init()
    {
        Object.SetActive(false);
        part = BeginsWithTitle ? LetterPart.Title : LetterPart.Content;
        bottomTextObj.SetActive(false);
        button.Enabled = false;
        HideAll();
    }

    public override void Open()
    {
        Object.SetActive(true);
        AurivoxAudioManager.Instance.PostUISfxPlay("UI_LetterIn");
    }

    public override void Close()
    {
        button.Enabled = false;
        anim?.Play("out");
        Tweens.Call(OUT_TIME, PostClose).OwnedBy(Object);
    }

    public override void PostClose()
    {
        base.PostClose();
        Object.Destroy();
    }

    public void AddLine(string lineText)
    {
        var text = GetTranslateText(lineText).Trim();
        if (Array.IndexOf(Markers, text) is >= 0 and var marked)
        {
            part = (LetterPart)marked;
            return;
        }
        var label = part switch
        {
            LetterPart.Title => TitleText,
            LetterPart.Signature => SignatureText.Instantiate(content.Object),
            _ => ContentText.Instantiate(content.Object),
        };
        label.ShowWords(part == LetterPart.Content && !BeginsWithTitle ? "    " + text : text);
        label.Object.SetActive(true);
    }

    public static string GetTranslateText(string src) => StoryUtility.TextOf(src);

    public void HideAll()
    {
        content.Alpha = 0;
        foreach (var label in (UITextLocalization[])[TitleText, ContentText, SignatureText])
            label.Object.SetActive(false);
    }

    public void ShowAllText() => RecordTween(content.FadeTo(1, 0.3f));

    /// <summary>All lines are there: the reader reads, and a tap ends it.</summary>
    public void EndArticle(Action onRead)
    {
        onTapped = onRead;
        ShowAllText();
        DODelay(SHOW_DELAY, () =>
        {
            bottomTextObj.SetActive(true);
            button.Enabled = true;
            WaitForTap(BtnAction);
        });
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        button.Clicked.AddListener(BtnAction);
    }

    protected void BtnAction()
    {
        var tapped = onTapped;
        if (tapped is null)
            return;
        onTapped = null;
        WaitForTap(null);
        TamberEventManager.Raise(new ClickScreenEvent());
        if (TapSound is not null)
            AurivoxAudioManager.Instance.PostUISfxPlay(TapSound);
        tapped();
    }
}

public sealed class UILetterScroll : UIWrittenPage
{
    protected override bool BeginsWithTitle => false;

    /// <summary>For looks whose paragraphs type themselves: shows the rest of one, or goes on when all of it is there.</summary>
    public void BtnAction(UIDialogText dialogText)
    {
        if (dialogText.State == DialogTextState.Typing)
            dialogText.tmpTypeWriter.Skip(callsEnd: true);
        else if (dialogText.State == DialogTextState.PostTyping)
            BtnAction();
    }
}

public sealed class UIArticlePage : UIWrittenPage
{
    protected override bool BeginsWithTitle => true;

    protected override string TapSound => "UI_LetterTap";
}
