/// <summary>A conversation on the face of a telephone: a chat or a feed. Its answers are picked there, too.</summary>
public abstract class StoryUIContextPhoneScreen : StoryUIContextDialogue
{
    /// <summary>Null without a template: what would stand on it is passed over, and the rest is read in boxes.</summary>
    protected abstract UIPhoneScreen? Telephone { get; }

    protected sealed override UIDeviceView? Device => Telephone;

    public sealed override Tween OnEnter(LineComponent line) => Begin(line, isInstant: false);

    public sealed override void OnInstantEnter(LineComponent line) => Begin(line, isInstant: true);

    public override Tween OnExit() => new Sequence().Append(base.OnExit()).Append(Telephone?.Close(isInstant: false));

    public override void OnInstantExit()
    {
        base.OnInstantExit();
        Telephone?.Close(isInstant: true);
    }

    public override void DisplayChoice(LineGroupChoice lgc)
    {
        if (Telephone is not { } telephone)
        {
            base.DisplayChoice(lgc);
            return;
        }
        lineGroupChoice = lgc;
        telephone.DisplayChoice(lgc);
    }

    /// <summary>Takes the telephone of the conversation.</summary>
    protected abstract Tween Open(LineComponent line, bool isInstant);

    private Tween Begin(LineComponent line, bool isInstant)
    {
        curDialogBoxIsOpen = false;
        return Open(line, isInstant);
    }
}
