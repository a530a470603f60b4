namespace Quorvel.UI;

/// <summary>What the calendar gives and when, for those who ask.</summary>
public sealed class UICalendarQuestionMark : Component
{
    [Field] private SceneObject Frame = null!;
    [Field] private Button OpenButton = null!, CloseButton = null!;

    protected override void OnStart()
    {
        OpenButton.Clicked.AddListener(() => Show(true));
        CloseButton.Clicked.AddListener(() => Show(false));
    }

    /// <summary>False if the explanation wasn't open.</summary>
    public bool TryClose()
    {
        var wasOpen = Frame.ActiveSelf;
        if (wasOpen)
            Show(false);
        return wasOpen;
    }

    private void Show(bool isOpen)
    {
        AurivoxAudioManager.Instance.PlayClick();
        Frame.SetActive(isOpen);
        if (isOpen)
            Layout.RebuildNow(Frame);
    }
}
