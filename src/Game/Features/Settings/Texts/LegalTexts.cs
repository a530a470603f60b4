using Quorvel.CoreUtil;

namespace Quorvel.UI;

/// <summary>The terms of service and the privacy policy: at the addresses of the settings, without them in the game itself.</summary>
internal static class LegalTexts
{
    /// <param name="isOverPage">The page below has no top bar.</param>
    public static void OpenTerms(bool isOverPage) => Open<UISubviewService>(DataEntityManager.Instance.LinkTermsOfService, isOverPage);

    /// <inheritdoc cref="OpenTerms"/>
    public static void OpenPolicy(bool isOverPage) => Open<UISubviewPolicy>(DataEntityManager.Instance.LinkPrivacyPolicy, isOverPage);

    private static void Open<T>(string? address, bool isOverPage) where T : UISubviewService
    {
        if (!string.IsNullOrEmpty(address))
        {
            PlatformUtil.OpenURL(address);
            return;
        }
        var page = Scenes.FindAll<T>().Find(static kept => kept.GetType() == typeof(T));
        if (page is null)
        {
            page = WindowManager.Instance?.LoadPage<T>();
            page?.Init();
        }
        page?.IsOverPage = isOverPage;
        page?.Open();
    }
}
