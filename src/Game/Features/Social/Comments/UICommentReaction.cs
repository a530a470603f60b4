namespace Quorvel.UI;

/// <summary>A counter to tap, lit or not.</summary>
public sealed class UICommentReaction : Component
{
    [Field] private SceneObject? TrueImage, FalseImage;
    [Field] private UITextLocalization Number = null!;

    private bool _state;
    private Action? _trueCall, _falseCall;

    public void Refresh(long number, bool state, Action? falseCall, Action? trueCall)
    {
        (_state, _falseCall, _trueCall) = (state, falseCall, trueCall);
        Number.text = StoryUtility.CalculateNumberToString(number);
        RefreshView(state);
    }

    public void RefreshView(bool state)
    {
        TrueImage?.SetActive(state);
        FalseImage?.SetActive(!state);
    }

    public void OnClickReaction() => (_state ? _trueCall : _falseCall)?.Invoke();
}
