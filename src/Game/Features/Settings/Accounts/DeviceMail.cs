using Quorvel.UI;

namespace Quorvel;

/// <summary>Stands in for the player's mail program: no mail leaves this machine, so what it would say is shown in the game.</summary>
public static class DeviceMail
{
    /// <summary>Any thread.</summary>
    public static void Receive(string address, string text) => MainThread.Post(() =>
    {
        if (UIPopCommonWarningMin.CreateView("DEVICE_MAIL", "DEVICE_MAIL_TITLE", "", "", bSingleButton: true) is not { } letter)
            return;
        letter.RefreshContentText("DEVICE_MAIL", new Dictionary<string, string> { ["ADDRESS"] = RichText.Escape(address), ["TEXT"] = RichText.Escape(text) });
        letter.Open();
    });
}
