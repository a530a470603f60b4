using Quorvel.UI;

/// <summary>The line below the messages, which says what to do.</summary>
public sealed class UIPhoneInputBox : Component
{
    [Field] private UITextLocalization inputText = null!;

    /// <summary>In the order of <see cref="State"/>.</summary>
    [Field] private List<string> localizationIDs = [];

    [Field] private CanvasGroup send = null!;

    private State? state;

    public enum State { PickYourAnswer, TapToContinue }

    public float Height => Object.Box.Height;

    public void SetInputBoxText(State newState)
    {
        if (state == newState)
            return;
        state = newState;
        inputText.text = localizationIDs[(int)newState];
        // While there is an answer to pick, the button has nothing to send.
        send.Alpha = newState == State.TapToContinue ? 1 : 0.35f;
    }
}
