using Quorvel;
using Quorvel.UI;

/// <summary>Presents a character's new look at full height, under a title. Ends the line when the reader has seen it.</summary>
public sealed class UIShowAppearance : UIDeviceView
{
    [Field] private UITextLocalization labelText = null!;

    public void Init(LineShowAppearance line) => labelText.ShowInBox(StoryUtility.TextOf(line.Title));

    public override void Open()
    {
        Object.SetActive(true);
        RecordTween(new Sequence().Append(StoryDisplayManager.Instance.DoWholeBodyZoom()).OnComplete(() =>
        {
            anim?.Play("in");
            ScreenCatcher?.Register(GoOn);
            ScreenCatcher?.ToggleActive(true);
            WaitForTap(GoOn);
        }));
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        TamberEventManager.Raise(new ResumeHandTapEvent());
    }

    protected override void OnDisable()
    {
        TamberEventManager.Raise(new PauseHandTapEvent());
        base.OnDisable();
    }

    private void GoOn()
    {
        WaitForTap(null);
        ScreenCatcher?.Unregister();
        Interpreter.EndExecute();
    }
}
