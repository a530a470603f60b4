using Quorvel.UI;

public sealed class UITitleMessageTextModern : UITitleMessageText
{
    [Field] private UIRect layoutGroup = null!;
    [Field] private UITextLocalization text = null!;

    /// <summary>Seconds until a tap counts, and those of the way out.</summary>
    [Field] private float InAnimTime, OutAnimTime;

    private static ScriptInterpreter Interpreter => StoryDirector.Instance.ScriptInterpreter;

    private static UIScreenBtn? ScreenBtn => StoryDisplayManager.Instance.UIManager.ScreenBtn;

    public override void Init(LineSearchText line)
    {
        StoryUtility.SetTextLocalization(text, line.Content);
        Layout.RebuildNow(layoutGroup);
        DODelay(InAnimTime, () =>
        {
            // In a chapter that is opened again the story stands somewhere behind the message.
            if (Interpreter.CurLineComp != line || ScreenBtn is not { } button)
                return;
            button.Register(GoOn);
            button.ToggleActive(true);
            WaitForTap(GoOn);
        });
    }

    public override void TryClose()
    {
        if (!isClose)
            Close();
    }

    public override void Close()
    {
        base.Close();
        DODelay(OutAnimTime, PostClose);
    }

    public override void PostClose()
    {
        // The way out may tell so, too.
        if (!Object.ActiveSelf)
            return;
        base.PostClose();
        Interpreter.EndExecute();
    }

    /// <summary>It stays over what follows.</summary>
    private void GoOn()
    {
        WaitForTap(null);
        ScreenBtn?.Unregister();
        Interpreter.EndExecute();
    }
}
