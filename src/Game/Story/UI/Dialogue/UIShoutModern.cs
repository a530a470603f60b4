/// <summary>A cry: it bursts in, and its text begins when the animation "in" calls <see cref="UIDialogBox.StartShowDialogue"/>.</summary>
public sealed class UIShoutModern : UIDialogBox
{
    private const string IN_ANIM_NAME = "in";

    [Field] private Label? textTitle;
    [Field] private Animator Anim = null!;

    public override void Init(LineDialogue line, bool isRefresh)
    {
        base.Init(line, isRefresh);
        if (textTitle is not null)
            ShowName(textTitle, line);
        dialogText.Init(ShownPage);
    }

    public override void Open()
    {
        Object.SetActive(true);
        if (Anim.GetClipLength(IN_ANIM_NAME) == 0)
            StartShowDialogue();
    }

    public override void Close() => PostClose();

    public override void ChangeInnerVerticalSize()
    {
        ShowingDialogStringIndex++;
        Anim.Play(IN_ANIM_NAME);
        dialogText.ShouldHaveNoReaction = false;
        dialogText.Init(ShownPage);
    }
}
