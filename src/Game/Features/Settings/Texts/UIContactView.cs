using System.Net;
using Quorvel.CoreUtil;
using Quorvel.UI;
using Quorvel.UserData;

/// <summary>Writes to the people behind the game.</summary>
public static class UIContactView
{
    private const string ProductName = "Fablet";

    /// <summary>Opens the player's mail program; below the place to write stands what helps us to answer.</summary>
    public static void ContactUs()
    {
        var body = new string('\n', 9) + new string('-', 32) + "\n"
            + $"PlayerId = {PlayerDataManager.Instance.UserId}, PlayerName = {PlayerDataManager.Instance.UserName}, "
            + $"Version = {Build.Version}, Model = {DeviceUtil.DeviceModel}, OS = {DeviceUtil.OSVersion}";
        var address = DataEntityManager.Instance.USER_FEEDBACK_EMAIL ?? "";
        if (!PlatformUtil.OpenURL($"mailto:{address}?subject={Escape(ProductName)}&body={Escape(body)}"))
            ShowAddress(address, "SETTINGS_CONTACT_BY_HAND", "SETTINGS_CONTACT");
    }

    /// <summary>For a web page that no browser has opened.</summary>
    public static void ShowPage(string address) => ShowAddress(address, "WEB_BY_HAND", "WEB_BY_HAND_TITLE");

    private static void ShowAddress(string address, string text, string title)
    {
        Platform.Current.Clipboard = address;
        if (UIPopCommonWarningMin.CreateView(text, title, "", "", bSingleButton: true) is not { } note)
            return;
        note.RefreshContentText(text, new Dictionary<string, string> { ["ADDRESS"] = address });
        note.Open();
    }

    private static string Escape(string text) => WebUtility.UrlEncode(text).Replace("+", "%20");
}
