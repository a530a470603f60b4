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
    private bool isEntered;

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
    }

    /// <param name="titleId">The title asks differently for the main character's name.</param>
    protected void ShowPage(string titleId, string idName, string defaultName)
    {
        isEntered = false;
        if (titleText is not null)
            titleText.text = titleId + (idName == CommandConstants.MC ? "_MC" : "_NPC");
        if (tipText is not null)
            StoryUtility.SetTextLocalization(tipText, defaultName);
        text.Text = "";
        Object.SetActive(true);
        OnDeselect();
    }

    private void TryEnterName()
    {
        TamberEventManager.Raise(new ClickScreenEvent());
        if (isEntered)
            return;
        isEntered = true;
        // Nobody could be called by blanks.
        var name = text.Text is var typed && !string.IsNullOrWhiteSpace(typed) ? typed : tipText?.TargetText?.Text ?? "";
        anim.Play("out");
        RecordTween(new Sequence().AppendInterval(OUT_TIME).AppendCallback(() => OnNameEntered(name)));
    }
}
