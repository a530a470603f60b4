using System.Net;
using Quorvel.CoreUtil;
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
        PlatformUtil.OpenURL($"mailto:{DataEntityManager.Instance.USER_FEEDBACK_EMAIL}?subject={Escape(ProductName)}&body={Escape(body)}");
    }

    private static string Escape(string text) => WebUtility.UrlEncode(text).Replace("+", "%20");
}
