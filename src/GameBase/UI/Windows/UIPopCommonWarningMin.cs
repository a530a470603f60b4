namespace Quorvel.UI;

/// <summary>A small question or notice. What follows a button comes at the tap, while the dialog still leaves.</summary>
public sealed class UIPopCommonWarningMin : WarningDialog
{
    /// <summary>What stays whatever is tapped has no way back either.</summary>
    public override bool CanEscape => _exitAfterOK && base.CanEscape;

    public static UIPopCommonWarningMin? Create() => Load<UIPopCommonWarningMin>();

    /// <param name="exitAfterOK">False: it stays whatever is tapped, and a new answer replaces the one before.</param>
    /// <param name="isCareful">OK loses something: the other button is the gold one.</param>
    public static UIPopCommonWarningMin? CreateView(
        string contentId, string titleId, string okId, string closeId, bool bSingleButton, bool exitAfterOK = true, bool isCareful = false) =>
        Load<UIPopCommonWarningMin>(contentId, titleId, okId, closeId, bSingleButton, exitAfterOK, isCareful);

    /// <summary>The server can't be reached, or can't do its work.</summary>
    /// <param name="closeId">The second button; empty for none.</param>
    /// <returns>Null also while the session is lost: that is all there is to tell.</returns>
    public static UIPopCommonWarningMin? AboutNetwork(
        string okId = "", string closeId = "", string contentId = "TIPS_NETWORK_ERROR_DESC", string titleId = "TIPS_NETWORK_ERROR_TITLE")
    {
        if (Upstairs.Game.IsSessionLost)
            return null;
        // No network helps where the disk is full.
        if (GameServerAddress.FindTrouble?.Invoke() is { } trouble)
            (contentId, titleId) = trouble;
        return CreateView(contentId, titleId, okId, closeId, bSingleButton: closeId.Length == 0);
    }

    public void RegisterButton(Action? OK, Action? Close)
    {
        (hasAnswer, hasWayOut) = (hasAnswer || OK is not null, hasWayOut || Close is not null);
        if (OK is not null)
            foreach (var button in (Button[])[okButton, okButton2])
            {
                if (!_exitAfterOK)
                    button.Clicked.RemoveAllListeners();
                button.Clicked.AddListener(OK);
            }
        if (Close is not null)
            closeButton.Clicked.AddListener(Close);
    }

    public override void Open() => OpenWith(Manager, overlap: true, pauses: false);

    public override void Close()
    {
        if (!_exitAfterOK)
            return;
        base.Close();
        okButton.Interactable = okButton2.Interactable = closeButton.Interactable = false;
    }
}
