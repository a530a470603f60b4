using Quorvel;
using Quorvel.UI;

/// <summary>A page on which the reader types a name. The default one shows while the field is empty, and counts if it stays so.</summary>
public abstract class UINameField : StoryAnimBase
{
    [Field] protected UITextLocalization? titleText;
    [Field] protected TextInput text = null!;
    [Field] protected UITextLocalization? tipText;
    [Field] private Button button = null!;

    /// <summary>Length of the way out, in seconds.</summary>
    [Field] private float OUT_TIME = 0.16f;

    private Animator anim = null!;
    private bool isEntered, isPointedOut;
    private Arrival asked;

    /// <summary>Long enough in sight for the default name to be meant.</summary>
    public bool IsRead => asked.IsRead;

    public void OnSelect() => tipText?.Object.SetActive(false);

    public void OnDeselect() => tipText?.Object.SetActive(text.Text.Length == 0);

    /// <summary>The name is in; the page has left.</summary>
    protected abstract void OnNameEntered(string name);

    protected override void OnCreate()
    {
        anim = Get<Animator>()!;
        button.Clicked.AddListener(TryEnterName);
        text.Selected.AddListener(OnSelect);
        text.Deselected.AddListener(OnDeselect);
        text.Changed.AddListener(OnTyped);
    }

    protected override void OnEnable() => this.Listen<ClearAllViewEvent>(OnPopupsClosed);

    protected override void OnUpdate()
    {
        // A tap beside the field was meant for the next page. Nothing says that it ended the writing.
        if (Input.WasPointerReleased && Focus.Current is null && Focus.IsReachable(text))
            AwaitName();
    }

    /// <param name="titleId">The title asks differently for the main character's name.</param>
    protected void ShowPage(string titleId, string idName, string defaultName)
    {
        isEntered = isPointedOut = false;
        if (titleText is not null)
            titleText.text = titleId + (idName == CommandConstants.MC ? "_MC" : "_NPC");
        if (tipText is not null)
            StoryUtility.SetTextLocalization(tipText, defaultName);
        text.Text = "";
        Object.SetActive(true);
        asked = Arrival.Now;
        AwaitName();
    }

    /// <summary>Who types at once means the name. The default one stays in sight until then.</summary>
    private void AwaitName()
    {
        text.Activate();
        OnDeselect();
    }

    private void OnPopupsClosed(ClearAllViewEvent _)
    {
        // Below a tip the reader may be writing.
        if (Focus.TextPlace is null)
            AwaitName();
    }

    private void OnTyped(string typed)
    {
        // Nobody could be called by blanks, and the space bar also turns pages.
        if (string.IsNullOrWhiteSpace(typed))
            text.SetQuietly("");
    }

    private void TryEnterName()
    {
        TamberEventManager.Raise(new ClickScreenEvent());
        if (isEntered)
            return;
        if (text.Text.Length == 0 && !(IsRead && (isPointedOut || Focus.Current == button)))
        {
            // Who turns pages with Enter, or in a hurry, may not have seen that a name is asked for.
            isPointedOut = true;
            asked = Arrival.Now;
            AwaitName();
            Focus.Set(text, showsRing: true);
            return;
        }
        isEntered = true;
        // Nobody sees a blank behind the name, until a full stop follows it.
        var name = text.Text.Length > 0 ? text.Text.Trim() : tipText?.TargetText?.Text ?? "";
        anim.Play("out");
        RecordTween(new Sequence().AppendInterval(OUT_TIME).AppendCallback(() => OnNameEntered(name)));
    }
}
